#include "client/connector/ConnectorState.h"

#include "client/connector/Connector.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {

AbstractClientNetworkConnector& AbstractConnectorState::NetworkConnector() const {
    HVAsserter::AssertIsNotNull(m_networkConnector, "The state belongs to no connector");
    return *m_networkConnector;
}

Network& AbstractConnectorState::Network() const { return NetworkConnector().Network(); }

bool AbstractConnectorState::IsActive() const {
    return IsRunning() && m_networkConnector->ActiveConnectorState().get() == this;
}

std::string AbstractConnectorState::ToString() const {
    return fmt::format("{}{}.{}", IsBackground() ? "Bckgr " : "", ShortTypeName(), StateToString());
}

void AbstractConnectorState::Add(std::shared_ptr<AbstractConnectorState> state) {
    NetworkConnector().ConnectorStateAdd(std::move(state));
}

void AbstractConnectorState::Close() {
    if (IsRunning()) m_networkConnector->ConnectorStateClose(*this);
}

CancellationToken AbstractConnectorState::EndToken() {
    if (!m_end) m_end = std::make_unique<CancellationTokenSource>();
    if (!IsRunning()) m_end->Cancel();
    return m_end->Token();
}

void AbstractConnectorState::LogFailure(ConnectorStateErrors error) const {
    HVLogger::WarningFmt("{}.ToFailed::error={}", ShortTypeName(), error);
}

void AbstractConnectorState::LogIllegalError(ConnectorStateErrors error) const {
    HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}, {CEParamNameS::State, StateToString()}});
}

std::string AbstractConnectorState::WaitingSince(std::int64_t startTime) const {
    const std::int64_t seconds =
        (TimeUtils::GetMilliTicks() - startTime) / TimeUtils::MILLISECONDS_PER_SECOND;
    return IsActive() && seconds >= 1 ? fmt::format("Wait ({} sec)", seconds) : "Wait";
}

void CSAbstractBackground::Update() {
    LogUnsupported("Update");
    Close();
}

void CSAbstractBackground::LogUnsupported(std::string_view method) const {
    HVLogger::ErrorFmt("Method {}.{} is not supported, because the state is a background", ShortTypeName(),
                       method);
}

}  // namespace zarn::net
