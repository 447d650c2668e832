/*
 * Puts a dialog up when the state starts and turns its buttons into callbacks that first end the
 * state.
 */
#include "client/connector/DialogStates.h"

#include "client/connector/Connector.h"

namespace zarn::net {

std::function<void()> CSAbstractDialog::CloseAndCall(Completed callback) {
    return WhileRunning([this, callback = std::move(callback)] {
        // Once closed, the state ignores a second click, and the callback finds it already ended.
        Close();
        if (callback) callback();
    });
}

void CSAbstractDialog::Update() {
    // One message per update, and none once the network is disposed.
    if (!Network().IsDisposed()) Network().ProcessingOneReceivedMessage();
}

void CSShowDialogWindow::OnStart() {
    Ask([this](IDialogWindowUIService& dialogs) {
        dialogs.ShowConfirmation(m_message, CloseAndCall(m_onClickOk), CloseAndCall(m_onClickCancel),
                                 m_header);
    });
}

void CSShowInformationWindow::OnStart() {
    Explain(m_dialogWindowContent, m_domain, CloseAndCall(m_onWindowClose));
}

}  // namespace zarn::net
