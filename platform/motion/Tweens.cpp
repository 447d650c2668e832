/*
 * Holds the playing tweens and moves them on in two places of the frame. Play adds a tween to the
 * list, Run advances those whose step has come, and the end of RunUpdate drops those that no
 * longer play. The list keeps its tweens alive, so nobody else needs to hold them.
 */
#include "platform/motion/Tweens.h"

#include "platform/tasks/FrameTime.h"
#include "platform/values/Failures.h"

namespace zarn {
Tweens::Tweens() : m_realTime(RealTime()) {
    FrameLoop& loop = FrameLoop::Current();
    m_callbacks += loop.Add(FramePoint::Update, FrameOrder::Tweens, [this] { RunUpdate(); });
    m_callbacks += loop.Add(FramePoint::LateUpdate, FrameOrder::Tweens, [this] { RunLateUpdate(); });
}

Tweens::~Tweens() {
    // A task may hold the very tween that it waits for.
    for (const auto& tween : std::exchange(m_playing, {})) tween->m_ended.reset();
}

void Tweens::Add(Tween& tween) {
    tween.m_playedInFrame = FrameLoop::Current().FrameCount();
    // A tween paused and played again before the next sweep is still listed and must not be added
    // twice, or it would move at double speed.
    if (!std::exchange(tween.m_isListed, true)) m_playing.emplace_back(&tween);
}

template <class Moves>
void Tweens::Run(Moves moves) {
    const FrameLoop& loop = FrameLoop::Current();
    // Indexed by FrameClock, so the order must be that of the enum.
    const Seconds elapsed[]{loop.Delta(FrameClock::Game), loop.Delta(FrameClock::Unscaled), m_realElapsed};
    const std::size_t count = m_playing.size();  // one that begins now moves the next time
    for (std::size_t i = 0; i < count; ++i) {
        // Refers to the tween, not to its place in the list, which may be reallocated when a
        // callback starts another tween.
        Tween& tween = *m_playing[i];
        if (!tween.IsPlaying() || !moves(tween.Settings.Step)) continue;
        const bool isNew = tween.m_playedInFrame == loop.FrameCount();
        try {
            tween.Advance(isNew ? Seconds(0) : elapsed[static_cast<int>(tween.Settings.Clock)]);
        } catch (...) {
            ReportFailure(std::current_exception(), "A tween failed and was ended");
            tween.Kill();
        }
    }
}

void Tweens::RunUpdate() {
    const Seconds now = RealTime();
    m_realElapsed = now - std::exchange(m_realTime, now);
    Run([](TweenStep step) { return step == TweenStep::Update || step == TweenStep::PhysicsStep; });
    std::erase_if(m_playing, [](const Ref<Tween>& tween) {
        if (!tween->IsPlaying()) tween->m_isListed = false;
        return !tween->m_isListed;
    });
}

void Tweens::RunLateUpdate() {
    Run([](TweenStep step) { return step == TweenStep::LateUpdate; });
}

std::vector<Ref<Tween>> Tweens::PlayingOf(const void* target) const {
    // Copies, because ending a tween can run code that changes m_playing.
    std::vector<Ref<Tween>> found;
    for (const auto& tween : m_playing) {
        if (tween->IsPlaying() && tween->Target() == target) found.push_back(tween);
    }
    return found;
}

void Tweens::KillAll(const void* target) {
    for (const auto& tween : PlayingOf(target)) tween->Kill();
}

void Tweens::RewindAll(const void* target) {
    for (const auto& tween : PlayingOf(target)) tween->Rewind();
}

int Tweens::Count() const {
    return static_cast<int>(
        std::ranges::count_if(m_playing, [](const auto& tween) { return tween->IsPlaying(); }));
}

}  // namespace zarn
