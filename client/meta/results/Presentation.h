#pragma once
#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/sound/SoundEventType.h"
#include "platform/ui/graphics/UiParticles.h"

// How a result is presented: one thing after the other, until the player has seen enough.
namespace zarn::results {

/// Of the lock on a reward's card.
inline constexpr float REWARD_LOCK_SIZE = 55;

/// What all the waits of a presentation go by. A tap on the window skips the rest: whatever moves is then at
/// once where it belongs.
struct Pace {
    CancellationToken Skipped, Closed;
};

/// It runs beside the presentation, which does not wait for it.
void StartEffect(Task<> effect);
/// Ends early when the player skips. Throws OperationCanceledException once the window closes.
Task<> Pause(Pace pace, Seconds time);
/// Shows ever more of a number, from 0 to 1.
Task<> CountUp(Pace pace, const UIElement& view, Seconds duration, std::function<void(float share)> show,
               SoundEventType sound = SoundEventType::UIMetaPostcombatScoreCount);
/// What a number has come to then.
inline int CountedTo(int from, int to, float share) {
    return from + static_cast<int>(share * static_cast<float>(to - from));
}
/// Lets something slide in from below its place, where it then stays.
Task<> SlideIn(Pace pace, RectTransform& element);
/// Hides it until then.
void PrepareToSlideIn(const RectTransform& element);

/// A burst of light over something that changes.
class PostcombatFlashView final : public UIElement {
 public:
    /// The change comes when the light is at its brightest.
    Task<> PlayAsync(Pace pace, std::function<void()> onMaxEffect) const;
    void DataParts(DataFields& data);

 private:
    Part<UiParticles> m_particles{this, "Particles"};
    Seconds m_maxEffectDelay{0.2};
};

}  // namespace zarn::results
