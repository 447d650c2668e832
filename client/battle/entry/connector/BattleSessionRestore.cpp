#include "client/battle/entry/connector/BattleSessionRestore.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/battle/entry/connector/BattleDialogs.h"
#include "client/battle/entry/connector/BattleEnd.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "core/parameters/ParamNames.h"

namespace zarn::view {
namespace {

using namespace std::chrono_literals;
using enum ConnectorStateErrors;
using Answer = BattleSessionRestoreAnswer;
using ErrorIds = BattleLoadingErrorIds;
using Ids = LocalizationStringIds;

constexpr std::pair<int, ConnectorStateErrors> kRefusals[] = {
    {Answer::STATUS_CLIENT_SESSION_WAS_NOT_FOUND, DeniedBySessionWasNotFound},
    {Answer::STATUS_BATTLE_SESSION_WAS_NOT_FOUND, DeniedByBattleSessionWasNotFound},
    {Answer::STATUS_BATTLE_NOT_STARTED, DeniedByBattleNotStarted},
    {Answer::STATUS_BATTLE_IDLE, DeniedByBattleIdleTooLong},
    {Answer::STATUS_BATTLE_TOO_LONG, DeniedByBattleTooLong},
    {Answer::STATUS_BATTLE_EXCEPTION, DeniedByExceptionOnServer},
    {Answer::STATUS_CLIENT_RELOGINED, DeniedByClientRelogined},
    {Answer::STATUS_BATTLE_FINISHED, DeniedByBattleFinished},
    {Answer::STATUS_PROTOCOL_ERROR, DeniedByProtocolError},
    {Answer::STATUS_NETSESSION_TIMEOUT, DeniedByNetSessionTimeout}};

}  // namespace

class CSBattleSessionRestore::CSBattleSessionRestoreAnswerReceiver final
    : public CSAbstractSessionRestoreAnswerReceiver {
 public:
    TYPE_NAME("CSBattleSessionRestoreAnswerReceiver")
    using CSAbstractSessionRestoreAnswerReceiver::CSAbstractSessionRestoreAnswerReceiver;

 private:
    int GetResponseTimeout() const override {
        return ClientConfigurationStatic::BATTLE_SESSION_RESTORE_RESPONSE_TIMEOUT;
    }

    void SendRequest() override {
        const auto request = New<BattleSessionRestoreRequest>();
        request->Reason = Reason();
        request->SessionId = ClientBattleContext::Session.SessionId;
        request->GameSessionId = HVSystemInfo::Current().GameSessionId;
        SendRequestMessageAsync(request);
    }

    ConnectorStateErrors SessionRestoreAnswerDenied(Answer& answer) override {
        HVLogger::WarningFmt("The server has not confirmed battle session restore (status={})",
                             answer.StatusText());
        const auto refusal =
            std::ranges::find_if(kRefusals, [&](const auto& known) { return known.first == answer.Status; });
        return refusal == std::end(kRefusals) ? Denied : refusal->second;
    }
};

int CSBattleSessionRestore::GetSessionRestoreAttemptCount() const {
    return ClientConfigurationStatic::BATTLE_SESSION_RESTORE_ATTEMPT_COUNT;
}

bool CSBattleSessionRestore::CheckEmptySessionRestore() {
    if (!ClientBattleNetworkConnector::IsServerPveNormalExecuting())
        return CSAbstractSessionRestore::CheckEmptySessionRestore();
    CancelCheckingEmptySessionRestore();
    return true;
}

net::NetworkAddress CSBattleSessionRestore::ServerAddress() const {
    return ClientBattleContext::Session.ServerAddress.value();
}

bool CSBattleSessionRestore::ConnectorStateErrorIsWarning(ConnectorStateErrors error) const {
    constexpr std::array kWarnings{DeniedByClientRelogined, DeniedByBattleIdleTooLong, DeniedByBattleTooLong,
                                   DeniedByBattleFinished, DeniedByNetSessionTimeout};
    return std::ranges::count(kWarnings, error) > 0 ||
           CSAbstractSessionRestore::ConnectorStateErrorIsWarning(error);
}

std::shared_ptr<net::AbstractConnectorState> CSBattleSessionRestore::CreateSessionRestoreAnswerReceiver(
    net::Completed onRequestCompleted, net::RequestFailedDelegate onRequestFailed) {
    return std::make_shared<CSBattleSessionRestoreAnswerReceiver>(Reason(), std::move(onRequestCompleted),
                                                                  std::move(onRequestFailed));
}

WindowHandlePtr CSBattleSessionRestore::WaitingWindowShowImpl() {
    return NetworkConnector().WaitingWindow()->Show(
        UIWaitingWindowSetting{.Text = Ids::UNSTABLE_INTERNET_CONNECTION,
                               .Text2 = Ids::PLEASE_WAIT_RESTORING_CONNECTION,
                               .Options = GUIWaitingWindowOptions::DeferredWaiting,
                               .WaitDuration = 3s});
}

void CSBattleSessionRestore::ReloginWindowShowImpl(ConnectorStateErrors error,
                                                   const std::string& specifyingError) {
    const auto log = [&](const std::string& text) {
        HVLogger::Error(specifyingError.empty() ? text : text + ". Specifying error: " + specifyingError,
                        {{CEParamNameS::Error, error}});
    };
    switch (error) {
        case SerializationError:
        case DeniedByBattleNotStarted:
            log("Battle has not started");
            return ShowAndLeave(
                BattleDialogs::Error(Ids::BATTLE_CANCELED, ErrorIds::SESSION_RESTORE_BATTLE_HAS_NOT_STARTED),
                StoredBattle::Keep);
        case ConnectionBroken:
        case ConnectionNotEstablished:
        case RequestHasNotBeenSent:
        case ExpectedServerMessageWasNotReceived:
            log("Client-server connection is unstable");
            return OfferRetry(error == ConnectionNotEstablished ? StoredBattle::Delete : StoredBattle::Keep);
        case DeniedByClientRelogined:
            log("Client has opened multiply sessions");
            return ShowAndLeave(
                BattleDialogs::CannotConnect(ErrorIds::SESSION_RESTORE_ANOTHER_CLIENT_SESSION,
                                             Ids::YOUR_GAME_ACCOUNT_IS_LAUNCHED_ON_ANOTHER_DEVICE),
                StoredBattle::Delete);
        case DeniedByBattleIdleTooLong:
            return ShowAndLeave(BattleDialogs::Cancelled(), StoredBattle::Delete);
        case DeniedByBattleTooLong:
            return ShowAndLeave(
                {Ids::SORRY_THE_BATTLE_CANNOT_BE_CONTINUED, Ids::MAXIMUM_BATTLE_DURATION_EXCEEDED, {}},
                StoredBattle::Delete);
        // After a restart the servers know nothing of the battles from before.
        case DeniedBySessionWasNotFound:
        case DeniedByBattleSessionWasNotFound:
            return ShowAndLeave({Ids::BATTLE_CANCELED, {}, {}}, StoredBattle::Delete);
        case DeniedByBattleFinished:
            return ToRelogin(StoredBattle::Delete);
        case DeniedByNetSessionTimeout:
            return NetworkConnector().ToReloading(LogoutReason::BattleLogicDesync);
        default:
            log("Illegal error");
            return ShowAndLeave(BattleDialogs::CannotConnect(ErrorIds::SESSION_RESTORE_OTHER_ERRORS),
                                StoredBattle::Delete);
    }
}

void CSBattleSessionRestore::ShowAndLeave(const DialogWindowContent& content, StoredBattle storedBattle) {
    Explain(content, DomainEnum::BATTLE_JOIN, WhileRunning([=, this] { ToRelogin(storedBattle); }));
}

void CSBattleSessionRestore::OfferRetry(StoredBattle storedBattle) {
    const DialogWindowContent content = BattleDialogs::CannotConnect(
        ErrorIds::SESSION_RESTORE_CONNECTION_ERROR, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
    Ask([=, this](IDialogWindowUIService& dialogs) {
        dialogs.Show({CancelDialogButton(WhileRunning([=, this] { ToRelogin(storedBattle); })),
                      ActionDialogButton(WhileRunning([this] { ToRetry(); }))},
                     GUIManagedWindowDepth::GoToRelogin, content.Header,
                     DialogWindowErrorCode{DomainEnum::BATTLE_JOIN, *content.ErrorId}, content.Message);
    });
}

void CSBattleSessionRestore::ToRelogin(StoredBattle storedBattle) {
    Replace<CSBattleFinish>(*this, MainStartMode::FromFailedBattle, LogoutReason::None, storedBattle);
}

}  // namespace zarn::view
