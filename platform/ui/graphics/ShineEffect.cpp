/*
 * Moves a band of light over the element while it plays and draws it as upright stripes, cut off
 * at the element's sides. Updating changes only the factor, from which drawing derives the place.
 */
#include "platform/ui/graphics/ShineEffect.h"

#include <algorithm>
#include <cmath>

#include "platform/tasks/FrameLoop.h"

namespace zarn {

void ShineEffect::OnUpdate() {
    if (!m_isPlaying || Duration <= Seconds(0)) return;
    EffectFactor += static_cast<float>(FrameLoop::Current().Delta() / Duration);
    // Keeps the fraction, so that 1.1 goes on at 0.1 and no time is lost between crossings.
    EffectFactor -= std::floor(EffectFactor);
}

void ShineEffect::Draw(Painter& painter) {
    constexpr int kStripes = 8;  // brightest in the middle
    const Rect rect = RectOf(*this).LocalRect();
    const float width = rect.Width / 4, stripe = width / kStripes;
    const float left = rect.X - width + (rect.Width + width) * EffectFactor;
    const zarn::Color color = ShownColor();
    for (int i = 0; i < kStripes; ++i) {
        const float from = std::max(left + stripe * i, rect.X);
        const float to = std::min(left + stripe * (i + 1), rect.X + rect.Width);
        // Rises from 0.125 at the outer stripes to 0.875 at the middle two.
        const float strength = 1 - std::abs(2 * (i + 0.5f) / kStripes - 1);
        if (from < to)
            painter.FillRect({from, rect.Y, to - from, rect.Height}, color.WithAlpha(color.A * strength));
    }
}

}  // namespace zarn
