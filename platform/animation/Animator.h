#pragma once
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/animation/Pose.h"
#include "platform/scene/NotCopied.h"
#include "platform/tasks/Clock.h"

namespace zarn {

/// The number by which animators know a state or a parameter.
int AnimatorHash(std::string_view name);

/// States and the ways between them. The first state is the one to begin with.
struct AnimatorController {
    struct State {
        std::string Name;
        ClipRef Clip;
        float Speed = 1;
    };
    struct Transition {
        std::string From;  // empty: from any state
        std::string To;
        /// A trigger, or a bool that must have the value; empty: when the state has come to its end.
        std::string Parameter;
        bool Value = true;
        float Length = 0;  // seconds in which one state fades into the other
    };
    std::vector<State> States;
    std::vector<Transition> Transitions;
};

/// Leads its object through the states of a controller. What was set takes effect with the next frame.
///
/// Without a controller it stands in for one: a trigger, and any state that is asked for, becomes a state of
/// that name that lasts kStandInLength and leads back to rest. Whoever waits for the end of a state gets on.
class Animator final : public Component {
 public:
    static constexpr float kStandInLength = 0.5f;

    struct StateInfo {
        int ShortNameHash = 0;
        float Length = 0;          // seconds at the speed of the state
        float NormalizedTime = 0;  // goes on counting in a state that repeats
    };

    std::shared_ptr<const AnimatorController> Controller;
    float Speed = 1;
    FrameClock Clock = FrameClock::Game;

    void SetTrigger(int hash);
    void SetTrigger(std::string_view name) { SetTrigger(AnimatorHash(name)); }
    void ResetTrigger(int hash) { std::erase(m_triggers, hash); }
    void ResetTrigger(std::string_view name) { ResetTrigger(AnimatorHash(name)); }
    void SetBool(int hash, bool value) { m_bools[hash] = value; }
    void SetBool(std::string_view name, bool value) { SetBool(AnimatorHash(name), value); }
    bool GetBool(int hash) const;

    /// Goes to a state at once, from its beginning.
    void Play(int stateHash);
    void Play(std::string_view state) { Play(AnimatorHash(state)); }

    /// While one state fades into another this is still the one that is left.
    StateInfo CurrentState() const;

 protected:
    void OnEnabled() override;
    void OnDisabled() override { m_step.Dispose(); }

 private:
    /// A state on its way.
    struct Running {
        int Hash = 0;
        float Time = 0;
        bool HasBegun = false;
    };

    const AnimatorController::State* Find(int hash) const;
    float LengthOf(const Running& running) const;
    bool IsOver(const Running& running) const;
    void Advance();
    void AdvanceState(Running& running, float elapsed);
    void FollowTransitions();
    void FollowStandIn();
    bool Takes(const AnimatorController::Transition& transition);
    void Show(const Running& running, float weight);

    std::vector<int> m_triggers;  // in the order in which they were set
    std::unordered_map<int, bool> m_bools;
    NotCopied<std::optional<Running>> m_state, m_next;
    float m_fadeLength = 0, m_faded = 0;
    NotCopied<Pose> m_pose;
    NotCopied<Subscription> m_step;
};

}  // namespace zarn
