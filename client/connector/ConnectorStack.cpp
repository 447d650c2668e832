// How a connector adds, replaces and closes its states.
#include "client/connector/Connector.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::net {

/// Marks the time in which the stack is being changed.
class AbstractClientNetworkConnector::Operation {
 public:
    explicit Operation(AbstractClientNetworkConnector& connector)
        : m_isRunning(connector.m_wasActiveConnectorStateOperation),
          m_isOutermost(!std::exchange(m_isRunning, true)) {}
    ~Operation() {
        if (m_isOutermost) m_isRunning = false;
    }
    Operation(const Operation&) = delete;

    bool IsOutermost() const { return m_isOutermost; }

 private:
    bool& m_isRunning;
    const bool m_isOutermost;
};

void AbstractClientNetworkConnector::ConnectorStateAdd(State state) {
    if (m_isDestroying) return;
    const Operation operation(*this);
    InternalConnectorStateAdd(state);
}

void AbstractClientNetworkConnector::ConnectorStateNext(AbstractConnectorState& prev, State next) {
    if (m_isDestroying) return;
    const Operation operation(*this);
    InternalConnectorStateClose(prev);
    InternalConnectorStateAdd(next);
}

void AbstractClientNetworkConnector::ConnectorStateClose(AbstractConnectorState& state) {
    if (m_isDestroying) return;
    const Operation operation(*this);
    if (InternalConnectorStateClose(state) && operation.IsOutermost())
        InternalTryConnectorStateActivate(state);
}

void AbstractClientNetworkConnector::ConnectorStatesClear() {
    const Operation operation(*this);
    while (!m_connectorStates.empty()) InternalConnectorStateClose(*m_connectorStates.back());
}

void AbstractClientNetworkConnector::InternalConnectorStateAdd(const State& state) {
    HVAsserter::AssertFmt(!state->IsRunning(), "InternalConnectorStateAdd::class={0}, internalState={1}",
                          state->ShortTypeName(), state->InternalState());
    const State covered = ActiveConnectorState();
    const bool isForeground = !state->IsBackground();
    m_connectorStates.insert(
        isForeground ? m_connectorStates.end()
                     : std::ranges::find_if_not(m_connectorStates, &AbstractConnectorState::IsBackground),
        state);
    state->m_networkConnector = this;
    state->m_internalState = InternalConnectorState::Started;
    state->m_end.reset();

    if (isForeground) InternalTryConnectorStateDeactivate(covered);
    Tell(*state, &AbstractConnectorState::OnStart, OnStateStarted);
    if (isForeground) InternalTryConnectorStateActivate(*state);
}

bool AbstractClientNetworkConnector::InternalConnectorStateClose(AbstractConnectorState& state) {
    const auto place = std::ranges::find(m_connectorStates, &state, &State::get);
    if (place == m_connectorStates.end()) return false;
    const bool wasActivated =
        *place == m_connectorStates.back() && state.m_internalState == InternalConnectorState::Activated;
    m_endedStates.push_back(*place);
    m_connectorStates.erase(place);
    state.m_internalState = InternalConnectorState::Ended;

    if (wasActivated) Tell(state, &AbstractConnectorState::OnDeactivate, OnStateDeactivated);
    if (state.m_internalState == InternalConnectorState::Ended)
        End(state);  // or a handler has added it again
    return true;
}

void AbstractClientNetworkConnector::End(AbstractConnectorState& state) {
    if (state.m_end) HVSafeInvoke([&] { state.m_end->Cancel(); });
    HVSafeInvoke([&] { state.StopAsking(); });
    Tell(state, &AbstractConnectorState::OnEnd, OnStateEnded);
}

void AbstractClientNetworkConnector::InternalTryConnectorStateActivate(const AbstractConnectorState& cause) {
    const State top = ActiveConnectorState();
    if (!top || top->m_internalState == InternalConnectorState::Activated) return;
    if (top->IsBackground()) {
        HVLogger::ErrorFmt(
            "Connector state {} cannot be activated because it is "
            "background.\nConnectors:\n{}\nconnectorState:\n{}",
            top->ShortTypeName(), ConnectorsToString(), ConnectorStateToStringSafe(cause));
        return;
    }
    top->m_internalState = InternalConnectorState::Activated;
    Tell(*top, &AbstractConnectorState::OnActivate, OnStateActivated);
}

void AbstractClientNetworkConnector::InternalTryConnectorStateDeactivate(const State& state) {
    if (!state || state->m_internalState != InternalConnectorState::Activated) return;
    state->m_internalState = InternalConnectorState::Deactivated;
    HVSafeInvoke([&] { state->HideQuestion(); });
    Tell(*state, &AbstractConnectorState::OnDeactivate, OnStateDeactivated);
}

void AbstractClientNetworkConnector::Tell(AbstractConnectorState& state,
                                          void (AbstractConnectorState::*hook)(),
                                          Event<AbstractConnectorState&>& event) {
    HVSafeInvoke([&] {
        (state.*hook)();
        event.RaiseGuarded("A subscriber of the connector's states", state);
    });
}

std::string AbstractClientNetworkConnector::ConnectorsToString() const {
    if (m_isDestroying) return "Clear";
    std::vector<std::string> lines;
    for (const State& state : m_connectorStates) lines.push_back(ConnectorStateToStringSafe(*state));
    return fmt::to_string(fmt::join(lines, "\n"));
}

std::string AbstractClientNetworkConnector::ConnectorStateToStringSafe(const AbstractConnectorState& state) {
    try {
        return state.ToString();
    } catch (...) {
        return "Catch exception";
    }
}

}  // namespace zarn::net
