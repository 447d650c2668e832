#include "platform/window/Screen.h"

#include <utility>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

Screen* g_current = nullptr;

}  // namespace

Screen::Screen(int width, int height) : m_previous(std::exchange(g_current, this)) { Resize(width, height); }

Screen::~Screen() {
    if (g_current == this) g_current = m_previous;
}

Screen& Screen::Current() {
    if (!g_current) throw InvalidOperationException("There is no screen");
    return *g_current;
}

void Screen::Resize(int width, int height) {
    if (width == m_width && height == m_height) return;
    m_width = width;
    m_height = height;
    SafeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    Orientation = width >= height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
    Resized.RaiseGuarded("A handler of a new screen size failed");
}

}  // namespace zarn
