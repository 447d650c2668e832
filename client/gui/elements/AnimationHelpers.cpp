/*
 * Types out the text of a label, waits for animator states to end, and sets an object to one point
 * of a clip. PlayAsync runs as a coroutine under a token from m_typing, which Cancel and
 * destruction end. The animator waits all come down to WaitForStateEndedAsync, which looks at the
 * current state once a frame and gives up at a limit fixed at its start.
 */
#include "client/gui/elements/AnimationHelpers.h"

#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

const TemplateClass<TypingAnimation> kTypingAnimation;

/// With half a second to spare, at whatever speed the state is played.
Seconds LongestWaitFor(const Animator& animator) {
    // A speed of 2 and one of 0.5 both stretch by 2, so a length of 1 second gives a limit of 2.5.
    // At zero or negative speed the division is avoided and the half second stands alone.
    const float stretch = animator.Speed > 0 ? std::max(animator.Speed, 1 / animator.Speed) : 0;
    return Seconds(animator.CurrentState().Length * stretch + 0.5f);
}

}  // namespace

void TypingAnimation::DataParts(DataFields& data) { data("TypingSpeed", TypingSpeed); }

TextLabel& TypingAnimation::TextView() const { return *Live(Object().GetComponent<TextLabel>()); }

void TypingAnimation::Prepare() const { TextView().Color.A = 0; }

Task<> TypingAnimation::PlayAsync() {
    // Holds the component through the waits, since TypingSpeed and m_typing are read after them.
    const auto self = shared_from_this();
    const CancellationToken token = m_typing.BeginAnew();
    const Live<TextLabel> label = &TextView();
    std::string text = label->GetText();
    std::erase(text, '\n');
    label->SetText(text);
    label->Color.A = 1;
    try {
        // The label may go during a wait, so it is tested before each use. With 3 characters the
        // loop passes 0, 1 and 2 to ShowOnly, and ShowAll below brings in the last.
        for (int shown = 0; label && shown < std::ssize(label->Layout().Characters()); ++shown) {
            label->ShowOnly(shown);
            co_await Delay(TypingSpeed, token, FrameClock::Unscaled);
        }
        // Cancellation jumps over this line, so a cancelled run does not touch a period that
        // another run may have begun.
        m_typing.End();
    } catch (const OperationCanceledException&) {
    }
    if (label) label->ShowAll();
}

Task<> HVAnimatorExtensions::PlayStateAsync(Animator& animator, int stateHash,
                                            CancellationToken cancellation) {
    animator.Play(stateHash);
    return WaitForStateEndedAsync(&animator, stateHash, std::move(cancellation));
}

Task<> HVAnimatorExtensions::WaitForStateEndedAsync(Live<Animator> animator, int stateHash,
                                                    CancellationToken cancellation) {
    // Read straight after Play, the current state could still be the one before, and the loop
    // would end at once.
    co_await EndOfFrame(cancellation);
    const FrameLoop& loop = FrameLoop::Current();
    const Seconds limit = loop.Now(FrameClock::Game) + LongestWaitFor(*animator);
    // A state that loops or enters itself again keeps its hash, and so ends in the exception.
    while (animator->CurrentState().ShortNameHash == stateHash) {
        if (loop.Now(FrameClock::Game) >= limit)
            throw TimeoutException("The state of an animator does not end");
        co_await NextFrame(cancellation);
    }
}

Task<> HVAnimatorExtensions::WaitForCurrentStateEndedAsync(Animator& animator,
                                                           CancellationToken cancellation) {
    return WaitForStateEndedAsync(&animator, animator.CurrentState().ShortNameHash, std::move(cancellation));
}

Task<> HVAnimatorExtensions::SpeedUpAnimationUntilCurrentStateEndsAsync(Live<Animator> animator,
                                                                        float multiplier,
                                                                        CancellationToken cancellation) {
    // Puts back the speed from before the multiplication, however the wait ends: normally, by
    // timeout or by cancellation.
    const Subscription slowDown([animator, speed = animator->Speed] {
        if (animator) animator->Speed = speed;
    });
    // Comes before the wait, whose limit is worked out from the speed it finds.
    animator->Speed *= multiplier;
    co_await WaitForCurrentStateEndedAsync(*animator, std::move(cancellation));
}

void HVAnimationExtensions::Rewind(Animation& animation, std::string_view clip, float normalizedTime) {
    if (!animation.Play(clip)) return;
    animation.Find(clip)->SetNormalizedTime(normalizedTime);
    // Poses the object now, while the clip still plays; after Stop there would be nothing to
    // sample.
    animation.Sample();
    animation.Stop();
}

void HVAnimationExtensions::Rewind(Animation& animation, float normalizedTime) {
    if (animation.DefaultClip) Rewind(animation, animation.DefaultClip->Name, normalizedTime);
}

}  // namespace zarn
