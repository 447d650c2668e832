// What the logon to a battle does when a step fails: it tries again, begins anew, or gives up.
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/battle/entry/connector/BattleDialogs.h"
#include "client/battle/entry/connector/BattleEnd.h"
#include "client/battle/entry/loading/BattleLoadingService.h"
#include "client/battle/entry/loading/BattleLogon.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/connector/CheckInternet.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"

namespace zarn::view {
namespace {

using enum ConnectorStateErrors;
using Context = ClientBattleContext;
using ErrorIds = BattleLoadingErrorIds;
using Ids = LocalizationStringIds;

bool IsAmong(ConnectorStateErrors error, std::initializer_list<ConnectorStateErrors> errors) {
    return std::ranges::count(errors, error) > 0;
}

DialogWindowContent DialogOf(ConnectorStateErrors error, bool isPveMission) {
    switch (error) {
        case ExpectedServerMessageWasNotReceived:
            return BattleDialogs::CannotConnect(ErrorIds::LOGON_EXPECTED_SERVER_NOTIFICATION_NOT_RECEIVED,
                                                Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
        case DeniedByBattleIdleTooLong:
            return {Ids::SORRY_THE_BATTLE_CANNOT_BE_CONTINUED,
                    Ids::BATTLE_PARTICIPANTS_WERE_INACTIVE_TOO_LONG,
                    {}};
        case DeniedByBattleFinished:
            return {Ids::FAILED_TO_RECONNECT_TO_THE_BATTLE_SERVER, Ids::BATTLE_IS_ALREADY_OVER, {}};
        case DeniedByExceptionOnServer:
            return BattleDialogs::Error(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                        ErrorIds::SERVER_EXCEPTION,
                                        Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
        default:
            return BattleDialogs::CannotConnect(isPveMission ? ErrorIds::LOGON_PVE_OTHER_ERRORS
                                                             : ErrorIds::LOGON_PVP_OTHER_ERRORS);
    }
}

void LogFailedLogin(ConnectorStateErrors error, const std::string& missingMessage) {
    const std::string text =
        fmt::format("Failed login to the battle (codeError={}{})", error,
                    error == ExpectedServerMessageWasNotReceived ? ", message=" + missingMessage : "");
    if (IsAmong(error, {SerializationError, ConnectionBroken, InternetRestored, ConnectionNotEstablished,
                        RequestHasNotBeenSent, ExpectedServerMessageWasNotReceived, LoadingResourceFailed,
                        Denied, DeniedByBattleIdleTooLong, DeniedByBattleFinished}))
        return HVLogger::Warning(text);
    ErrorTraits traits(EnumText(DomainEnum::BATTLE_JOIN));
    if (error == InternetTroubles) traits.Options = DebugOptions::DoNotStore;
    HVLogger::Error(text, {}, traits);
}

}  // namespace

void CSBattleLogon::OnConnectionFailed(ConnectorStateErrors error) {
    if (IsAmong(error, {Failed, SocketError, ConnectionBroken, EstablishConnectionTimeoutExpired,
                        ConnectionNotEstablished, RequestHasNotBeenSent, ExpectedServerMessageWasNotReceived,
                        BadServerAnswer, Denied}))
        return ToIterationFailed(ConnectionNotEstablished);
    IsAmong(error, {SerializationError, PlayerServiceShutdown}) ? ToFailed(error) : ToIllegalFailure(error);
}

void CSBattleLogon::OnLoginFailed(ConnectorStateErrors error) {
    if (error == ExpectedServerMessageWasNotReceived) m_specifyingError = "LoginToBattleAnswer";
    if (IsAmong(error, {InternetRestored, ApplicationEventResume})) return ToReconnection();
    if (IsAmong(error,
                {Failed, ConnectionBroken, RequestHasNotBeenSent, ExpectedServerMessageWasNotReceived}))
        return ToIterationFailed(error);
    const bool isKnown =
        IsAmong(error, {SerializationError, BadServerAnswer, Denied, DeniedByExceptionOnServer,
                        DeniedByBattleIdleTooLong, DeniedByBattleFinished});
    isKnown ? ToFailed(error) : ToIllegalFailure(error);
}

void CSBattleLogon::OnSnapshotFailed(ConnectorStateErrors error) {
    if (IsAmong(error, {Failed, SerializationError, InternetTroubles, LoadingResourceTroubles,
                        LoadingResourceFailed, InternetProviderReplaceResource}))
        return ToFailed(error);
    HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}});
    ToFailed(Failed);
}

void CSBattleLogon::OnGatheringFailed(ConnectorStateErrors error) {
    if (error == ExpectedServerMessageWasNotReceived) m_specifyingError = "StartBattleNotification";
    if (IsAmong(error, {InternetRestored, ApplicationEventResume})) return ToReconnection();
    if (IsAmong(error, {Failed, ConnectionBroken, ExpectedServerMessageWasNotReceived}))
        return ToIterationFailed(error);
    IsAmong(error, {SerializationError, BadServerAnswer}) ? ToFailed(error) : ToIllegalFailure(error);
}

void CSBattleLogon::OnSynchronizationFailed(ConnectorStateErrors error) {
    if (IsAmong(error, {InternetRestored, ExpectedServerMessageWasNotReceived, ApplicationEventResume}))
        return ToReconnection();
    if (IsAmong(error, {Failed, ConnectionBroken})) return ToIterationFailed(error);
    error == SerializationError ? ToFailed(error) : ToIllegalFailure(error);
}

void CSBattleLogon::OnNetworkEvent(net::NetworkEventType eventType) {
    if (eventType == net::NetworkEventType::SerializationError) return ToFailed(SerializationError);
    if (eventType != net::NetworkEventType::ConnectionError) return ToIterationFailed(Failed);
    if (m_state <= States::ConnectionSend) return;
    Add<net::CSCheckInternetAvailable>(WhileRunning([this](net::CheckInternetAvailableResult result) {
        net::WasAway(result) ? ToReconnection() : ToIterationFailed(ConnectionBroken);
    }));
}

void CSBattleLogon::OnApplicationEvent(net::ApplicationEvent appEvent) {
    if (!BattleStartModeHelper::IsWithServer()) return;
    const bool isLoggedIn = m_state > States::LoginToBattleSend;
    switch (appEvent) {
        case net::ApplicationEvent::Pause:
            if (isLoggedIn) NetworkConnector().SendMessageLogoutRequest(LogoutReason::Pause);
            return NetworkConnector().NetworkDisconnect(net::NetworkDisconnectMode::WithExpectation);
        case net::ApplicationEvent::Resume:
            return Network().Dispatcher().TooLongSessionInactivity() ? ToFailed(TimeoutExpired)
                                                                     : ToReconnection();
        case net::ApplicationEvent::Quit:
            if (isLoggedIn) NetworkConnector().SendMessageLogoutRequest(LogoutReason::Quit);
            break;
    }
}

void CSBattleLogon::ToIterationFailed(ConnectorStateErrors error) {
    m_disconnectedTime = TimeUtils::GetMilliTicks();
    CloseCancellationWaiter();
    NetworkConnector().NetworkDisconnect(net::NetworkDisconnectMode::Immediately);
    if (m_numberConnectionAttempts >= ClientConfigurationStatic::BATTLE_LOGON_ATTEMPT_COUNT)
        return ToFailed(error);
    m_state = States::ReconnectionWait;
}

void CSBattleLogon::ToReconnection() {
    NetworkConnector().NetworkDisconnect(net::NetworkDisconnectMode::WithExpectation);
    m_specifyingError.clear();
    m_numberConnectionAttempts = 0;
    m_state = States::ConnectionSend;
}

void CSBattleLogon::ToIllegalFailure(ConnectorStateErrors error) {
    HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}, {CEParamNameS::State, m_state}});
    ToFailed(error);
}

void CSBattleLogon::ToFailed(ConnectorStateErrors error) {
    const bool hasNoSession = m_state < States::LoadBattleSnapshot ||
                              IsAmong(error, {ConnectionBroken, InternetRestored, DeniedByExceptionOnServer,
                                              DeniedByBattleIdleTooLong, DeniedByBattleFinished});
    LogFailedLogin(error, m_specifyingError);
    // They would hide the dialog.
    Get<IBattleLoadingService>()->DiscardSlideShow();
    // Who comes back too late learns in the main scene how it has ended.
    if (error == DeniedByBattleFinished && Context::Session.IsLogoutToLogonScene)
        return Replace<CSBattleFinish>(*this, MainStartMode::FromFailedBattle, LogoutReason::None);
    Replace<CSBattleStartingFailed>(*this, DialogOf(error, IsPveMission()),
                                    hasNoSession ? LogoutReason::None : LogoutReason::AuthFailed);
}

}  // namespace zarn::view
