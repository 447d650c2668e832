#include "platform/animation/Timeline.h"

#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {

Seconds Timeline::Length() const {
    Seconds length{0};
    for (const TimelineTrack& track : Tracks) {
        for (const TimelineClip& clip : track.Clips) length = std::max(length, clip.End());
    }
    return length;
}

void TimelinePlayer::OnFirstFrame() {
    if (PlaysAutomatically) Play();
}

void TimelinePlayer::OnUpdate() {
    if (!m_isPlaying || !Timeline) return;
    const Seconds elapsed = FrameLoop::Current().Delta(Clock);
    m_time = std::min(m_time + elapsed, Timeline->Length());
    if (m_time == Timeline->Length()) m_isPlaying = false;  // a clip that ends now may play on
    Evaluate(elapsed);
}

void TimelinePlayer::OnDisabled() { Leave(true); }

void TimelinePlayer::Stop() {
    m_isPlaying = false;
    m_time = Seconds(0);
    Leave(true);
}

void TimelinePlayer::Build() {
    if (m_built == Timeline) return;
    Leave(true);
    m_built = Timeline;
    m_entries.clear();
    if (!Timeline) return;
    for (const TimelineTrack& track : Timeline->Tracks) {
        for (const TimelineClip& clip : track.Clips) {
            if (!clip.Asset) continue;
            if (auto behaviour = clip.Asset->MakeBehaviour(Object())) {
                m_entries.push_back(std::make_shared<Entry>(clip, std::move(behaviour)));
            }
        }
    }
}

bool TimelinePlayer::Leave(bool all) {
    const int evaluation = m_evaluations;
    const Entries entries = m_entries;
    for (const auto& entry : entries) {
        if (!entry->IsActive || (!all && IsWithin(*entry))) continue;
        entry->IsActive = false;
        Guarded("A clip of a timeline failed to end", [&] { entry->Behaviour->OnPause(); });
        if (m_evaluations != evaluation) return false;
    }
    return true;
}

void TimelinePlayer::Evaluate(Seconds elapsed) {
    Build();
    const int evaluation = ++m_evaluations;
    if (!Leave(false)) return;
    const Entries entries = m_entries;
    for (const auto& entry : entries) {
        if (!IsWithin(*entry)) continue;
        Guarded("A clip of a timeline failed", [&] {
            if (!std::exchange(entry->IsActive, true)) entry->Behaviour->OnPlay();
            if (m_evaluations == evaluation) entry->Behaviour->OnFrame(elapsed);
        });
        if (m_evaluations != evaluation) return;
    }
}

}  // namespace zarn
