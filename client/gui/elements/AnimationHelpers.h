#pragma once
#include "core/tasks/Period.h"
#include "platform/scene/Component.h"
#include "platform/scene/NotCopied.h"
#include "platform/tasks/Task.h"

namespace zarn {

class Animation;
class Animator;
class DataFields;
class TextLabel;

namespace UIAnimationsConstants {

inline constexpr Seconds MAIN_SCREEN_FADE_DURATION{0.3};
inline constexpr Seconds OPEN_AND_CLOSE_WINDOW_ANIMATION_DURATION{0.35};
inline constexpr Seconds BASE_POST_COMBAT_MEDAL_ANIMATION_DURATION{0.3};
inline constexpr Seconds TALENTS_BASE_ELEMENTS_ANIMATION_DURATION{0.6};
inline constexpr Seconds TALENTS_BASE_MILESTONE_ANIMATION_DURATION{1.0};
inline constexpr float TALENTS_REFERENCE_TRACK_WIDTH = 100;
inline constexpr int MINIMUM_TICK_DELAY_TO_START_BLINKING_BONUS_BOX = 50;

}  // namespace UIAnimationsConstants

/// Types out the text of the label on its object. Every word stands in its final place from its first letter
/// on.
class TypingAnimation final : public Component {
 public:
    /// For a character, in unscaled time; at least a frame.
    Seconds TypingSpeed{0.005};

    /// Hides the text until it is typed.
    void Prepare() const;
    /// Ends with the whole text shown, also when it is cancelled. The text loses its own line breaks.
    Task<> PlayAsync();
    void Cancel() { m_typing.End(); }
    bool IsPlayed() const { return m_typing.IsOn(); }

    void DataParts(DataFields& data);

 protected:
    void OnDestroyed() override { Cancel(); }

 private:
    TextLabel& TextView() const;

    NotCopied<Period> m_typing;
};

/// The waits end with TimeoutException where the state outlasts its length.
namespace HVAnimatorExtensions {

Task<> PlayStateAsync(Animator& animator, int stateHash, CancellationToken cancellation = {});
Task<> WaitForStateEndedAsync(Live<Animator> animator, int stateHash, CancellationToken cancellation = {});
Task<> WaitForCurrentStateEndedAsync(Animator& animator, CancellationToken cancellation = {});
Task<> SpeedUpAnimationUntilCurrentStateEndsAsync(Live<Animator> animator, float multiplier,
                                                  CancellationToken cancellation = {});

}  // namespace HVAnimatorExtensions

namespace HVAnimationExtensions {

/// Leaves the object as it is at that point of the clip, or of the default one.
void Rewind(Animation& animation, std::string_view clip, float normalizedTime);
void Rewind(Animation& animation, float normalizedTime);

}  // namespace HVAnimationExtensions

}  // namespace zarn
