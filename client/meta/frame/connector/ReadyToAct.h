#pragma once
#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/meta/frame/connector/MainConnector.h"

namespace zarn {
struct GoToBattleProposal;
}

namespace zarn::frame {

/// What is left to load after the logon. The numbers are percent of the whole way.
ENUM(ClientMainLoadingStatus, MainSceneAwake = 95, ReadyToAct = 96, Completed = 100)

inline const LoadingStateType& LoadingStateTypeOf(ClientMainLoadingStatus) {
    static const LoadingStateType type{"ClientMainLoadingStatus", 1};
    return type;
}

/// The first state after a logon. It tells the server that the player is there, which answers either that
/// they may act or that a battle of theirs is not over.
class CSMainReadyToAct final : public CSMainState {
 private:
    void OnStart() override;
    void OnEnd() override;
    void OnActivate() override { FollowAnswer(); }
    void Update() override { Network().ProcessingOneReceivedMessage(); }
    void OnNetworkEvent(net::NetworkEventType eventType) override;

    void SendLoadingEvent() const;
    void FollowAnswer();
    void ConsiderProposal();
    void AskWhetherToResume();
    void ExplainIncompatibleBattle();
    void Accept();
    void Refuse();
    void SendConfirmation(bool confirm) const;
    void CheckInternet();
    void ToCompleted();
    void ToFailed(ConnectorStateErrors error);

    CompositeDisposable m_listening;
    bool m_mayAct = false;
    Ref<GoToBattleProposal> m_proposal;  // until the player has answered it
    Live<UILoadingWindow> m_loadingWindow;
};

}  // namespace zarn::frame
