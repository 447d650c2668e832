#pragma once
#include "client/connector/Connector.h"
#include "client/connector/services/ConnectionMonitor.h"
#include "platform/http/Http.h"
#include "platform/injection/Container.h"
#include "platform/reactive/Event.h"
#include "platform/values/Enum.h"

// Two ways to find out whether the device reaches the internet at all: a page that is known to be empty, and
// one that answers with the status 204. Both stand outside the game's own servers.

namespace zarn::net {

ENUM(CheckerType, Blank, Generate204)

/// The hosts to ask, as "http://host"; a setting of the application.
struct InternetCheckHosts {
    std::string Blank;
    std::string Generate204;
};

/// One check, asked in every frame until it is done.
class InternetConnectionChecker {
 public:
    InternetConnectionChecker(const InternetCheckHosts& hosts, CheckerType type);

    void SendRequest();
    bool IsDone() const { return m_transfer && m_transfer->IsDone(); }
    /// The verdict; false until there is one.
    bool IsConnected() const;

 private:
    CheckerType m_type;
    HttpRequest m_request;
    std::shared_ptr<HttpTransfer> m_transfer;
};

namespace InternetAvailabilityChecker {

/// Asks for the blank page; no answer within half a minute is a no.
Task<bool> CheckInternetAvailabilityAsync(InternetCheckHosts hosts);

}  // namespace InternetAvailabilityChecker

/// Turns what the connectors find out into one status for everybody.
class ConnectionMonitorService : public IConnectionMonitorService,
                                 public IInitializable,
                                 public IDisposable,
                                 public EventListener {
 public:
    using Interfaces = Types<IConnectionMonitorService>;

    explicit ConnectionMonitorService(std::shared_ptr<ActiveNetworkConnector> connector)
        : m_connector(std::move(connector)) {}

    void Initialize() override;
    void Dispose() override;
    IReadOnlyReactiveProperty<MonitorConnectionStatus>& IsInternetAvailable() const override {
        return m_status;
    }

 private:
    void Follow(const std::shared_ptr<AbstractClientNetworkConnector>& connector);
    void OnStateStarted(AbstractConnectorState& state);

    std::shared_ptr<ActiveNetworkConnector> m_connector;
    ReactiveProperty<MonitorConnectionStatus> m_status{MonitorConnectionStatus::Disconnected};
    std::shared_ptr<AbstractClientNetworkConnector> m_followed;
    Subscription m_connectorChanges, m_verdict;
};

}  // namespace zarn::net
