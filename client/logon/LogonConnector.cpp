#include "client/logon/LogonConnector.h"

#include "client/logon/LogonManager.h"

namespace zarn::net {

void ClientLogonNetworkConnector::Construct(std::shared_ptr<CSLogonManager> logon,
                                            std::shared_ptr<net::Network> network,
                                            std::shared_ptr<IUIWindowManager> windowManager,
                                            std::shared_ptr<UIWaitingWindow> waitingWindow,
                                            std::shared_ptr<IDialogWindowUIService> dialogWindowUIService) {
    m_logon = std::move(logon);
    m_network = std::move(network);
    m_windowManager = std::move(windowManager);
    m_waitingWindow = std::move(waitingWindow);
    m_dialogWindowUIService = std::move(dialogWindowUIService);
}

void ClientLogonNetworkConnector::OnFirstFrame() {
    AbstractClientMenuNetworkConnector::OnFirstFrame();
    ConnectorStateAdd(m_logon);
}

void ClientLogonNetworkConnector::ToSessionRestore(SessionRestoreReason reason, Completed) {
    HVLogger::ErrorFmt("{}::Session restore is not supported (reason={})", ShortTypeName(), reason);
}

}  // namespace zarn::net
