#pragma once
#include "client/connector/SessionRestore.h"
#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn::frame {

DialogWindowContent NoConnectionContent();

/// Connects to the main server again while the state below it waits. A failure ends in a new logon.
class CSMainSessionRestore final
    : public net::CSAbstractSessionRestore<SessionRestoreRequest, SessionRestoreAnswer> {
 public:
    using CSAbstractSessionRestore::CSAbstractSessionRestore;

 private:
    class CSMainSessionRestoreAnswerReceiver;

    net::NetworkAddress ServerAddress() const override;
    int GetSessionRestoreAttemptCount() const override;
    std::string GetFailedErrorDescription() const override {
        return "Failed to restore a session on the main server";
    }
    bool ConnectorStateErrorIsWarning(ConnectorStateErrors error) const override;
    std::shared_ptr<AbstractConnectorState> CreateSessionRestoreAnswerReceiver(
        net::Completed onRequestCompleted, net::RequestFailedDelegate onRequestFailed) override;
    std::shared_ptr<IGUIManagedWindowHandle> WaitingWindowShowImpl() override;
    void ReloginWindowShowImpl(ConnectorStateErrors error, const std::string& specifyingError) override;
    void ToRelogin();
};

}  // namespace zarn::frame
