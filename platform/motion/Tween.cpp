/*
 * Keeps the time and the state of a single tween. Advance adds the elapsed time, Seek turns the
 * sum into a round and a time within it, and the derived class shows that through Show. Whatever
 * ends a tween goes through End, which sets the state, calls OnComplete if it completed, and then
 * lets the waits go on.
 */
#include "platform/motion/Tween.h"

#include <cmath>

#include "platform/motion/Tweens.h"

namespace zarn {
namespace {

/// Sums of frame times miss the end by less than this.
constexpr Seconds kTolerance{1e-9};

}  // namespace

Tween::Tween(TweenSettings settings) : Settings(std::move(settings)) {}

Seconds Tween::FullLength() const {
    // The delay counts once, not per round: a delay of 0.5 s and 3 rounds of 1 s make 3.5 s. Zero
    // loops count as one.
    return Settings.Loops < 0 ? kForever : Settings.Delay + RoundLength() * std::max(Settings.Loops, 1);
}

int Tween::RoundAt(Seconds time) const {
    const Seconds played = time - Settings.Delay + kTolerance, length = RoundLength();
    if (played < kTolerance) return -1;
    // Keeps the quotient within an int, also for an endless time. A round without length, or
    // without end, is always round 0.
    constexpr double kMany = 1e9;
    return length > Seconds(0) && length < kForever ? static_cast<int>(std::min(played / length, kMany)) : 0;
}

void Tween::Seek(Seconds time) {
    // The time before the jump is kept because an endless tween sent to kForever must end in the
    // round it was in.
    const Seconds before = std::exchange(m_time, time), length = RoundLength();
    if (time >= FullLength() - kTolerance) {
        return Show(Settings.Loops < 0 ? std::max(RoundAt(before), 0) : std::max(Settings.Loops, 1) - 1,
                    length);
    }
    const int round = RoundAt(time);
    const Seconds begun = round > 0 ? length * round : Seconds(0);
    // The tolerance can start a round a hair early, which would make the time in it negative
    // without the clamp.
    Show(round, std::clamp(time - Settings.Delay - begun, Seconds(0), length));
}

void Tween::Advance(Seconds elapsed) {
    if (IsGone()) return End(State::Killed);
    Seek(m_time + elapsed);
    // Show may run callbacks that kill or rewind the tween, so state and time are read afresh.
    if (IsActive() && m_time >= FullLength() - kTolerance) End(State::Completed);
}

void Tween::Play() {
    if (m_state == State::Playing || m_state == State::Killed || m_state == State::InSequence) return;
    if (m_state == State::Completed) Rewind();
    m_state = State::Playing;
    Tweens::Current().Add(*this);
}

void Tween::Pause() {
    if (m_state == State::Playing) m_state = State::Paused;
}

void Tween::Kill() {
    if (IsActive()) End(State::Killed);
}

void Tween::Complete() {
    if (!IsActive()) return;
    if (IsGone()) return End(State::Killed);
    const Ref<Tween> self(this);  // a callback may let go of the tween
    Seek(kForever);
    if (IsActive()) End(State::Completed);
}

void Tween::Rewind() {
    if (m_state == State::Killed || m_state == State::InSequence) return;
    m_state = State::Paused;
    if (!IsGone()) Show(-1, Seconds(0));
    m_time = Seconds(0);
}

void Tween::End(State state) {
    const Ref<Tween> self(this);  // what ends with the tween may let go of it
    // Set before the callback, so that a Kill or Complete from inside it does nothing.
    m_state = state;
    if (state == State::Completed && Settings.OnComplete) Settings.OnComplete();
    ReleaseWaits();
}

void Tween::ReleaseWaits() {
    // Emptied first, since a waiting task may go on inside TrySetResult and wait anew.
    if (auto ended = std::exchange(m_ended, std::nullopt)) ended->TrySetResult();
}

Task<> Tween::Ended(CancellationToken token, TweenCancel onCancel) {
    const bool completes = onCancel == TweenCancel::Complete || onCancel == TweenCancel::CompleteQuietly;
    const bool isQuiet = onCancel == TweenCancel::KillQuietly || onCancel == TweenCancel::CompleteQuietly;
    const Subscription registration = token.Register([this, completes] { completes ? Complete() : Kill(); });
    if (IsActive()) {
        if (!m_ended) m_ended.emplace();
        co_await m_ended->Task();  // the tween may be gone from here on
    }
    if (!isQuiet) token.ThrowIfCancellationRequested();
}

}  // namespace zarn
