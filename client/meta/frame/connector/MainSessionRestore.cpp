#include "client/meta/frame/connector/MainSessionRestore.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/connector/MenuConnector.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"

namespace zarn::frame {
namespace {

using enum ConnectorStateErrors;
using Answer = SessionRestoreAnswer;
using Ids = LocalizationStringIds;

constexpr std::uint16_t kNoConnectionErrorId = 26, kEmptyRestoresErrorId = 27;

ConnectorStateErrors MeaningOfRefusal(int status) {
    switch (status) {
        case Answer::STATUS_SESSION_WAS_NOT_FOUND:
            return DeniedBySessionWasNotFound;
        case Answer::STATUS_EXCEPTION:
            return DeniedByExceptionOnServer;
        case Answer::STATUS_NETSESSION_TIMEOUT:
            return DeniedByMainNetSessionBrokenTooLong;
        case Answer::STATUS_SERVER_REBOOT:
            return DeniedByServerWasRebooted;
        case Answer::STATUS_PAUSE_TIMEOUT:
            return DeniedByMainPauseTooLong;
        case Answer::STATUS_GAMESESSION_TIMEOUT:
            return DeniedByMainGameSessionIdleTooLong;
        case Answer::STATUS_CLIENT_RELOGINED:
            return DeniedByClientRelogined;
        case Answer::STATUS_GOTO_BATTLE:
            return DeniedByClientMustBeInBattle;
        case Answer::STATUS_PROTOCOL_ERROR:
            return DeniedByProtocolError;
        case Answer::STATUS_FEATURE_UPDATED:
        case Answer::STATUS_CLIENT_BUILD_BANNED:
            return DeniedByFeatureUpdate;
        default:
            return Denied;
    }
}

/// None where the player need not be told.
std::optional<DialogWindowContent> ExplanationOf(ConnectorStateErrors error, SessionRestoreReason reason) {
    switch (error) {
        case DeniedByMainNetSessionBrokenTooLong:
        case DeniedByMainPauseTooLong:
        case DeniedByClientMustBeInBattle:
        case DeniedByFeatureUpdate:
        case PlayerServiceShutdown:
        // After a restart the server knows nothing of before.
        case CryptographyInitializationFailed:
        case DeniedBySessionWasNotFound:
            return std::nullopt;
        case DeniedByMainGameSessionIdleTooLong:
            if (reason == SessionRestoreReason::ApplicationEventResume) return std::nullopt;
            return DialogWindowContent{
                Ids::YOU_WERE_INACTIVE_TOO_LONG, Ids::PRESS_OK_TO_RETURN_INTO_THE_GAME, {}};
        case DeniedByClientRelogined:
            return DialogWindowContent{Ids::YOUR_GAME_ACCOUNT_IS_LAUNCHED_ON_ANOTHER_DEVICE, {}, {}};
        case DeniedByServerWasRebooted:
            return DialogWindowContent{Ids::NEW_UPDATE_HAS_RELEASED, Ids::YOU_NEED_TO_RESTART_THE_GAME, {}};
        default:
            DialogWindowContent content = NoConnectionContent();
            if (error == EmptySessionRestoreAttemptCountExceeded) content.ErrorId = kEmptyRestoresErrorId;
            return content;
    }
}

}  // namespace

DialogWindowContent NoConnectionContent() {
    return {Ids::INTERNET_CONNECTION_IS_NOT_AVAILABLE_PLEASE_CHECK_INTERNET_SETTINGS,
            Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN, kNoConnectionErrorId};
}

class CSMainSessionRestore::CSMainSessionRestoreAnswerReceiver final
    : public CSAbstractSessionRestoreAnswerReceiver {
 public:
    TYPE_NAME("CSMainSessionRestoreAnswerReceiver")
    using CSAbstractSessionRestoreAnswerReceiver::CSAbstractSessionRestoreAnswerReceiver;

 private:
    void SendRequest() override {
        const auto request = New<SessionRestoreRequest>();
        request->Reason = Reason();
        request->SessionId = ClientContext::SessionId();
        request->GameSessionId = HVSystemInfo::Current().GameSessionId;
        SendRequestMessageAsync(request);
    }

    ConnectorStateErrors SessionRestoreAnswerDenied(Answer& answer) override {
        HVLogger::WarningFmt("The server has not confirmed main session restore (status={})",
                             answer.StatusText());
        return MeaningOfRefusal(answer.Status);
    }
};

net::NetworkAddress CSMainSessionRestore::ServerAddress() const {
    return ClientMainContext::Session.ServerAddress.value();
}

int CSMainSessionRestore::GetSessionRestoreAttemptCount() const {
    return ClientConfigurationStatic::MAIN_SESSION_RESTORE_ATTEMPT_COUNT;
}

bool CSMainSessionRestore::ConnectorStateErrorIsWarning(ConnectorStateErrors error) const {
    constexpr std::array kWarnings{PlayerServiceShutdown,    DeniedByMainNetSessionBrokenTooLong,
                                   DeniedByMainPauseTooLong, DeniedByMainGameSessionIdleTooLong,
                                   DeniedByClientRelogined,  DeniedByServerWasRebooted,
                                   DeniedByFeatureUpdate};
    return std::ranges::count(kWarnings, error) > 0 ||
           CSAbstractSessionRestore::ConnectorStateErrorIsWarning(error);
}

std::shared_ptr<net::AbstractConnectorState> CSMainSessionRestore::CreateSessionRestoreAnswerReceiver(
    net::Completed onRequestCompleted, net::RequestFailedDelegate onRequestFailed) {
    return std::make_shared<CSMainSessionRestoreAnswerReceiver>(Reason(), std::move(onRequestCompleted),
                                                                std::move(onRequestFailed));
}

WindowHandlePtr CSMainSessionRestore::WaitingWindowShowImpl() {
    // After a replay nothing was lost: the player is only asked to wait.
    if (Reason() == SessionRestoreReason::ReturnFromBattleReplay)
        return NetworkConnector().WaitingWindow()->Show({});
    return NetworkConnector().WaitingWindow()->Show(
        UIWaitingWindowSetting{.Text = Ids::UNSTABLE_INTERNET_CONNECTION,
                               .Text2 = Ids::PLEASE_WAIT_RESTORING_CONNECTION,
                               .Options = GUIWaitingWindowOptions::None});
}

void CSMainSessionRestore::ReloginWindowShowImpl(ConnectorStateErrors error, const std::string&) {
    NetworkConnector().SendSessionEvent(net::SessionEventType::SessionRestorationFailed);
    const std::optional<DialogWindowContent> content = ExplanationOf(error, Reason());
    if (!content) return ToRelogin();
    if (content->ErrorId) HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}});
    Explain(*content, DomainEnum::AUTHORIZATION, WhileRunning(&CSMainSessionRestore::ToRelogin));
}

void CSMainSessionRestore::ToRelogin() {
    NetworkConnector().ConnectorStateNext(*this, std::make_shared<net::CSMainRelogin>(LogoutReason::None));
}

}  // namespace zarn::frame
