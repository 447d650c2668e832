#pragma once
#include "client/battle/entry/connector/BattleConnector.h"
#include "client/battle/entry/loading/BattleLogonExchanges.h"

namespace zarn::view {

/// The connector of the battle-loading scene. It fills the context from what it was handed.
class ClientBattleLoadingNetworkConnector final : public AbstractClientBattleNetworkConnector {
 public:
    /// There is no session yet: the logon begins again instead.
    void ToSessionRestore(SessionRestoreReason reason, net::Completed) override;
    UILoadingWindow* CreateLoadingWindow(LoadingWindowType) override { return nullptr; }

 private:
    void OnCreated() override;
    void OnFirstFrame() override;
};

/// Logs in to the battle server, gets the battle, and opens the battle scene. A battle without a server takes
/// only the first step and the last two.
class CSBattleLogon final : public BattleConnectorState {
 public:
    NESTED_ENUM(States, LoadingAssetBundles, LoadingAssetBundlesWait, ReconnectionWait, ConnectionSend,
                SerializeFeaturesWait, LoginToBattleSend, LoadBattleSnapshot, StartBattleNotificationWait,
                TimeSynchronization, BattleStartCompleted, SwitchToBattleScene, Closing)
    static constexpr int LOAD_BATTLE_SNAPSHOT_TIMEOUT_MILLISECONDS = 40'000;

    explicit CSBattleLogon(std::shared_ptr<ToBattleData> toBattleData)
        : m_toBattleData(std::move(toBattleData)) {}
    std::string StateToString() const override;

 private:
    void OnStart() override;
    void OnEnd() override;
    void Update() override;
    void OnNetworkEvent(net::NetworkEventType eventType) override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;

    // The steps, and what follows each.
    void PrepareMap();
    void TryConnectToServer();
    void LogIn();
    void OnLoggedIn();
    void LoadSnapshot();
    void OnSnapshot(const std::string& deflated);
    void WaitForPlayers();
    void OnPlayersGathered();
    void SynchronizeTime();
    void CompleteStart();
    net::Completed GoTo(States state);
    bool IsPveMission() const;
    void SetBattle(Ref<Battle> battle, std::optional<int> resumptionTick, std::string_view step);

    // BattleLogonFailures.cpp
    void OnConnectionFailed(ConnectorStateErrors error);
    void OnLoginFailed(ConnectorStateErrors error);
    void OnSnapshotFailed(ConnectorStateErrors error);
    void OnGatheringFailed(ConnectorStateErrors error);
    void OnSynchronizationFailed(ConnectorStateErrors error);
    void ToIterationFailed(ConnectorStateErrors error);
    void ToReconnection();
    void ToIllegalFailure(ConnectorStateErrors error);
    void ToFailed(ConnectorStateErrors error);
    void CloseCancellationWaiter();

    const std::shared_ptr<ToBattleData> m_toBattleData;
    const std::shared_ptr<LoginToBattleInfo> m_info = std::make_shared<LoginToBattleInfo>();
    States m_state = States::LoadingAssetBundles;
    int m_numberConnectionAttempts = 0;
    std::int64_t m_disconnectedTime = 0;
    std::string m_specifyingError;  // the class of the message that did not come
    std::shared_ptr<AbstractConnectorState> m_startBattleCancellationNotificationWaiter;
};

}  // namespace zarn::view
