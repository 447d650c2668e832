#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/NotCopied.h"
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Clock.h"

namespace zarn {

/// What a clip of a timeline does while the time is within it.
class TimelineBehaviour {
 public:
    virtual ~TimelineBehaviour() = default;
    virtual void OnPlay() {}
    virtual void OnFrame(Seconds /*elapsed*/) {}
    /// The clip came to its end, or the time left it.
    virtual void OnPause() {}
};

/// What a clip is about: its settings, and the maker of its behaviour.
class TimelineAsset {
 public:
    virtual ~TimelineAsset() = default;
    /// `player` is the object that plays the timeline. May be null.
    virtual std::unique_ptr<TimelineBehaviour> MakeBehaviour(SceneObject& player) const = 0;
};

struct TimelineClip {
    Seconds Start{0}, Length{0};
    std::shared_ptr<TimelineAsset> Asset;  // may be absent

    Seconds End() const { return Start + Length; }
};

struct TimelineTrack {
    std::string Name;
    std::vector<TimelineClip> Clips;
};

struct Timeline {
    std::vector<TimelineTrack> Tracks;
    /// The end of the last clip.
    Seconds Length() const;
};

/// Plays a timeline: in every frame it tells the clips which the time has left, entered and passed, in this
/// order. A behaviour may move the time itself; the player then goes on from there.
class TimelinePlayer final : public Component {
 public:
    std::shared_ptr<const zarn::Timeline> Timeline;
    /// Plays from the first frame on.
    bool PlaysAutomatically = true;
    FrameClock Clock = FrameClock::Game;

    Seconds Time() const { return m_time; }
    /// Takes effect with the next frame, or with Evaluate.
    void SetTime(Seconds time) { m_time = time; }
    void Evaluate() { Evaluate(Seconds(0)); }

    /// Goes on from the current time. At the end of the timeline it stops.
    void Play() { m_isPlaying = true; }
    void Pause() { m_isPlaying = false; }
    /// Leaves every clip and goes back to the start.
    void Stop();
    bool IsPlaying() const { return m_isPlaying; }

 protected:
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnDisabled() override;

 private:
    struct Entry {
        TimelineClip Clip;
        std::unique_ptr<TimelineBehaviour> Behaviour;
        bool IsActive = false;
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    void Build();
    void Evaluate(Seconds elapsed);
    bool IsWithin(const Entry& entry) const {
        return m_time >= entry.Clip.Start && m_time < entry.Clip.End();
    }
    /// Ends the clips; false when one of them moved the time.
    bool Leave(bool all);

    NotCopied<Entries> m_entries;
    NotCopied<std::shared_ptr<const zarn::Timeline>> m_built;
    Seconds m_time{0};
    bool m_isPlaying = false;
    int m_evaluations = 0;  // a behaviour that evaluates again ends the evaluation that called it
};

}  // namespace zarn
