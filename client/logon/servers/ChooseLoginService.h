/*
 * Declares a connector state that makes a single attempt to log in and ends in one of two
 * callbacks. Settings are fixed at construction, the private coroutines do the work in steps, and
 * the two mutable fields at the end carry the ping results between them. Update and network events
 * are ignored; progress comes from the coroutines.
 */
#pragma once
#include "client/app/config/ClientConfiguration.h"
#include "client/connector/ConnectorState.h"
#include "client/logon/servers/LoginServiceResult.h"
#include "core/http/HttpClient.h"
#include "core/net/ServerConfig.h"
#include "platform/tasks/Task.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::net {

class AppUpdateLinksRepository;

/// Calls all login services at once, and logs in at the one that answers first.
class CSChooseBestLoginService : public AbstractConnectorState {
 public:
    using OnSuccess = std::function<void(const LoginServiceResult&)>;

    // ServerConfig needs at least one region, each with login and event addresses, or the check
    // ends as Failed. PingTimeout covers all pings together, AuthTimeout only the login request. A
    // PingTimeout left at zero puts the deadline at the starting moment, so the wait is over at
    // its first test.
    struct Settings {
        // The type is qualified because the member has the same name and would otherwise hide it.
        zarn::ServerConfig ServerConfig;
        std::string AuthToken;
        int CompatibilityVersion = 0;
        DatasetEnum Dataset{};
        InstanceStageEnum TargetStage{};
        std::chrono::milliseconds PingTimeout{}, AuthTimeout{};
    };

    CSChooseBestLoginService(Settings settings,
                             std::shared_ptr<AppUpdateLinksRepository> updateLinksRepository,
                             std::shared_ptr<IClientEventsService> clientEventsService, OnSuccess onSuccess,
                             RequestFailedDelegate onFailed)
        : m_settings(std::move(settings)),
          m_updateLinksRepository(std::move(updateLinksRepository)),
          m_clientEventsService(std::move(clientEventsService)),
          m_onChooseLoginServiceSuccess(std::move(onSuccess)),
          m_onChooseLoginServiceFailed(std::move(onFailed)) {}

    std::string StateToString() const override { return "Wait"; }

 private:
    void OnStart() override;
    void Update() override {}
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    Task<> StartCheckingAsync(CancellationToken token);
    Task<LoginServiceResult> ChooseAndLogIn(CancellationToken token);
    bool ValidateConfig() const;
    Task<> PingLoginServers(CancellationToken token);
    Task<> PingLoginServer(const ServerRegion& region, const ServerAddress& address, CancellationToken token);
    Task<LoginServiceResult> LogIn(PingLoginServersResult service, CancellationToken token);
    void ToCompleted(const LoginServiceResult& result);
    void ToFailed(ConnectorStateErrors error);

    // Must stay unchanged while pings run, as they hold references to its regions and addresses.
    const Settings m_settings;
    const std::shared_ptr<AppUpdateLinksRepository> m_updateLinksRepository;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const OnSuccess m_onChooseLoginServiceSuccess;
    const RequestFailedDelegate m_onChooseLoginServiceFailed;

    // Merged with std::max, so reordering the enum changes which error is reported.
    HVHttpClientStatus m_mostImportantStatus =
        HVHttpClientStatus::InProgress;  // the later in the enum, the more telling
    // Set by the first successful ping and not overwritten. Neither this nor the status is reset,
    // so each attempt needs a new object.
    std::optional<PingLoginServersResult> m_successResult;
};

}  // namespace zarn::net
