#pragma once
#include "platform/math/Math.h"
#include "platform/reactive/Event.h"
#include "platform/values/Ambient.h"

namespace zarn {

enum class ScreenOrientation {
    Unknown = 0,
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4
};

/// What the user looks at: a window, the display of a phone, or a picture in memory. The newest one that
/// exists is the current one.
class Screen : public Ambient<Screen> {
 public:
    static constexpr const char* AmbientName = "screen";

    Screen(int width, int height);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Vector2 Size() const { return {m_width, m_height}; }
    /// The whole of it becomes the safe area. Raises Resized when something is new.
    void Resize(int width, int height);
    Event<> Resized;

    /// The part without notches and rounded corners, in pixels from the lower left corner.
    Rect SafeArea;
    ScreenOrientation Orientation;
    /// Dots per inch; 0 when it is not known.
    float Density = 0;

 private:
    int m_width = 0, m_height = 0;
};

}  // namespace zarn
