#pragma once
#include "client/connector/ConnectorState.h"
#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn::net {

/// Waits for the player. Messages of the server go on coming in meanwhile.
class CSAbstractDialog : public AbstractConnectorState {
 public:
    std::string StateToString() const override { return "Wait"; }

 protected:
    /// The handler of a button: it closes the state, and then calls back.
    std::function<void()> CloseAndCall(Completed callback);

 private:
    void Update() override;
    void OnNetworkEvent(NetworkEventType) override {}
    void OnApplicationEvent(ApplicationEvent) override {}
};

/// Asks a question.
class CSShowDialogWindow : public CSAbstractDialog {
 public:
    CSShowDialogWindow(TextOrId message, Completed onClickOk, Completed onClickCancel, TextOrId header = {})
        : m_message(std::move(message)),
          m_header(std::move(header)),
          m_onClickOk(std::move(onClickOk)),
          m_onClickCancel(std::move(onClickCancel)) {}

 private:
    void OnStart() override;

    TextOrId m_message, m_header;
    Completed m_onClickOk, m_onClickCancel;
};

/// Shows a message, or an error with its code.
class CSShowInformationWindow : public CSAbstractDialog {
 public:
    CSShowInformationWindow(DialogWindowContent dialogWindowContent, DomainEnum domain,
                            Completed onWindowClose = nullptr)
        : m_dialogWindowContent(std::move(dialogWindowContent)),
          m_domain(domain),
          m_onWindowClose(std::move(onWindowClose)) {}

 private:
    void OnStart() override;

    DialogWindowContent m_dialogWindowContent;
    DomainEnum m_domain;
    Completed m_onWindowClose;
};

}  // namespace zarn::net
