#include "platform/window/Screen.h"

namespace zarn {

Screen::Screen(int width, int height) { Resize(width, height); }

void Screen::Resize(int width, int height) {
    if (width == m_width && height == m_height) return;
    m_width = width;
    m_height = height;
    SafeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    Orientation = width >= height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
    Resized.RaiseGuarded("A handler of a new screen size failed");
}

}  // namespace zarn
