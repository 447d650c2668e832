#pragma once
#include <functional>
#include <limits>
#include <optional>

#include "platform/motion/Ease.h"
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Task.h"
#include "platform/values/Ref.h"

namespace zarn {

/// What happens between the rounds of a tween that is played several times: it begins again, it goes back the
/// way it came, or it goes on from where it is.
enum class LoopKind { Restart, ThereAndBack, Incremental };

/// Where in the frame a tween moves on. There is no simulation of physics, so its steps are those of the
/// update; `Manual` ones move by Tween::Advance only.
enum class TweenStep { Update, LateUpdate, PhysicsStep, Manual };

/// How a tween ends when the token of a wait for it is cancelled, and how the wait then ends.
enum class TweenCancel { Kill, Complete, KillQuietly, CompleteQuietly };

inline constexpr int kEndless = -1;

struct TweenSettings {
    EaseFunction Ease;
    Seconds Delay{0};
    int Loops = 1;
    LoopKind Loop = LoopKind::Restart;
    FrameClock Clock = FrameClock::Game;
    TweenStep Step = TweenStep::Update;
    /// The tween also ends when this object is destroyed.
    Live<SceneObject> Owner;
    std::function<void()> OnComplete;
};

/// A motion over time. It plays by itself from the moment it is made, and goes on without anybody holding it;
/// a paused or completed one lives as long as it is held. Its settings can be changed until it starts.
class Tween : public RefCounted {
 public:
    explicit Tween(TweenSettings settings);
    Tween(const Tween&) = delete;

    TweenSettings Settings;

    bool IsPlaying() const { return m_state == State::Playing; }
    /// Neither completed nor killed.
    bool IsActive() const { return m_state != State::Completed && m_state != State::Killed; }

    /// Goes on; one that had completed begins again.
    void Play();
    void Pause();
    /// Ends the tween where it stands.
    void Kill();
    /// Jumps to the end values, through every callback on the way. An endless tween ends with its current
    /// round.
    void Complete();
    /// Puts everything back to where it was before the start, delay included, and stands still there.
    void Rewind();
    void Advance(Seconds elapsed);

    /// Waits for the end of the tween, whatever ends it. Cancelling the token ends both inside that call; the
    /// wait then ends as cancelled unless `onCancel` says `Quietly`.
    Task<> Ended(CancellationToken token = {}, TweenCancel onCancel = TweenCancel::Kill);

    /// What the tween moves, for those who want to end all tweens of it; see TargetOf.
    virtual const void* Target() const { return Settings.Owner.Get(); }

 protected:
    static constexpr Seconds kForever{std::numeric_limits<double>::infinity()};

    virtual Seconds RoundLength() const = 0;
    /// Shows the state at that time of a round; round -1 is the state before the start.
    virtual void Show(int round, Seconds time) = 0;
    virtual bool IsTargetGone() const = 0;

    bool IsBackwards(int round) const { return Settings.Loop == LoopKind::ThereAndBack && round % 2 == 1; }
    /// How many times the whole motion is added to the start, beside the tween's own rounds.
    int m_added = 0;

 private:
    friend class Sequence;
    friend class Tweens;
    enum class State { Playing, Paused, Completed, Killed, InSequence };

    /// Shows the tween at a time that counts its delay. An endless time leads to the end values.
    void Seek(Seconds time);
    Seconds FullLength() const;
    int RoundAt(Seconds time) const;
    bool IsGone() const { return (Settings.Owner.HasReference() && !Settings.Owner) || IsTargetGone(); }
    void End(State state);
    void ReleaseWaits();

    State m_state = State::Paused;
    bool m_isListed = false;   // among those that the frame loop moves on
    int m_playedInFrame = -1;  // it does not move in the frame in which it begins to play
    Seconds m_time{0};
    std::optional<TaskCompletionSource<>> m_ended;
};

/// The identity by which the tweens of an object are found.
inline const void* TargetOf(const SceneObject& object) { return &object; }
inline const void* TargetOf(const Transform& transform) { return &transform.Object(); }
inline const void* TargetOf(const Component& component) { return &component; }

}  // namespace zarn
