// What the logon does when a step fails.
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientContext.h"
#include "client/connector/CheckInternet.h"
#include "client/connector/DialogStates.h"
#include "client/connector/MenuConnector.h"
#include "client/connector/TimedStates.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/logon/LogonDialogs.h"
#include "client/logon/LogonManager.h"
#include "client/logon/servers/LoadServersConfig.h"
#include "client/logon/signin/SocialSignInService.h"
#include "client/logon/steps/AppUpdate.h"
#include "client/logon/steps/LogonEvents.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {

using enum ConnectorStateErrors;
namespace dialogs = LogonManagerDialogWindowContents;

void CSLogonManager::HandleChooseRegionFail(Error error) {
    // Its servers may be gone, or those of the built-in list, which stood in: the next try looks for it
    // again.
    ClientConfiguration::Instance().ServerConfig = nullptr;
    switch (error) {
        case InternetTroubles:
        case LoadingResourceTroubles:
        case InternetProviderReplaceResource:
            return ShowDialogWindowAndLogError(dialogs::RegionError, error);
        // Coming back from a pause says nothing about the servers, so the logon begins again
        // without a dialog.
        case ApplicationEventResume:
            return ToReconnection();
        case DeniedByClientVersionTooOld:
        case DeniedByClientBuildBanned:
            return ShowDialogWindowAndLogError(dialogs::OldClientVersion, error,
                                               &CSLogonManager::ToUpdateVersion);
        default:
            return ShowDialogWindowByAnswerStatus(error);
    }
}

// Does not go through TryCommonRecovery: even Failed and ConnectionBroken, which later steps first
// answer with a quiet new try, open a dialog here.
void CSLogonManager::HandleConnectionFail(Error error) {
    switch (error) {
        case PlayerServiceShutdown:
            // The first shutdown finds false, sets the flag and begins again. ToReconnection
            // leaves the flag set, so a second shutdown finds true and falls through to the
            // dialog, which keeps the logon from circling between servers that are going down.
            if (!std::exchange(m_alreadyHasPsShutdown, true))
                return ToReconnection();  // the login service knows another one
            [[fallthrough]];
        case Failed:
        case SocketError:
        case SerializationError:
        case ConnectionBroken:
        case EstablishConnectionTimeoutExpired:
        case ConnectionNotEstablished:
        case RequestHasNotBeenSent:
        case ExpectedServerMessageWasNotReceived:
        case BadServerAnswer:
        case Denied:
            return ShowDialogWindowAndLogError(dialogs::ServerUnavailable, error);
        default:
            return ShowDialogWindowAndLogError(dialogs::DefaultError, error);
    }
}

// True means that the error has been dealt with: a dialog is up or the state has been set back.
// The caller must then stop, or it would put a second answer on top of the first.
bool CSLogonManager::TryCommonRecovery(Error error) {
    switch (error) {
        case Failed:
            TryFastReconnection(dialogs::DefaultError, error);
            return true;
        case ConnectionBroken:
        case RequestHasNotBeenSent:
            TryFastReconnection(dialogs::MinorNetworkError, error);
            return true;
        case InternetRestored:
        case ApplicationEventResume:
            ToReconnection();
            return true;
        default:
            return false;
    }
}

// The common errors are taken out first, so Failed, ConnectionBroken and the others of
// TryCommonRecovery do not reach the switch, and a case for them there would have no effect.
void CSLogonManager::HandleRegistrationStateFail(Error error) {
    if (TryCommonRecovery(error)) return;
    switch (error) {
        case SerializationError:
            return ShowDialogWindowAndLogError(dialogs::SerializationErrorRegistration, error);
        case Denied:
            return ShowDialogWindowAndLogError(dialogs::RegistrationDenied, error);
        case DeniedByInappropriateSocialProfile:
            // The stored profile has to be forgotten before the logon goes back to the sign-in, or
            // the next round could offer the server the same unsuitable profile.
            StartRestoreSocialProfile();
            return ToReconnection();
        default:
            return ShowDialogWindowByAnswerStatus(error);
    }
}

void CSLogonManager::HandleLoginStateFail(Error error) {
    if (TryCommonRecovery(error)) return;
    switch (error) {
        case WaitingSynchronization:
            return WaitForSynchronization(error);
        case SerializationError:
        case Denied:
            return ShowDialogWindowAndLogError(dialogs::LoginError, error);
        case DeniedByClientVersionTooOld:
        case DeniedByClientBuildBanned:
            return ShowDialogWindowAndLogError(dialogs::OldClientVersion, error,
                                               &CSLogonManager::ToUpdateVersion);
        case DeniedByInappropriateSocialProfile:
            StartRestoreSocialProfile();
            return ToReconnection();
        case DeniedByInappropriateSocialAuthCode:
            StartRestoreSocialProfile();
            // Goes back to Start and not to the sign-in, and just once for this state: a second
            // refusal of the code ends in the dialog.
            return TryFastReconnection(dialogs::DefaultError, error);
        case DeniedByTokenIsInvalid:
            return ShowDialogWindowAndLogError(dialogs::InvalidToken, error,
                                               &CSLogonManager::ToResetTokenAndReconnection);
        case DeniedByAccountBanned:
            return ShowDialogWindowAndLogError(dialogs::AccountBanned, error,
                                               &CSLogonManager::ToResetTokenAndReconnection);
        default:
            return ShowDialogWindowByAnswerStatus(error);
    }
}

// Sorts errors by what a new try can mend. A lost connection begins again without a dialog, a bad
// cache entry gets one quiet try, and trouble with loading is blamed on the dictionary only after
// CheckInternet has found that the internet was there all along.
void CSLogonManager::HandleLoadDictionariesError(Error error) {
    switch (error) {
        case Failed:
            return TryFastReconnection(dialogs::DefaultError, error);
        case ConnectionBroken:
        case ApplicationEventResume:
            return ToReconnection();
        case LoadingResourceTroubles:
            return CheckInternet(
                [this, error] { ShowDialogWindowAndLogError(dialogs::DictionaryError, error); });
        case CacheResourceSerializationError:
        case CacheResourceBadContent:
            return TryFastReconnection(dialogs::DictionaryError, error);
        default:
            return ShowDialogWindowAndLogError(dialogs::DictionaryError, error);
    }
}

void CSLogonManager::HandleOnlineProfileFail(Error error) {
    if (!TryCommonRecovery(error)) ShowDialogWindowByAnswerStatus(error);
}

// Differs from the dictionaries in that more kinds of bad content are named: those that did not
// come from the cache go straight to the dialog, while those of the cache get a quiet try first.
void CSLogonManager::HandleLocalizationStateFail(Error error) {
    switch (error) {
        case Failed:
        case CacheResourceSerializationError:
        case CacheResourceBadContent:
            return TryFastReconnection(dialogs::DefaultError, error);
        case SerializationError:
        case LoadingResourceFailed:
        case BadResource:
        case InternetProviderReplaceResource:
            return ShowDialogWindowAndLogError(dialogs::LocalizationError, error);
        case ConnectionBroken:
        case ApplicationEventResume:
            return ToReconnection();
        case LoadingResourceTroubles:
            return CheckInternet(
                [this, error] { ShowDialogWindowAndLogError(dialogs::LocalizationError, error); });
        default:
            return ShowDialogWindowByAnswerStatus(error);
    }
}

// A missing answer to the time request begins the logon again without a dialog and without the
// limit that TryFastReconnection sets. The rest is answered as for the pings.
void CSLogonManager::HandleTimeSyncStateFail(Error error) {
    if (error == ExpectedServerMessageWasNotReceived) return ToReconnection();
    PingHostsStateFail(error);
}

void CSLogonManager::PingHostsStateFail(Error error) {
    // Must come before TryCommonRecovery, which does not know this error and would leave it to the
    // dialog without a quiet try.
    if (error == SerializationError) return TryFastReconnection(dialogs::DefaultError, error);
    if (!TryCommonRecovery(error)) ShowDialogWindowAndLogError(dialogs::DefaultError, error);
}

// Events of the connection itself, which may come during any step. Kinds other than the first two
// count as failures only from Completed on; before that they are left without an answer here.
void CSLogonManager::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::SerializationError) {
        ShowDialogWindowAndLogError(dialogs::DefaultError, SerializationError);
    } else if (eventType == NetworkEventType::ConnectionError) {
        CheckInternet([this] { TryFastReconnection(dialogs::MinorNetworkError, Failed); });
    } else if (m_state >= States::Completed) {
        ShowDialogWindowAndLogError(dialogs::DefaultError, Failed);
    }
}

void CSLogonManager::OnApplicationEvent(ApplicationEvent appEvent) {
    // The next scene is on its way, and the session is its own already.
    if (m_state == States::Closed && appEvent != ApplicationEvent::Quit) return;
    if (appEvent == ApplicationEvent::Resume) return ToReconnection();
    const bool isPause = appEvent == ApplicationEvent::Pause;
    // Compares by the numbers of States, not by the order of the steps. Localization,
    // TimeSynchronization, PingLoginHosts, Completed and Closed lie above OnlineProfile, so from
    // those states the server is told; in Login or OnlineProfile itself the connection ends
    // without a logout message.
    if (m_state > States::OnlineProfile && Network().IsConnected()) {
        NetworkConnector().SendMessageLogoutRequest(isPause ? LogoutReason::Pause : LogoutReason::Quit);
    }
    // Has to follow the logout message, which needs the open connection. The state is left as it
    // is, since the Resume that ends the pause goes to ToReconnection anyway.
    if (isPause) NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
}

void CSLogonManager::TryFastReconnection(const DialogWindowContent& content, Error error) {
    // The remembered state rises with each quiet restart, so these cannot go on for ever. After
    // ToReconnection it is SignInToSocialProfile: a failure at Login restarts quietly and stores
    // Login. If Registration or Login fails next, the dialog comes, but a failure at
    // OnlineProfile, which is higher, gets one more quiet restart.
    if (m_prevStateLogonAttempt >= m_state) return ShowDialogWindowAndLogError(content, error);
    ClearNetwork();
    // The exchange hands over the state that failed before Start takes its place; setting m_state
    // first would store Start and lift the limit.
    m_prevStateLogonAttempt = std::exchange(m_state, States::Start);
}

// Neither the connection nor m_state is touched here. Both stay as they were at the failure until
// the window's action runs, so the log entry names the state that failed. Contents without an
// ErrorId are shown but not logged.
void CSLogonManager::ShowDialogWindowAndLogError(const DialogWindowContent& content, Error error,
                                                 void (CSLogonManager::*onWindowClose)()) {
    if (content.ErrorId) {
        HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}, {CEParamNameS::State, m_state}},
                        error == TimeoutExpired ? DebugOptions::IsExpected : DebugOptions::None);
    }
    Add<CSShowInformationWindow>(
        content, DomainEnum::AUTHORIZATION,
        WhileRunning(onWindowClose ? onWindowClose : &CSLogonManager::ToReconnection));
}

void CSLogonManager::ShowDialogWindowByAnswerStatus(Error error) {
    ShowDialogWindowAndLogError(dialogs::GetErrorDialogContent(error), error);
}

void CSLogonManager::CheckInternet(net::Completed onAvailable) {
    // The clock is read when the step is made and not when the result comes, so the event carries
    // the duration of the whole check. It is sent only where the internet was not away.
    Add<CSCheckInternetAvailable>(WhileRunning(
        [this, onAvailable, start = TimeUtils::GetMilliTicks()](CheckInternetAvailableResult result) {
            if (!WasAway(result)) {
                Service<CheckInternetEventSender>()->SendCheckInternetEvent(
                    static_cast<int>(TimeUtils::GetMilliTicks() - start));
            } else if (m_state != States::SignInToSocialProfile) {
                return ToReconnection();
            }
            // At the beginning there is nothing to connect again. Behind a hotspot with its welcome each
            // check ends so, and only the next steps find out what is wrong.
            onAvailable();
        }));
}

void CSLogonManager::WaitForSynchronization(Error error) {
    // The server may put the logon off once: the first time the client waits 5000 ms and begins
    // again, the second time it shows the dialog. ToReconnection does not reset the flag,
    // otherwise this could repeat without end.
    if (m_wasWaitingSynchronization) return ShowDialogWindowAndLogError(dialogs::LoginError, error);
    Add<CSDelayer>(WAITING_SYNC_TIME_MS, WhileRunning([this](Error) {
                       m_wasWaitingSynchronization = true;
                       ToReconnection();
                   }));
}

// Goes further back than TryFastReconnection: the profile is dropped and the sign-in runs again.
// Lowering m_prevStateLogonAttempt as well gives later states their quiet restart back.
void CSLogonManager::ToReconnection() {
    ClearNetwork();
    m_socialProfile = nullptr;
    m_state = m_prevStateLogonAttempt = States::SignInToSocialProfile;
}

void CSLogonManager::ToResetTokenAndReconnection() {
    HVLogger::Warning("Reset token and trying to re-register...");
    // Token and faction are changed before the state is set back, so no step of the new round
    // starts with the old ones.
    ClientContext::SetLoginToken("");
    SelectFirstFaction();
    ToReconnection();
}

void CSLogonManager::ToUpdateVersion() {
    if (Service<AppUpdateService>()->TryOpenStoreAppUrl()) Add<CSMainQuit>(LogoutReason::None);
}

// Only forgets; the state does not change, so the caller has to follow it with a restart.
void CSLogonManager::StartRestoreSocialProfile() {
    ClientContext::SetLoginToken("");
    Service<SocialSignInService>()->ClearSocialProfile();
}

void CSLogonManager::SelectFirstFaction() {
    Service<PersistentSelectedFactionRepository>()->ForceSetFactionWithoutNotify(FactionEnum::LIGHT);
}

// Ends what belongs to the attempt that failed, so that no waiter or loading of the old round can
// act on the new one. Both ways of beginning again pass through here. It may be called with
// nothing running, as absent waiters and an absent loading step are allowed for.
void CSLogonManager::ClearNetwork() {
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::Immediately);
    Network().ResetNetwork();
    for (Background* const waiter : {&m_goToReloginWaiter, &m_pingWaiter, &m_goToUpdateClientWaiter})
        Replace(*waiter, nullptr);
    // The exchange empties the member first, while the pointer that it returns keeps the step
    // alive until the close is over.
    if (m_loadServersConfigState)
        NetworkConnector().ConnectorStateClose(*std::exchange(m_loadServersConfigState, nullptr));
    // An address left here would belong to a server that has just been given up.
    m_fromLogonToMainData->ServerAddress.reset();
}

}  // namespace zarn::net
