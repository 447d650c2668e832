#include "client/logon/steps/AfterLogin.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/logon/ParamNames.h"
#include "client/logon/steps/Refusals.h"
#include "client/phone/notifications/PushPermissions.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/NativeUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

constexpr Refusal kProfileRefusals[] = {
    {.Status = OnlineProfileAnswer::STATUS_ALREADY_ONLINE,
     .Error = DeniedByProfileAlreadyOnline,
     .IsOrdinary = true},
    {OnlineProfileAnswer::STATUS_INITIALIZE_ERROR, DeniedByProfileInitializationError}};
constexpr int kMostMegabytesOfWeakPhone = 699;

/// For a pause or the end of the application.
void LogOut(AbstractClientNetworkConnector& connector, ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Quit) return connector.SendMessageLogoutRequest(LogoutReason::Quit);
    connector.SendMessageLogoutRequest(LogoutReason::Pause);
    connector.NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
}

bool HasPreviousRunCrashed() {
    using Status = ApplicationLastStatusType;
    return !ClientMainContext::IsSceneAtLeastOnceLoaded &&
           ClientPrefs::Instance().GetKey(PrefKeysI::AppLastStatus, Status::None) == Status::Resumed &&
           AbstractClientNetworkConnector::ApplicationLastStatus() != Status::Resumed;
}

}  // namespace

CSOnlineProfile::CSOnlineProfile(
    std::shared_ptr<OnlineProfileDataSources> dataSources,
    std::shared_ptr<PersistentLocalizationRepository> persistentLocalizationRepository,
    std::shared_ptr<PersistentDeviceQualityRepository> deviceQuality,
    std::shared_ptr<IClientEventsService> clientEventsService, Completed onCompleted,
    RequestFailedDelegate onFailed)
    : CSAbstractMessageWaiterEventer(std::move(onCompleted), std::move(onFailed)),
      m_dataSources(std::move(dataSources)),
      m_persistentLocalizationRepository(std::move(persistentLocalizationRepository)),
      m_deviceQuality(std::move(deviceQuality)),
      m_clientEventsService(std::move(clientEventsService)) {}

ConnectorStateErrors CSOnlineProfile::DoMessageReceived(OnlineProfileAnswer& answer) {
    if (!answer.Confirm()) return ErrorOfRefusal(answer, "online profile", kProfileRefusals);
    const Ref<UserConfiguration>& configuration = answer.UserConfiguration;
    ClientContext::SetAccount(configuration->Account);
    m_dataSources->SetData(configuration);
    m_persistentLocalizationRepository->SetCurrentLocale(configuration->Locale);
    ProcessDeviceQualityConfiguration(*configuration->DeviceQualityConfiguration);
    return Success;
}

void CSOnlineProfile::ProcessDeviceQualityConfiguration(const DeviceQualityConfiguration& configuration) {
    PersistentDeviceQualityRepository& quality = *m_deviceQuality;
    quality.GraphicsFormat = static_cast<ClientDeviceGraphicsFormat>(configuration.GraphicsFormat);
    quality.GraphicsSize = configuration.GraphicsSize;
    quality.DeviceCpuLevel = static_cast<DeviceCpuLevel>(configuration.DeviceCpuLevel);
    quality.DeviceMemoryLevel = configuration.DeviceMemoryLevel;
    quality.PoolSize = configuration.PoolSize;
    if (configuration.ZoomMax > 0) quality.ZoomMax = configuration.ZoomMax;
    if (configuration.ZoomMin > 0) quality.ZoomMin = configuration.ZoomMin;

    ClientPrefs& prefs = ClientPrefs::Instance();
    const bool wasTooMuch = !CheckCorrectnessPreviousRun();
    if ((wasTooMuch || !prefs.HasKey(PrefKeysI::BattleGraphicsLevel)) &&
        !quality.IsBattleGraphicsLevelSetFromConfig) {
        quality.BattleGraphicsLevel = QualitySettingsHelper::CalculateGraphicsQualityLevel(
            static_cast<ClientGraphicsQualityLevel>(configuration.QualityLevel));
    }
    if (wasTooMuch) {
        quality.ResetToggles();
        prefs.DeleteKey(PrefKeysI::AppLastStatus);
        prefs.DeleteKey(PrefKeysS::AppLastScene);
    }
}

bool CSOnlineProfile::CheckCorrectnessPreviousRun() const {
    if (!HasPreviousRunCrashed()) return true;
    const int memory = Application::Current().Device.SystemMemorySize;
    const ParamsPairList parameters{
        {CEParamNameI::SystemMemorySize, memory},
        {CEParamNameS::Scene, ClientPrefs::Instance().GetKey(PrefKeysS::AppLastScene)},
        {CEParamNameS::GameSessionId, HVSystemInfo::Current().GameSessionId},
        {CEParamNameS::OSVersion, HVSystemInfo::Current().OSVersion}};
    m_clientEventsService->SendDisputableEvent(ClientEventName::Crash, parameters);
    const bool isWeakPhone = memory <= kMostMegabytesOfWeakPhone && ApplicationUtils::IsNativeAndroidOrIOS();
    HVLogger::Warning(
        isWeakPhone
            ? "Previous run of the game has been completed incorrectly. Quality settings will be reset!"
            : "Previous run of the game has been completed incorrectly",
        parameters);
    return !isWeakPhone;
}

void CSOnlineProfile::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume) return ToFailed(ApplicationEventResume);
    LogOut(NetworkConnector(), appEvent);
}

void CSPingBattleHosts::OnStart() {
    TaskUtils::HVForgetWithCancelling(StartPing(EndToken()), shared_from_this());
}

Task<> CSPingBattleHosts::StartPing(CancellationToken token) {
    bool hasAnswer = false;
    try {
        hasAnswer = co_await WithCancellation(m_pingHostsRepository->CheckPingsAsync(), token);
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
    }
    if (!hasAnswer)
        HVLogger::Error("CSPingBattleHosts::StartPing:: cant ping battle hosts", ParamsPairList(),
                        DebugOptions::IsExpected);
    Close();
    m_onCompleted();
}

void CSPingBattleHosts::OnNetworkEvent(NetworkEventType eventType) {
    ToFailed(eventType == NetworkEventType::SerializationError ? SerializationError : ConnectionBroken);
}

void CSPingBattleHosts::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume) return ToFailed(ApplicationEventResume);
    LogOut(NetworkConnector(), appEvent);
}

void CSPingBattleHosts::ToFailed(ConnectorStateErrors error) {
    LogFailure(error);
    Close();
    m_onFailed(error);
}

void CSRequestPostNotificationsPermissionWindow::OnStart() {
    HVLogger::Debug("CSRequestPostNotificationsPermissionWindow.OnStart::Start");
    if (std::exchange(IsPermissionAlreadyRequestedInThisSession, true)) return Complete();
    HVLogger::Debug("CSRequestPostNotificationsPermissionWindow.OnStart::Before request permission");
    if (HVSafeInvoke([this] { return TryAsk(); }, false)) return;
    HVLogger::Debug("CSRequestPostNotificationsPermissionWindow.OnStart::After request permission");
    Complete();
}

bool CSRequestPostNotificationsPermissionWindow::TryAsk() {
    using Self = CSRequestPostNotificationsPermissionWindow;
    if (!LocalNotificationsHelper::IsNeedRequestPostNotificationsPermission()) return false;
    LocalNotificationsHelper::SendPermissionRequestEvent(*m_clientEventsService,
                                                         LocalNotificationsHelper::kPostNotifications,
                                                         HVPermissionRequestType::Standard, m_source);
    const bool needsExplanation =
        HVNativeUtils::ShouldShowRequestPermissionRationale(LocalNotificationsHelper::kPostNotifications);
    HVLogger::InfoFmt("Need request POST_NOTIFICATIONS permission. IsNeedShowDescription: {}",
                      needsExplanation);
    if (needsExplanation) {
        Ask([this](IDialogWindowUIService& dialogs) {
            dialogs.ShowConfirmation(LocalizationStringIds::REQUEST_POST_NOTIFICATIONS_PERMISSION_DESCRIPTION,
                                     WhileRunning(&Self::RequestPermission), WhileRunning(&Self::Complete));
        });
    } else {
        RequestPermission();
    }
    return true;
}

void CSRequestPostNotificationsPermissionWindow::RequestPermission() {
    TaskUtils::HVForget(RequestPermissionAsync(EndToken()), shared_from_this());
}

Task<> CSRequestPostNotificationsPermissionWindow::RequestPermissionAsync(CancellationToken token) {
    try {
        co_await m_androidPermissionService->RequestPermission(LocalNotificationsHelper::kPostNotifications,
                                                               m_source, token);
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
    Complete();
}

void CSRequestPostNotificationsPermissionWindow::Complete() {
    if (!IsRunning()) return;
    Close();
    m_permissionSucceed();
    HVLogger::Debug("CSRequestPostNotificationsPermissionWindow.Complete::Complete");
}

}  // namespace zarn::net
