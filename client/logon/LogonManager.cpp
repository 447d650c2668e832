/*
 * Runs the logon as a state machine: Update calls Step, which dispatches on m_state, and a step
 * either sets the next state itself or adds a child whose callback does. The path leads from
 * social sign-in through server configuration, region, connection and login to the loading steps
 * and the main scene. The login service's result feeds the connection, and the login outcome feeds
 * the dictionaries. m_fromLogonToMainData gathers what the main scene receives at the end. An
 * exception from a step leads to a fast reconnection.
 */
#include "client/logon/LogonManager.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/analytics/FirstMission.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/SceneUtils.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/connector/MenuConnector.h"
#include "client/connector/TimeSynchronizer.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/logon/LogonDialogs.h"
#include "client/logon/LogonStatus.h"
#include "client/logon/servers/ChooseLoginService.h"
#include "client/logon/servers/LoadServersConfig.h"
#include "client/logon/signin/CSSignInToSocialProfile.h"
#include "client/logon/steps/AfterLogin.h"
#include "client/logon/steps/AppUpdate.h"
#include "client/logon/steps/BattleResumption.h"
#include "client/logon/steps/ClientInfoFactory.h"
#include "client/logon/steps/ListBasedConnection.h"
#include "client/logon/steps/LoadDictionaries.h"
#include "client/logon/steps/LogonEvents.h"
#include "client/logon/steps/StatisticsCollection.h"
#include "client/logon/tester/MagicalWindow.h"
#include "client/logon/tester/MagicalWindowAccess.h"
#include "client/net/ParamNames.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/phone/notifications/PushPermissions.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/analytics/EventSendingSystem.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/SceneServices.h"

namespace zarn::net {
namespace {

using Status = ClientLogonLoadingStatus;

void SetStatus(Status status) { ClientContext::LoadingStatus().SetState(status); }

}  // namespace

// The address is added once HandleConnected has stored one, as in "Login [address]"; before that
// the text is the state alone.
std::string CSLogonManager::StateToString() const {
    const std::optional<NetworkAddress>& address = m_fromLogonToMainData->ServerAddress;
    return address ? fmt::format("{} [{}]", m_state, address->ToString()) : EnumText(m_state);
}

// Only registers the action. BeginAnew sets IsWaitForTriggered, and Step clears it in the states
// MagicalWindow and Closed.
void CSLogonManager::OnStart() {
    TouchTrigger().SetTriggerAction(WhileRunning(&CSLogonManager::OpenMagicalWindow));
}

void CSLogonManager::Update() {
    HVLogger::DebugFmt("CSLogonManager.Update::State on this frame={}", m_state);
    // Covers only what is thrown while Step runs, such as the missing configuration in
    // WatchServersConfig; a callback invoked at another time is outside this block.
    try {
        Step();
    } catch (...) {
        // The state logged here may already be the following one: SendSystemEvent, for example,
        // moves m_state on before it collects the client information.
        HVLogger::Exception("CSLogonManager.Update", {{CEParamNameS::State, m_state}},
                            std::current_exception());
        TryFastReconnection(LogonManagerDialogWindowContents::DefaultError, Error::Failed);
    }
}

void CSLogonManager::Step() {
    // There is no default, so a compiler can warn when a new state has no case.
    switch (m_state) {
        case States::SignInToSocialProfile:
            return SignIn();
        case States::CheckBattleResumption:
            return CheckBattleResumption();
        case States::Start:
            return BeginAnew();
        case States::LoadingServersConfig:
            return WatchServersConfig();
        case States::ChooseRegion:
            return ChooseRegion();
        case States::ConnectToPrivateServer:
            return ConnectToPrivateServer();
        case States::Registration:
            return Register();
        case States::Login:
            return LogIn();
        case States::SendSystemEvent:
            return SendSystemEvent();
        case States::CheckToNeedGoToUpdateClient:
            return CheckToNeedGoToUpdateClient();
        case States::LoadAllDictionaries:
            return LoadDictionaries();
        case States::OnlineProfile:
            return LoadOnlineProfile();
        case States::Localization:
            return LoadLocalization();
        case States::TimeSynchronization:
            return SynchronizeTime();
        case States::PingLoginHosts:
            return PingBattleHosts();
        case States::RequestPostNotificationsPermission:
            return RequestNotificationsPermission();
        case States::Completed:
            return Complete();
        case States::WaitForMagicalWindow:
            // Once the touch ends, Complete runs again, finds the trigger released and loads the
            // main scene.
            if (!TouchTrigger().IsPressed()) m_state = States::Completed;
            return;
        case States::MagicalWindow:
            SetStatus(Status::MagicalWindow);
            [[fallthrough]];
        case States::Closed:
            // Both final states do nothing else, and setting the flag again on later frames is
            // harmless.
            TouchTrigger().IsWaitForTriggered = false;
    }
}

// The context is initialized before the check, and the sign-in is added only from the callback of
// CheckInternet. The state stays the same until HandleReceivedSocialProfile changes it.
void CSLogonManager::SignIn() {
    SetStatus(Status::SignInToSocialProfile);
    ClientContext::Initialize();
    CheckInternet([this] {
        AddStep<CSSignInToSocialProfile>(CSSignInToSocialProfile::OnClosedDelegate(
            WhileRunning(&CSLogonManager::HandleReceivedSocialProfile)));
    });
}

// The profile may be null, which is why it is passed on as a raw pointer here and tested again in
// HandleLoggedIn.
void CSLogonManager::HandleReceivedSocialProfile(Ref<SocialProfile> profile) {
    m_socialProfile = std::move(profile);
    if (Service<BattleResumption>()->CheckBattleResumptionAvailable(m_socialProfile.get())) {
        m_state = States::CheckBattleResumption;
    } else {
        // Without an available resumption the stored one is dropped, and the logon takes the
        // ordinary way.
        BattleResumption::Delete();
        m_state = States::Start;
    }
}

void CSLogonManager::CheckBattleResumption() {
    SetStatus(Status::CheckBattleResumption);
    // A resumed battle ends this logon, hence Closed; otherwise the full logon begins.
    m_state = Service<BattleResumption>()->TryResume() ? States::Closed : States::Start;
}

// Clears what an earlier round left behind before anything new is loaded, so the resets must stay
// ahead of the loader. The steps from here on can be repeated in one run of the program.
void CSLogonManager::BeginAnew() {
    Service<FirstMissionEventSender>()->LoadingStarted();
    Service<AsyncDataSourcesResetController>()->ResetAllAsyncDataSources();
    Service<PersistentPingHostsModel>()->Reset();  // the phone may be in another network now
    ClientContext::LoadingStatus().Start(Status::Start);
    ReinitializeContextData();
    // Kept in a member because WatchServersConfig polls it instead of receiving a callback.
    m_loadServersConfigState = m_container.Instantiate<CSLoadServersConfig>();
    Add(m_loadServersConfigState);
    Service<InstallationEventSender>()->TrySendInstallationEvent();
    m_state = States::LoadingServersConfig;
    // Needed in every round, since Closed and MagicalWindow switch it off.
    TouchTrigger().IsWaitForTriggered = true;
}

// Both contexts are cleared before Initialize, which would otherwise be undone. The resource
// manager then gets the connector, and the connector is told of the network last.
void CSLogonManager::ReinitializeContextData() {
    ClientContext::Clear();
    ClientMainContext::Clear();
    TimeUtils::ClearServerTime();
    ClientContext::Initialize();
    Service<ResourceManager>()->Initialize(Shared(NetworkConnector()));
    NetworkConnector().OnCreatedNetwork();
}

// Returns at once while the loader runs, so the step repeats until there is a result. Success
// without a configuration throws, and Update answers that with the default error dialog.
void CSLogonManager::WatchServersConfig() {
    SetStatus(Status::LoadingServersConfig);
    if (m_loadServersConfigState->IsRunning()) return;
    if (m_loadServersConfigState->Result() != LoadServersConfigResult::Success)
        return ShowDialogWindowAndLogError(m_loadServersConfigState->Failure(), Error::LoadingResourceFailed);
    const std::shared_ptr<ServerConfig>& config = ClientConfiguration::Instance().ServerConfig;
    if (!config) throw HVException("ServerConfig instance is null!");
    // Reached only after a successful load with a configuration present, so a failed round does
    // not replace the stored one.
    ServerConfigHelper::StoreLastSuccessServerConfig(*config);
    m_state = States::ChooseRegion;
}

// Gives the chooser the loaded configuration together with the login token. The token may be
// empty, which HandleConnected later takes to mean that there is no account yet. Both timeouts are
// counted in milliseconds.
void CSLogonManager::ChooseRegion() {
    SetStatus(Status::ChooseRegion);
    const ClientConfiguration& configuration = ClientConfiguration::Instance();
    HVAsserter::AssertIsNotNull(configuration.ServerConfig, "ServerConfig instance is null!");
    AddStep<CSChooseBestLoginService>(
        CSChooseBestLoginService::Settings{
            .ServerConfig = *configuration.ServerConfig,
            .AuthToken = ClientContext::LoginToken(),
            .CompatibilityVersion = CurrentBundleVersion::COMPATIBILITY_VERSION,
            .Dataset = configuration.Dataset,
            .TargetStage = configuration.InstanceTargetStage,
            .PingTimeout = std::chrono::milliseconds(ClientConfigurationStatic::PING_TIMEOUT),
            .AuthTimeout = std::chrono::milliseconds(ClientConfigurationStatic::AUTH_TIMEOUT)},
        CSChooseBestLoginService::OnSuccess(WhileRunning(&CSLogonManager::HandleLoginService)),
        OnFailure(&CSLogonManager::HandleChooseRegionFail));
}

void CSLogonManager::HandleLoginService(const LoginServiceResult& result) {
    // A region may have no event service in the domain of its login service; the logon does not depend on
    // one.
    HVSafeInvoke([&] {
        Service<EventSendingSystem>()->InitializeAddress(
            result.Region, result.LoginAddress.Domain,
            ClientConfiguration::Instance().ServerConfig->IsSecure);
    });
    // Must be stored before the state changes, because ConnectToPrivateServer takes the addresses,
    // the session id and the key from it.
    m_loginServiceResult = result;
    Service<PersistentPingHostsModel>()->LoginPing = New<PingHost>(result.LoginAddress.HostOrIp, result.Ping);
    ClientContext::SetSessionId(result.SessionId);
    Service<AnalyticsAdaptersMediator>()->UpdateSessionId(result.SessionId);
    m_fromLogonToMainData->SessionKey = result.SessionKey;
    m_state = States::ConnectToPrivateServer;
    // Starts the check beside the logon; the state has already moved on and does not wait for an
    // outcome.
    Service<AppUpdateService>()->CheckForUpdate();
}

void CSLogonManager::ConnectToPrivateServer() {
    SetStatus(Status::ConnectToPrivateServer);
    // Replace closes the waiter of an earlier attempt, so connecting again does not leave two of
    // them running.
    Replace(m_goToReloginWaiter, std::make_shared<CSMainGoToReloginWaiter>(/*isNeedShowMsg=*/false));
    // Offers the ordinary address first and the IPv6 one second. The encryption data come from the
    // same login result as the addresses, so the two must not be mixed across rounds.
    Add<CSListBasedEstablishConnection>(
        std::vector{m_loginServiceResult.PrivateServerAddress, m_loginServiceResult.PrivateIpv6ServerAddress},
        CryptographyInfo{m_loginServiceResult.SessionId, m_loginServiceResult.SessionKey},
        Service<IClientEventsService>(), WhileRunning(&CSLogonManager::HandleConnected),
        OnFailure(&CSLogonManager::HandleConnectionFail));
}

// Stores the address that was actually reached, for StateToString and for the main scene, and
// forgets a shutdown noted on an earlier connection.
void CSLogonManager::HandleConnected(const NetworkAddress& address) {
    m_fromLogonToMainData->ServerAddress = address;
    m_alreadyHasPsShutdown = false;
    // An empty token means registration first. That step leads on to Login, so both ways pass
    // through LogIn.
    m_state = ClientContext::LoginToken().empty() ? States::Registration : States::Login;
}

void CSLogonManager::Register() {
    SetStatus(Status::Registration);
    SelectFirstFaction();
    AddStep<CSRegistration>(m_socialProfile, GoTo(States::Login),
                            OnFailure(&CSLogonManager::HandleRegistrationStateFail));
}

void CSLogonManager::LogIn() {
    SetStatus(Status::Login);
    AddStep<CSMainLogin>(m_socialProfile,
                         CSMainLogin::RequestCompletedDelegate(WhileRunning(&CSLogonManager::HandleLoggedIn)),
                         OnFailure(&CSLogonManager::HandleLoginStateFail));
}

void CSLogonManager::HandleLoggedIn(const LoginOutcome& outcome) {
    // LoadDictionaries reads this two steps later, so it cannot run before a login has succeeded.
    m_dictionariesByType = outcome.Dictionaries;
    // Empty hosts are logged but do not stop the logon; the model then keeps what it held.
    if (outcome.BattleHosts.IsEmpty()) {
        HVLogger::Error("CSLogonManager::TrySetBattleHostsToPing:: received empty battle hosts");
    } else {
        Service<PersistentPingHostsModel>()->BattleHosts = outcome.BattleHosts;
    }
    Service<FeatureToggleDataSource>()->SetCommonFeatures(outcome.EnabledCommonFeatures);
    NetworkConnector().SendSessionEvent(SessionEventType::SessionRestored);
    m_state = States::SendSystemEvent;

    const auto profiles = Service<PersistentSocialProfileRepository>();
    // Fills the repository only when there is a profile and no data yet, so existing data are not
    // overwritten.
    if (m_socialProfile && !profiles->IsDataReady())
        profiles->SetSocialProfile(HVSocialProfileExtensions::ConvertToSocialProfile(*m_socialProfile));
    ClientPrefs::Instance().SetKey(PrefKeysS::Duid, HVSystemInfo::Current().Duid());
    ClientPrefs::Instance().Save();
}

// Fills in the start mode and the network for the main scene, then sends the client information as
// an event. The state is set first, so the step is not repeated if something below throws.
void CSLogonManager::SendSystemEvent() {
    SetStatus(Status::SendSystemEvent);
    m_state = States::CheckToNeedGoToUpdateClient;
    m_fromLogonToMainData->MainStartMode = MainStartMode::Cold;
    m_fromLogonToMainData->Network = Service<net::Network>();
    // This waiter lives for one step: CheckToNeedGoToUpdateClient closes it by replacing it with
    // null.
    Replace(m_goToUpdateClientWaiter, std::make_shared<CSGoToUpdateClient>());
    ParamsPairList clientInfo;
    Service<StatisticsCollection>()->GetClientInfo(clientInfo, /*isFromLogon=*/true);
    Service<IClientEventsService>()->SendCommonEvent(ClientEventName::ClientInfo, std::move(clientInfo));
}

void CSLogonManager::CheckToNeedGoToUpdateClient() {
    SetStatus(Status::CheckToNeedGoToUpdateClient);
    // The ping waiter is started before the update waiter is closed and is not tied to a single
    // step; another round replaces it here.
    Replace(m_pingWaiter, std::make_shared<CSPingWaiter>());
    Replace(m_goToUpdateClientWaiter, nullptr);
    m_state = States::LoadAllDictionaries;
}

void CSLogonManager::LoadDictionaries() {
    SetStatus(Status::LoadAllDictionaries);
    Add<CSLoadAllDictionariesState>(m_dictionariesByType, m_container, GoTo(States::OnlineProfile),
                                    OnFailure(&CSLogonManager::HandleLoadDictionariesError));
}

void CSLogonManager::LoadOnlineProfile() {
    SetStatus(Status::OnlineProfile);
    AddStep<CSOnlineProfile>(GoTo(States::Localization), OnFailure(&CSLogonManager::HandleOnlineProfileFail));
}

// The locale and the resource description are taken together before the child starts, so that both
// belong to the same language.
void CSLogonManager::LoadLocalization() {
    SetStatus(Status::Localization);
    const auto localization = Service<PersistentLocalizationRepository>();
    const Ref<HolmvikLocale> locale = localization->CurrentLocale();
    Add<CSLocalization>(localization, localization->GetResourceDescriptionForCurrentLocale(),
                        GoTo(States::TimeSynchronization),
                        OnFailure(&CSLogonManager::HandleLocalizationStateFail), locale);
}

void CSLogonManager::SynchronizeTime() {
    SetStatus(Status::TimeSynchronization);
    Add<CSOnceOnlyTimeSynchronizer>(/*isApplySynchronization=*/true, Service<IClientEventsService>(),
                                    GoTo(States::PingLoginHosts),
                                    OnFailure(&CSLogonManager::HandleTimeSyncStateFail));
}

// The state PingLoginHosts leads here, although the hosts are those of the battles; the login ping
// was already stored by HandleLoginService.
void CSLogonManager::PingBattleHosts() {
    SetStatus(Status::PingBattleHosts);
    AddStep<CSPingBattleHosts>(GoTo(States::RequestPostNotificationsPermission),
                               OnFailure(&CSLogonManager::PingHostsStateFail));
}

// Sets no loading status of its own and passes no failure handler; its one transition leads to
// Completed.
void CSLogonManager::RequestNotificationsPermission() {
    Add<CSRequestPostNotificationsPermissionWindow>(
        "ApplicationStart", GoTo(States::Completed),
        Service<AndroidPushNotificationPermissionsServiceDecorator>(), Service<IClientEventsService>());
}

// A touch still held at the end postpones the scene change, which leaves time for the tester's
// window to open. Without one, the handover happens in a single pass.
void CSLogonManager::Complete() {
    SetStatus(Status::SwitchToMainScene);
    if (TouchTrigger().IsPressed()) {
        SetStatus(Status::WaitForMagicalWindow);
        m_state = States::WaitForMagicalWindow;
        return;
    }
    // Set before the scene is loaded, so that the next Update does not load it a second time.
    m_state = States::Closed;
    Network().ResetBuffers();
    // Without a window the progress in the handover data stays as it was.
    if (const UILoadingWindow* const window = UILoadingWindow::Instance())
        m_fromLogonToMainData->Progress = window->ShownProgress();
    // Captures the data pointer rather than this, so the binding does not depend on the manager
    // when the main scene's container is set up.
    SceneUtils::LoadScene(ZarnScene::Main, [data = m_fromLogonToMainData](Container& main) {
        main.Bind<FromLogonToMainData>().FromInstance(data);
    });
    SetStatus(Status::Completed);
    Service<AnalyticsAdaptersMediator>()->SendCustomEvent(
        AnalyticsEventType::System_2_Initialization_Open_Main);
}

// Leaves the normal path: m_state stays MagicalWindow while the window is open, and closing it
// reloads with a reset account instead of continuing the interrupted step.
void CSLogonManager::OpenMagicalWindow() {
    m_state = States::MagicalWindow;
    TouchTrigger().IsClosed = false;
    AddStep<CSMagicalWindow>(net::Completed(WhileRunning([this] {
        TouchTrigger().IsClosed = true;
        NetworkConnector().ToReloading(LogoutReason::ResetAccount);
    })));
}

// Makes the callback for steps that have nothing to hand over, such as Register with
// GoTo(States::Login). Steps with a result use a handler of their own.
Completed CSLogonManager::GoTo(States state) {
    return WhileRunning([this, state] {
        if (m_state != States::MagicalWindow) m_state = state;  // a step may end below the tester's window
    });
}

// Closes the old state while the slot still refers to it, then stores and adds the new one. A null
// next only stops the old state, and an empty slot only starts the new one.
void CSLogonManager::Replace(Background& running, Background next) {
    if (running) NetworkConnector().ConnectorStateClose(*running);
    running = std::move(next);
    if (running) Add(running);
}

UIMagicalWindowTouchTrigger& CSLogonManager::TouchTrigger() const {
    return *Service<UIMagicalWindowTouchTrigger>();
}

}  // namespace zarn::net
