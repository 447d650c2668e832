#pragma once
#include "client/connector/MessageWaiter.h"
#include "shared/protocol/account/UserConfiguration.h"

namespace zarn {
class AndroidPushNotificationPermissionsServiceDecorator;
class IClientEventsService;
class OnlineProfileDataSources;
class PersistentDeviceQualityRepository;
class PersistentLocalizationRepository;
}  // namespace zarn

namespace zarn::net {

class IPingHostsRepository;

/// Fetches the player's account and settings, and hands them to the data sources.
class CSOnlineProfile : public CSAbstractMessageWaiterEventer<OnlineProfileAnswer> {
 public:
    CSOnlineProfile(std::shared_ptr<OnlineProfileDataSources> dataSources,
                    std::shared_ptr<PersistentLocalizationRepository> persistentLocalizationRepository,
                    std::shared_ptr<PersistentDeviceQualityRepository> deviceQuality,
                    std::shared_ptr<IClientEventsService> clientEventsService, Completed onCompleted,
                    RequestFailedDelegate onFailed);

 private:
    void SendRequest() override { SendRequestMessageAsync(New<OnlineProfileRequest>()); }
    ConnectorStateErrors DoMessageReceived(OnlineProfileAnswer& answer) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;
    void ProcessDeviceQualityConfiguration(const DeviceQualityConfiguration& configuration);
    /// Reports a run that ended while the player was at it. False where the device's weakness may be the
    /// cause.
    bool CheckCorrectnessPreviousRun() const;

    const std::shared_ptr<OnlineProfileDataSources> m_dataSources;
    const std::shared_ptr<PersistentLocalizationRepository> m_persistentLocalizationRepository;
    const std::shared_ptr<PersistentDeviceQualityRepository> m_deviceQuality;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
};

/// Has the battle hosts pinged. The logon goes on also where none answers.
class CSPingBattleHosts : public AbstractConnectorState {
 public:
    CSPingBattleHosts(std::shared_ptr<IPingHostsRepository> pingHostsRepository, Completed onCompleted,
                      RequestFailedDelegate onFailed)
        : m_pingHostsRepository(std::move(pingHostsRepository)),
          m_onCompleted(std::move(onCompleted)),
          m_onFailed(std::move(onFailed)) {}

    std::string StateToString() const override { return "Wait"; }

 private:
    void OnStart() override;
    void Update() override {}
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;
    Task<> StartPing(CancellationToken token);
    void ToFailed(ConnectorStateErrors error);

    const std::shared_ptr<IPingHostsRepository> m_pingHostsRepository;
    const Completed m_onCompleted;
    const RequestFailedDelegate m_onFailed;
};

/// Asks once in a run whether the game may show notifications, where the phone wants that. It completes
/// whatever the player answers.
class CSRequestPostNotificationsPermissionWindow : public AbstractConnectorState {
 public:
    /// `source` tells the event service who asks.
    CSRequestPostNotificationsPermissionWindow(
        std::string source, Completed permissionSucceed,
        std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> androidPermissionService,
        std::shared_ptr<IClientEventsService> clientEventsService)
        : m_source(std::move(source)),
          m_permissionSucceed(std::move(permissionSucceed)),
          m_androidPermissionService(std::move(androidPermissionService)),
          m_clientEventsService(std::move(clientEventsService)) {}

    std::string StateToString() const override { return "Wait"; }

    static inline bool IsPermissionAlreadyRequestedInThisSession = false;

 private:
    void OnStart() override;
    void Update() override {}
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent) override {}
    bool TryAsk();
    void RequestPermission();
    Task<> RequestPermissionAsync(CancellationToken token);
    void Complete();

    const std::string m_source;
    const Completed m_permissionSucceed;
    const std::shared_ptr<AndroidPushNotificationPermissionsServiceDecorator> m_androidPermissionService;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
};

}  // namespace zarn::net
