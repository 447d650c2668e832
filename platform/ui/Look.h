#pragma once
#include <string>
#include <string_view>

#include "platform/math/Math.h"

namespace zarn {
class Image;
class TextLabel;
class Transform;
}  // namespace zarn

/// The plain look of everything that has no artwork.
namespace zarn::look {

inline constexpr Color kBackground{0.10f, 0.12f, 0.16f};
inline constexpr Color kPanel{0.16f, 0.19f, 0.25f};
inline constexpr Color kField{0.08f, 0.10f, 0.13f};
inline constexpr Color kAccent{0.22f, 0.51f, 0.87f};
inline constexpr Color kText{0.93f, 0.95f, 0.98f};
inline constexpr Color kFaintText{0.56f, 0.62f, 0.71f};

inline constexpr float kTextSize = 30;
inline constexpr float kRowHeight = 64;
inline constexpr float kWidth = 420;
inline constexpr float kGap = 12;
inline constexpr float kRadius = 12;

/// Adds a box below the parent.
Image& AddBox(Transform& parent, std::string name, const Color& color, float radius = kRadius);
/// Adds a text that fills the parent, but for a margin at both sides.
TextLabel& AddText(Transform& parent, std::string name, std::string_view text, float margin = 0);

}  // namespace zarn::look
