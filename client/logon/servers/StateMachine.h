#pragma once
#include <any>
#include <deque>
#include <map>

#include "platform/reactive/Event.h"
#include "platform/tasks/Task.h"
#include "platform/values/Named.h"

namespace zarn::net {

/// A step of a procedure. Its body ends by firing the next trigger.
class IStateMachineState : public Named {
 public:
    virtual void OnEnter() {}
    virtual void OnExit() {}
    virtual Task<> ExecuteAsync(CancellationToken token) = 0;
};

/// Where every machine begins; it does nothing.
class StateMachineDefaultState final : public IStateMachineState {
 public:
    static StateMachineDefaultState& Default();
    Task<> ExecuteAsync(CancellationToken) override { co_return; }
};

/// A state machine with substates, whose states outlive it. A trigger that is fired during a transition waits
/// for the end of that. Main thread only.
class StateMachineBase {
 public:
    using State = IStateMachineState;
    using Trigger = int;

    struct Transition {
        State &Source, &Destination;
        StateMachineBase::Trigger Trigger;
        const std::any& Argument;
    };

    class Configuration {
     public:
        /// The state has the transitions of that one too, and is entered through it.
        Configuration& SubstateOf(State& superstate);
        /// The guard is asked when the trigger is fired.
        Configuration& Permit(Trigger trigger, State& destination, std::function<bool()> guard = nullptr);
        /// Actions run in the order in which they were added.
        Configuration& OnEntry(std::function<void()> action);
        Configuration& OnEntryFrom(Trigger trigger, std::function<void(const std::any& argument)> action);
        Configuration& OnExit(std::function<void()> action);

     private:
        friend class StateMachineBase;
        struct Way {
            StateMachineBase::Trigger Trigger;
            State* Destination;
            std::function<bool()> Guard;
        };

        State* m_superstate = nullptr;
        std::vector<Way> m_ways;
        std::vector<std::function<void(const Transition&)>> m_entryActions;
        std::vector<std::function<void()>> m_exitActions;
    };

    ~StateMachineBase() { Dispose(); }

    Configuration& Configure(State& state) { return m_configurations[&state]; }
    /// Throws InvalidOperationException for a trigger that leads nowhere from here.
    void Fire(Trigger trigger, std::any argument = {});
    State& Current() const { return *m_current; }
    /// Between the exits and the entries.
    Event<const Transition&> OnTransitioned;

    /// For the bodies of the states.
    CancellationToken Token() const { return m_cancellationTokenSource.Token(); }
    /// Cancels the token; from then on no code of a state is begun.
    void Dispose() { m_cancellationTokenSource.Cancel(); }

 private:
    void Follow(Trigger trigger, const std::any& argument);
    State& DestinationOf(Trigger trigger);
    /// The state, and then those that it lies within.
    std::vector<State*> Lineage(State& state);

    std::map<State*, Configuration> m_configurations;
    State* m_current = &StateMachineDefaultState::Default();
    std::deque<std::pair<Trigger, std::any>> m_fired;  // the first one is being followed
    CancellationTokenSource m_cancellationTokenSource;
};

/// A state whose hooks and body run when it is entered and left. What they throw is logged, and breaks
/// nothing.
class StateMachineState : public IStateMachineState {
 protected:
    /// One that skips the configuration has entry actions of its own, and calls RegisterActions after those.
    explicit StateMachineState(StateMachineBase& stateMachine, bool skipConfiguration = false);
    void RegisterActions();

    StateMachineBase& StateMachine;

 private:
    void OnEnterInternal();
    void OnExitInternal();
    Task<> Execute();
    void LogFailure(std::string_view activity) const;
};

}  // namespace zarn::net
