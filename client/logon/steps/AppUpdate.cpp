#include "client/logon/steps/AppUpdate.h"

#include "client/app/shell/BuildUtils.h"
#include "client/net/transport/Network.h"
#include "core/app/ApplicationUtils.h"
#include "core/app/InstallerNameConverter.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Application.h"
#include "platform/device/Phone.h"

namespace zarn::net {
namespace {

constexpr int kUpdateAvailable = 2;
constexpr int kGoToUpdateClientType = 999994;

/// Empty for what is no fault: the player may decline.
std::string_view CriticalMessageOf(AppUpdateErrorCode code) {
    using enum AppUpdateErrorCode;
    switch (code) {
        case ErrorUnknown:
            return "An unknown error has occurred.";
        case ErrorApiNotAvailable:
            return "The API isn't available on this device.";
        case ErrorInvalidRequest:
            return "The request that was sent by the app is malformed.";
        case ErrorUpdateUnavailable:
            return "The update is unavailable to this user or device.";
        case ErrorDownloadNotPresent:
            return "The update hasn't been fully downloaded yet.";
        case ErrorUpdateInProgress:
            return "The update is already in progress and there is no UI flow to resume.";
        case ErrorInternalError:
            return "An internal error happened in the Play Store.";
        case ErrorUpdateFailed:
            return "The in-app update failed, for example due to an interrupted network connection.";
        case ErrorPlayStoreNotFound:
            return "The Play Store app is either not installed or not the official version.";
        case ErrorAppNotOwned:
            return "The app isn't owned by any user on this device. An app is owned if it has been acquired "
                   "from the Play Store.";
        default:
            return "";
    }
}

void HandeUpdateRequestResult(AppUpdateErrorCode code) {
    const std::string_view message = CriticalMessageOf(code);
    if (message.empty()) {
        HVLogger::Info("AppUpdateService::HandeUpdateRequestResult Application update suspended",
                       {{CEParamNameS::Error, code}});
    } else {
        HVLogger::Error("AppUpdateService::HandeUpdateRequestResult Error while update application",
                        {{CEParamNameS::Error, code}, {CEParamNameS::ErrorMessage, message}});
    }
}

Task<> UpdateFromStore(CancellationToken token) {
    try {
        IUpdateService& store = Phone::Current().Updates();
        const AppUpdateInfo info = co_await WithCancellation(store.RequestInfo(), token);
        if (info.ErrorCode != 0) {
            HVLogger::WarningFmt("Error request AppUpdateInfo, code={}",
                                 static_cast<AppUpdateErrorCode>(info.ErrorCode));
        } else if (info.Availability == kUpdateAvailable) {
            HandeUpdateRequestResult(static_cast<AppUpdateErrorCode>(
                co_await WithCancellation(store.StartImmediateUpdate(), token)));
        }
    } catch (const std::exception&) {
        HVLogger::Exception("AppUpdateService::CheckForUpdate", std::current_exception());
    }
}

}  // namespace

void AppUpdateLinksRepository::SetLinks(std::optional<UpdateLinks> clientUpdateLinks) {
    if (!clientUpdateLinks) return Reset();
    m_clientUpdateLinks = std::move(*clientUpdateLinks);
    SetDataReady();
}

Text AppUpdateLinksRepository::GetAppUpdateLink(std::string_view appType) const {
    const auto link = m_clientUpdateLinks.find(appType);
    return IsReady() && link != m_clientUpdateLinks.end() ? link->second : DEFAULT_URL;
}

std::string_view AppUpdateLinksRepository::GetAppTypeString() {
    if (ApplicationUtils::IsNativeIOS()) return "apple";
    if (!ApplicationUtils::IsNativeAndroid()) return "default";
    if (BuildUtils::IsSharedBuild) return "google";
    return InstallerNameConverter::ConvertToInstallSource(ApplicationUtils::InstallerName) ==
                   InstallSource::RuStore
               ? "rustore"
               : "apk";
}

void AppUpdateService::CheckForUpdate() { Forget(UpdateFromStore(Cts.Token())); }

bool AppUpdateService::TryOpenStoreAppUrl() const {
    HVLogger::Info("AppUpdateServiceTryOpenStoreAppUrl Try open store with app url");
    const Text link = m_linksRepository->GetAppUpdateLink();
    if (!link) {
        HVLogger::Error("AppUpdateServiceTryOpenStoreAppUrl failed get store app url");
        return false;
    }
    Application::Current().OpenUrl(link.Str());
    HVLogger::Info("AppUpdateServiceTryOpenStoreAppUrl url opened", {{CEParamNameS::Url, link}});
    return true;
}

void CSGoToUpdateClient::OnStart() {
    m_listening = Network().Dispatcher().Subscribe({kGoToUpdateClientType}, [](Message&) {});
}

}  // namespace zarn::net
