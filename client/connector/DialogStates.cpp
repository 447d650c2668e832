#include "client/connector/DialogStates.h"

#include "client/connector/Connector.h"

namespace zarn::net {

std::function<void()> CSAbstractDialog::CloseAndCall(Completed callback) {
    return WhileRunning([this, callback = std::move(callback)] {
        Close();
        if (callback) callback();
    });
}

void CSAbstractDialog::Update() {
    if (!Network().IsDisposed()) Network().ProcessingOneReceivedMessage();
}

void CSShowDialogWindow::OnStart() {
    NetworkConnector().DialogWindowUIService().ShowConfirmation(m_message, CloseAndCall(m_onClickOk),
                                                                CloseAndCall(m_onClickCancel), m_header);
}

void CSShowDialogWindow::OnEnd() { NetworkConnector().DialogWindowUIService().Close(); }

void CSShowInformationWindow::OnStart() {
    IDialogWindowUIService& dialogs = NetworkConnector().DialogWindowUIService();
    const auto& [header, message, errorId] = m_dialogWindowContent;
    if (errorId) {
        dialogs.ShowError(header, m_domain, *errorId, CloseAndCall(m_onWindowClose), message);
    } else {
        dialogs.ShowMessage(header, message, CloseAndCall(m_onWindowClose));
    }
}

}  // namespace zarn::net
