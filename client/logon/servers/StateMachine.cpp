/*
 * Runs a hierarchical state machine on queued triggers. Fire queues a trigger and Follow carries
 * it out: it picks the destination, runs the exits, switches the current state, raises the event
 * and runs the entries. StateMachineState hooks into this through its entry and exit actions, and
 * its body is a task that usually fires the next trigger. Once the token is cancelled, these hooks
 * do nothing.
 */
#include "client/logon/servers/StateMachine.h"
#include "client/net/ParamNames.h"

namespace zarn::net {

using Configuration = StateMachineBase::Configuration;

StateMachineDefaultState& StateMachineDefaultState::Default() {
    static StateMachineDefaultState state;
    return state;
}

Configuration& Configuration::SubstateOf(State& superstate) {
    m_superstate = &superstate;
    return *this;
}

// Ways are tried in the order they were added, so of several for one trigger the first whose guard
// agrees wins.
Configuration& Configuration::Permit(Trigger trigger, State& destination, std::function<bool()> guard) {
    m_ways.push_back({trigger, &destination, std::move(guard)});
    return *this;
}

Configuration& Configuration::OnEntry(std::function<void()> action) {
    m_entryActions.emplace_back([action = std::move(action)](const Transition&) { action(); });
    return *this;
}

Configuration& Configuration::OnEntryFrom(Trigger trigger, std::function<void(const std::any&)> action) {
    m_entryActions.emplace_back([trigger, action = std::move(action)](const Transition& transition) {
        if (transition.Trigger == trigger) action(transition.Argument);
    });
    return *this;
}

Configuration& Configuration::OnExit(std::function<void()> action) {
    m_exitActions.push_back(std::move(action));
    return *this;
}

void StateMachineBase::Fire(Trigger trigger, std::any argument) {
    m_fired.emplace_back(trigger, std::move(argument));
    // A longer queue means that a call further up the stack is in its loop and will reach this
    // trigger. The entry being followed stays in front until it is done, which keeps this test
    // true and its argument alive.
    if (m_fired.size() > 1) return;
    // Runs on an exception too. A trigger left in the queue would make every later Fire return at
    // once.
    const Subscription alsoAfterFailure([this] { m_fired.clear(); });
    for (; !m_fired.empty(); m_fired.pop_front()) Follow(m_fired.front().first, m_fired.front().second);
}

void StateMachineBase::Follow(Trigger trigger, const std::any& argument) {
    const Transition transition{*m_current, DestinationOf(trigger), trigger, argument};
    std::vector<State*> left = Lineage(transition.Source), entered = Lineage(transition.Destination);
    // Strips the ancestors that both sides share, as these are neither left nor entered. From A to
    // B, both within P, [A, P] and [B, P] become [A] and [B]. A transition from a state to itself
    // strips everything and runs no actions.
    while (!left.empty() && !entered.empty() && left.back() == entered.back()) {
        left.pop_back();
        entered.pop_back();
    }
    // Exits run from the innermost state outwards, entries from the outermost inwards.
    std::ranges::reverse(entered);

    for (State* const state : left) {
        for (const auto& action : Configure(*state).m_exitActions) action();
    }
    m_current = &transition.Destination;
    OnTransitioned.Raise(transition);
    for (State* const state : entered) {
        for (const auto& action : Configure(*state).m_entryActions) action(transition);
    }
}

StateMachineBase::State& StateMachineBase::DestinationOf(Trigger trigger) {
    // Starts at the current state, so its own ways come before those of the states around it. A
    // refused guard lets the search go on outwards.
    for (State* const state : Lineage(*m_current)) {
        for (const Configuration::Way& way : Configure(*state).m_ways) {
            if (way.Trigger == trigger && (!way.Guard || way.Guard())) return *way.Destination;
        }
    }
    throw InvalidOperationException(
        fmt::format("The trigger {} leads nowhere from {}", trigger, m_current->ShortTypeName()));
}

std::vector<StateMachineBase::State*> StateMachineBase::Lineage(State& state) {
    std::vector<State*> lineage;
    for (State* next = &state; next; next = Configure(*next).m_superstate) lineage.push_back(next);
    return lineage;
}

StateMachineState::StateMachineState(StateMachineBase& stateMachine, bool skipConfiguration)
    : StateMachine(stateMachine) {
    if (!skipConfiguration) RegisterActions();
}

void StateMachineState::RegisterActions() {
    StateMachine.Configure(*this).OnEntry([this] { OnEnterInternal(); }).OnExit([this] { OnExitInternal(); });
}

void StateMachineState::OnEnterInternal() {
    if (StateMachine.Token().IsCancellationRequested()) return;
    try {
        OnEnter();
    } catch (...) {
        LogFailure("entering to");
    }
    // The body starts even if OnEnter threw. It is not awaited, so the transition can finish while
    // the body still waits.
    Forget(Execute());
}

Task<> StateMachineState::Execute() {
    try {
        co_await ExecuteAsync(StateMachine.Token());
    } catch (const std::exception&) {
        LogFailure("executing");
    }
}

void StateMachineState::OnExitInternal() {
    if (StateMachine.Token().IsCancellationRequested()) return;
    try {
        OnExit();
    } catch (...) {
        LogFailure("exiting from");
    }
}

void StateMachineState::LogFailure(std::string_view activity) const {
    HVLogger::Exception(fmt::format("{}::Exception while {} state", ShortTypeName(), activity),
                        {{CEParamNameS::State, ShortTypeName()}}, std::current_exception());
}

}  // namespace zarn::net
