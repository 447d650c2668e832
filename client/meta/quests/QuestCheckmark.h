#pragma once
#include "client/gui/elements/UIElement.h"
#include "platform/motion/Tween.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/ShineEffect.h"

namespace zarn::quests {

/// The mark of a quest that is done, on its icon: it falls onto its seal, which shakes, and then it shines.
class MainScreenQuestCheckmarkView final : public UIElement {
 public:
    /// Nobody waits for it. A cancellation stops it where it is.
    void PlayAnimationAsync(CancellationToken token);
    void DataParts(DataFields& data);

 private:
    struct Change {
        float Start = 0, End = 1;
        Seconds Duration{0.5};
        zarn::Ease Ease = zarn::Ease::Default;

        void DataParts(DataFields& data);
    };

    Part<Image> m_checkmark{this, "Mark"}, m_background{this, "Seal"};
    Part<ShineEffect> m_shine{this, "Shine"};
    Change m_scale{2, 1}, m_checkmarkAlpha{0.5f, 1}, m_backgroundAlpha{0.5f, 1}, m_shining{0.35f, 1};
    Vector2 m_shakeStrength{0};
    int m_shakePower = 250;
    Seconds m_shakeDuration{0.5};
};

}  // namespace zarn::quests
