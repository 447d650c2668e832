#pragma once
#include "client/app/config/SceneHandOver.h"
#include "client/connector/ConnectorState.h"
#include "client/logon/servers/LoginServiceResult.h"
#include "client/logon/steps/Login.h"

namespace zarn {
struct DialogWindowContent;
}

namespace zarn::net {

enum class ClientLogonLoadingStatus : int;
class CSLoadServersConfig;
class UIMagicalWindowTouchTrigger;

/// Runs the whole logon. In most of its states it adds a step to the connector, and that step's callback
/// names the next state. It never closes itself: the scene is replaced.
class CSLogonManager : public AbstractConnectorState {
 public:
    /// Not in the order in which they come, but recovery compares them by these numbers.
    NESTED_ENUM(States, LoadingServersConfig, CheckBattleResumption, Start, MagicalWindow,
                WaitForMagicalWindow, RequestPostNotificationsPermission, SignInToSocialProfile, ChooseRegion,
                ConnectToPrivateServer, Registration, Login, SendSystemEvent, CheckToNeedGoToUpdateClient,
                LoadAllDictionaries, OnlineProfile, Localization, TimeSynchronization, PingLoginHosts,
                Completed, Closed)
    static constexpr std::int64_t WAITING_SYNC_TIME_MS = 5000;

    /// The scene's container gives each step its services.
    explicit CSLogonManager(Container* container) : m_container(*container) {}

    std::string StateToString() const override;

 private:
    using Error = ConnectorStateErrors;
    using Background = std::shared_ptr<AbstractConnectorState>;

    void OnStart() override;
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    // The steps, in their order.
    void Step();
    void SignIn();
    void HandleReceivedSocialProfile(Ref<SocialProfile> profile);
    void CheckBattleResumption();
    void BeginAnew();
    void ReinitializeContextData();
    void WatchServersConfig();
    void ChooseRegion();
    void HandleLoginService(const LoginServiceResult& result);
    void ConnectToPrivateServer();
    void HandleConnected(const NetworkAddress& address);
    void Register();
    void LogIn();
    void HandleLoggedIn(const LoginOutcome& outcome);
    void SendSystemEvent();
    void CheckToNeedGoToUpdateClient();
    void LoadDictionaries();
    void LoadOnlineProfile();
    void LoadLocalization();
    void SynchronizeTime();
    void PingBattleHosts();
    void RequestNotificationsPermission();
    void Complete();
    void OpenMagicalWindow();

    // What their failures lead to.
    void HandleChooseRegionFail(Error error);
    void HandleConnectionFail(Error error);
    void HandleRegistrationStateFail(Error error);
    void HandleLoginStateFail(Error error);
    void HandleLoadDictionariesError(Error error);
    void HandleOnlineProfileFail(Error error);
    void HandleLocalizationStateFail(Error error);
    void HandleTimeSyncStateFail(Error error);
    void PingHostsStateFail(Error error);
    /// What several steps answer alike; false for any other error.
    bool TryCommonRecovery(Error error);

    /// Begins again at Start without a word, unless it has done so at this state or a later one before.
    void TryFastReconnection(const DialogWindowContent& content, Error error);
    /// Without another action the dialog leads to ToReconnection.
    void ShowDialogWindowAndLogError(const DialogWindowContent& content, Error error,
                                     void (CSLogonManager::*onWindowClose)() = nullptr);
    void ShowDialogWindowByAnswerStatus(Error error);
    /// Goes on with `onAvailable` where the internet has been there all along, else begins again.
    void CheckInternet(net::Completed onAvailable);
    void WaitForSynchronization(Error error);
    void ToReconnection();
    void ToResetTokenAndReconnection();
    void ToUpdateVersion();
    void StartRestoreSocialProfile();
    void SelectFirstFaction();
    void ClearNetwork();

    template <class T>
    std::shared_ptr<T> Service() const {
        return m_container.Resolve<T>();
    }
    /// Adds a step, with the services that its constructor asks for besides these values.
    template <class State, class... Values>
    void AddStep(Values... values) {
        Add(m_container.Instantiate<State>(std::move(values)...));
    }
    net::Completed GoTo(States state);
    RequestFailedDelegate OnFailure(void (CSLogonManager::*handler)(Error)) { return WhileRunning(handler); }
    /// Closes the one that is there; `next` may be absent.
    void Replace(Background& running, Background next);
    UIMagicalWindowTouchTrigger& TouchTrigger() const;

    Container& m_container;
    States m_state = States::SignInToSocialProfile;
    States m_prevStateLogonAttempt = States::ChooseRegion;  // at which it last began again without a word
    bool m_alreadyHasPsShutdown = false;
    bool m_wasWaitingSynchronization = false;

    Ref<SocialProfile> m_socialProfile;
    LoginServiceResult m_loginServiceResult;
    DictionariesByType m_dictionariesByType;
    const std::shared_ptr<FromLogonToMainData> m_fromLogonToMainData =
        std::make_shared<FromLogonToMainData>();

    std::shared_ptr<CSLoadServersConfig> m_loadServersConfigState;
    Background m_goToReloginWaiter, m_goToUpdateClientWaiter, m_pingWaiter;
};

}  // namespace zarn::net
