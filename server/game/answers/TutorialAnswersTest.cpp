#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/session/DebugMessages.h"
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

TEST(TutorialAnswersTest, ATesterIsAtOnceAtTheEndOfAChainThatHasBegun) {
    const TestLog log;
    TestServer server;
    server.Game.HasTesters = true;
    const auto player = server.Enter();
    const auto send = [&](const char* command) {
        const auto request = New<UniversalDebugRequest>();
        request->Command = command;
        return player->Ask(request)->Status;
    };
    constexpr auto kBegin = R"({"command": "activateChain", "chainId": 7, "version": 2})";
    constexpr auto kEnd = R"({"command": "modifyChain", "chainId": 7, "version": 2, "taskIndex": 4})";
    EXPECT_GT(send(kEnd), 0);
    EXPECT_EQ(send(kBegin), 0);
    EXPECT_GT(send(kBegin), 0);
    EXPECT_EQ(send(kEnd), 0);
    const auto& chains = server.Game.Accounts.Get(player->AccountId).AccountTutorial->Chains;
    ASSERT_EQ(chains.Count(), 1);
    EXPECT_EQ(chains[0]->CompletedTaskIndex, 4);
}

}  // namespace
}  // namespace zarn::server
