#pragma once
#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/queue/testing/TestRewardServer.h"
#include "platform/injection/Container.h"

namespace zarn::queue {

/// For tests of handlers: the queue, in a scene without a connection, and its server. What the server
/// announces comes up in the next frames.
struct TestQueue {
    struct BattleConnector : view::IGoToBattleConnector {
        void GoToBattle(view::GoToBattleInfo, view::InitializationBattleType, const List<Text>&) override {}
        void GoToReplayBattle(view::GoToReplayInfo) override {}
        bool IsGoingToBattle() const override { return IsGoing; }
        bool IsGoing = false;
    };

    /// The scene has its dialogs already.
    explicit TestQueue(Container& scene) {
        scene.Bind<net::IServerMessagesService>().FromInstance(Server);
        scene.Bind<view::IGoToBattleConnector>().FromInstance(Connector);
        scene.Bind<view::MatchingStateModel>().FromInstance(Matching);
        UseReactiveRewards(scene);
    }

    const std::shared_ptr<TestRewardServer> Server = std::make_shared<TestRewardServer>();
    const std::shared_ptr<BattleConnector> Connector = std::make_shared<BattleConnector>();
    const std::shared_ptr<view::MatchingStateModel> Matching = std::make_shared<view::MatchingStateModel>();
};

}  // namespace zarn::queue
