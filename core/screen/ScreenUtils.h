#pragma once
#include "core/geometry/RectI.h"
#include "platform/window/Screen.h"

namespace zarn {

/// The screen in whole pixels.
namespace ScreenUtils {

inline Point2I GetScreenCenter() { return {Screen::Current().Width() / 2, Screen::Current().Height() / 2}; }
inline RectI GetScreenRect() { return {0, 0, Screen::Current().Width(), Screen::Current().Height()}; }

}  // namespace ScreenUtils

/// How much of the screen lies outside the part without notches and rounded corners, in whole pixels.
namespace SafeAreaUtils {

inline int GetLeftPadding() { return static_cast<int>(Screen::Current().SafeArea.X); }
inline int GetRightPadding() {
    const Rect& safe = Screen::Current().SafeArea;
    return static_cast<int>(Screen::Current().Width() - safe.Width - safe.X);
}
/// Above and below together.
inline int GetBottomPadding() {
    return static_cast<int>(Screen::Current().Height() - Screen::Current().SafeArea.Height);
}

}  // namespace SafeAreaUtils
}  // namespace zarn
