/*
 * Works out the tint of a graphic from the clock whenever it is asked for, so a fade needs no
 * update of its own.
 */
#include "platform/ui/graphics/Graphic.h"

#include <algorithm>

#include "platform/tasks/FrameLoop.h"

namespace zarn {

void Graphic::CrossFade(const zarn::Color& to, Seconds length, FrameClock clock, bool fadesAlpha) {
    // Read before the other fields change, so that a fade started during another goes on from the
    // tint now shown.
    m_fadeFrom = Tint();
    m_fadeTo = fadesAlpha ? to : to.WithAlpha(m_fadeFrom.A);
    m_fadeStart = length > Seconds(0) ? FrameLoop::Current().Now(clock) : Seconds(0);
    m_fadeLength = length;
    m_fadeClock = clock;
}

Color Graphic::Tint() const {
    if (m_fadeLength <= Seconds(0)) return m_fadeTo;
    const auto passed =
        static_cast<float>((FrameLoop::Current().Now(m_fadeClock) - m_fadeStart) / m_fadeLength);
    return Mix(m_fadeFrom, m_fadeTo, std::min(passed, 1.0f));
}

Color Graphic::ShownColor() const { return Color * Tint(); }

}  // namespace zarn
