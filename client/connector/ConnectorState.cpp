/*
 * Gives connector states their common behaviour: reaching their connector, ending themselves, and
 * keeping one dialog in step with whether they are on top. Ask stores how to show a dialog and
 * KeepAsking shows it while the state is active; HideQuestion takes it off the screen but keeps an
 * unanswered question for later. The calls that reach the connector need a state that has been
 * added to it.
 */
#include "client/connector/ConnectorState.h"

#include "client/connector/Connector.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {

AbstractClientNetworkConnector& AbstractConnectorState::NetworkConnector() const {
    HVAsserter::AssertIsNotNull(m_networkConnector, "The state belongs to no connector");
    return *m_networkConnector;
}

Network& AbstractConnectorState::Network() const { return NetworkConnector().Network(); }

bool AbstractConnectorState::IsActive() const {
    // IsRunning comes first because m_networkConnector is null until a connector has taken the
    // state.
    return IsRunning() && m_networkConnector->ActiveConnectorState().get() == this;
}

std::string AbstractConnectorState::ToString() const {
    return fmt::format("{}{}.{}", IsBackground() ? "Bckgr " : "", ShortTypeName(), StateToString());
}

void AbstractConnectorState::Add(std::shared_ptr<AbstractConnectorState> state) {
    NetworkConnector().ConnectorStateAdd(std::move(state));
}

void AbstractConnectorState::Close() {
    // Closing a state that has not been added or has already ended does nothing, so Close may be
    // called twice.
    if (IsRunning()) m_networkConnector->ConnectorStateClose(*this);
}

CancellationToken AbstractConnectorState::EndToken() {
    if (!m_end) m_end = std::make_unique<CancellationTokenSource>();
    // Outside its running time a state hands out a cancelled token. The source is kept, so asking
    // before the state is added would cancel its later tokens too.
    if (!IsRunning()) m_end->Cancel();
    return m_end->Token();
}

void AbstractConnectorState::Ask(std::function<void(IDialogWindowUIService&)> show) {
    // The old dialog has to go first: KeepAsking does nothing while m_shownQuestion is still open.
    StopAsking();
    m_question = std::move(show);
    KeepAsking();
}

void AbstractConnectorState::Explain(DialogWindowContent content, DomainEnum domain, Completed onContinue) {
    // Captured by copy, since the function may run again when the dialog has to be shown anew.
    Ask([=](IDialogWindowUIService& dialogs) {
        const auto& [header, message, errorId] = content;
        if (errorId) return dialogs.ShowError(header, domain, *errorId, onContinue, message);
        dialogs.ShowMessage(header, message, onContinue);
    });
}

void AbstractConnectorState::StopAsking() {
    m_question = nullptr;
    HideQuestion();
}

void AbstractConnectorState::KeepAsking() {
    // An inactive state keeps its question, and a later call shows it.
    if (!m_question || !IsActive()) return;
    if (!m_shownQuestion || *m_shownQuestion == DialogFate::Closed) {
        IDialogWindowUIService& dialogs = NetworkConnector().DialogWindowUIService();
        const auto show = m_question;  // an answer at once may bring the next one
        show(dialogs);
        m_shownQuestion = dialogs.LastShown();
    } else if (*m_shownQuestion == DialogFate::Answered) {
        m_question = nullptr;
    }
}

void AbstractConnectorState::HideQuestion() {
    const ShownDialog shown = std::exchange(m_shownQuestion, nullptr);
    if (!shown) return;
    // An answered question must not come back, while one that was hidden or closed unanswered
    // stays in m_question.
    if (*shown == DialogFate::Answered) m_question = nullptr;
    // A dialog that is no longer open is left alone, as Close could then hit somebody else's.
    if (*shown == DialogFate::Open) NetworkConnector().DialogWindowUIService().Close();
}

void AbstractConnectorState::LogFailure(ConnectorStateErrors error) const {
    HVLogger::WarningFmt("{}.ToFailed::error={}", ShortTypeName(), error);
}

void AbstractConnectorState::LogIllegalError(ConnectorStateErrors error) const {
    HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}, {CEParamNameS::State, StateToString()}});
}

std::string AbstractConnectorState::WaitingSince(std::int64_t startTime) const {
    // Whole seconds, rounded down: 3400 ms give "Wait (3 sec)", and 999 ms give 0 and so a plain
    // "Wait".
    const std::int64_t seconds =
        (TimeUtils::GetMilliTicks() - startTime) / TimeUtils::MILLISECONDS_PER_SECOND;
    return IsActive() && seconds >= 1 ? fmt::format("Wait ({} sec)", seconds) : "Wait";
}

void CSAbstractBackground::Update() {
    LogUnsupported("Update");
    // Ending the state keeps the error from being logged again with every frame.
    Close();
}

void CSAbstractBackground::LogUnsupported(std::string_view method) const {
    HVLogger::ErrorFmt("Method {}.{} is not supported, because the state is a background", ShortTypeName(),
                       method);
}

}  // namespace zarn::net
