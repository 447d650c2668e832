#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn::server {
namespace {

TEST(TutorialAnswersTest, AChainBeginsOnceAndGoesOnTaskByTask) {
    const TestLog log;
    TestServer server;
    const auto player = server.Enter();
    const auto begin = [&](int chain) {
        const auto request = New<ActivateTutorialChainRequest>();
        request->ChainId = chain;
        request->Version = 2;
        return player->Ask(request)->Status;
    };
    const auto complete = [&](int chain) {
        const auto request = New<CompleteTutorialTaskRequest>();
        request->ChainId = chain;
        return player->Ask(request)->Status;
    };
    EXPECT_EQ(complete(7), +CompleteTutorialTaskAnswer::TUTORIAL_CHAIN_NOT_EXIST);
    EXPECT_EQ(begin(7), 0);
    EXPECT_EQ(begin(7), +ActivateTutorialChainAnswer::TUTORIAL_CHAIN_ALREADY_ACTIVATED);
    EXPECT_EQ(complete(7), 0);
    EXPECT_EQ(complete(7), 0);
    const auto& chains = server.Game.Accounts.Get(player->AccountId).AccountTutorial->Chains;
    ASSERT_EQ(chains.Count(), 1);
    EXPECT_EQ(chains[0]->Version, 2);
    EXPECT_EQ(chains[0]->CompletedTaskIndex, 1);
}

}  // namespace
}  // namespace zarn::server
