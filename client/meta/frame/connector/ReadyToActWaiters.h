// Ready, but the game does not use it yet.
#pragma once
#include "client/connector/MessageWaiter.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::frame {

/// Waits, within the usual limits of time, for the server's word that the player may act, or for its proposal
/// of a battle. Unlike CSMainReadyToAct it shows nothing, and leaves the answer to a proposal to its owner.
class CSMainAbstractReadyToActWaiter : public net::CSAbstractMessageWaiterEventer<ReadyToActAnswer> {
 public:
    using CSAbstractMessageWaiterEventer::CSAbstractMessageWaiterEventer;

    /// Null unless that has ended the wait.
    const Ref<GoToBattleProposal>& GoToBattleProposalMessage() const { return m_proposal; }

 private:
    void OnStart() override;
    void OnEnd() override;
    void OnApplicationEvent(net::ApplicationEvent appEvent) override;
    ConnectorStateErrors DoMessageReceived(ReadyToActAnswer&) override {
        return ConnectorStateErrors::Success;
    }
    void OnProposal(GoToBattleProposal& proposal);
    void SendRequest() override = 0;

    Ref<GoToBattleProposal> m_proposal;
    Subscription m_proposals;
};

class CSMainSendRequestAndWaitReadyToActAnswer final : public CSMainAbstractReadyToActWaiter {
 public:
    using CSMainAbstractReadyToActWaiter::CSMainAbstractReadyToActWaiter;

 private:
    void SendRequest() override { SendRequestMessageAsync(New<ReadyToActRequest>()); }
};

/// For a request that is on its way already.
class CSMainWaitReadyToActAnswer final : public CSMainAbstractReadyToActWaiter {
 public:
    using CSMainAbstractReadyToActWaiter::CSMainAbstractReadyToActWaiter;

 private:
    void SendRequest() override {}
};

}  // namespace zarn::frame
