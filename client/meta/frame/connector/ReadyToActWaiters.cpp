#include "client/meta/frame/connector/ReadyToActWaiters.h"

#include "client/connector/SessionRestore.h"

namespace zarn::frame {

void CSMainAbstractReadyToActWaiter::OnStart() {
    m_proposals = Network().Dispatcher().Subscribe<GoToBattleProposal>(
        WhileRunning(&CSMainAbstractReadyToActWaiter::OnProposal));
    CSAbstractMessageWaiterEventer::OnStart();
}

void CSMainAbstractReadyToActWaiter::OnEnd() {
    m_proposals.Dispose();
    CSAbstractMessageWaiterEventer::OnEnd();
}

void CSMainAbstractReadyToActWaiter::OnProposal(GoToBattleProposal& proposal) {
    m_proposal = &proposal;
    ToCompleted();
}

void CSMainAbstractReadyToActWaiter::OnApplicationEvent(net::ApplicationEvent appEvent) {
    if (appEvent == net::ApplicationEvent::Resume) ToRestartWaiting();
    net::TellServerOfApplicationEvent(NetworkConnector(), appEvent);
}

}  // namespace zarn::frame
