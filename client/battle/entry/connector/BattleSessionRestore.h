#pragma once
#include "client/connector/SessionRestore.h"
#include "shared/protocol/battle/BattleSessionMessages.h"

namespace zarn {
struct DialogWindowContent;
}

namespace zarn::view {

enum class StoredBattle;

/// Connects to the battle server again while the battle waits or goes on below it.
class CSBattleSessionRestore final
    : public net::CSAbstractSessionRestore<BattleSessionRestoreRequest, BattleSessionRestoreAnswer> {
 public:
    CSBattleSessionRestore(SessionRestoreReason reason, net::Completed onCompleted,
                           std::shared_ptr<IClientEventsService> clientEventsService)
        : CSAbstractSessionRestore(reason, std::move(onCompleted), std::move(clientEventsService),
                                   std::nullopt) {}

 private:
    class CSBattleSessionRestoreAnswerReceiver;

    bool CheckEmptySessionRestore() override;
    net::NetworkAddress ServerAddress() const override;
    int GetSessionRestoreAttemptCount() const override;
    std::string GetFailedErrorDescription() const override {
        return "Failed to restore a session on the battle server";
    }
    bool ConnectorStateErrorIsWarning(ConnectorStateErrors error) const override;
    std::shared_ptr<AbstractConnectorState> CreateSessionRestoreAnswerReceiver(
        net::Completed onRequestCompleted, net::RequestFailedDelegate onRequestFailed) override;
    std::shared_ptr<IGUIManagedWindowHandle> WaitingWindowShowImpl() override;
    void ReloginWindowShowImpl(ConnectorStateErrors error, const std::string& specifyingError) override;

    void ShowAndLeave(const DialogWindowContent& content, StoredBattle storedBattle);
    void OfferRetry(StoredBattle storedBattle);
    void ToRelogin(StoredBattle storedBattle);
};

}  // namespace zarn::view
