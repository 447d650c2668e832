#pragma once
#include "platform/math/Math.h"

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

}  // namespace zarn::look
