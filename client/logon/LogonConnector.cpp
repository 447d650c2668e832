/*
 * Adds the logon manager as a connector state after the base's first frame; a request to restore
 * the session is only logged.
 */
#include "client/logon/LogonConnector.h"

#include "client/logon/LogonManager.h"

namespace zarn::net {

void ClientLogonNetworkConnector::OnFirstFrame() {
    AbstractClientMenuNetworkConnector::OnFirstFrame();
    ConnectorStateAdd(m.Logon);
}

void ClientLogonNetworkConnector::ToSessionRestore(SessionRestoreReason reason, Completed) {
    HVLogger::ErrorFmt("{}::Session restore is not supported (reason={})", ShortTypeName(), reason);
}

}  // namespace zarn::net
