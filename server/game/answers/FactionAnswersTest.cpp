#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/game/Rewards.h"
#include "server/game/account/Packs.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::server {
namespace {

TEST(FactionAnswersTest, WhoWinsTheSiegeIsOfferedTheDarkArmyOnce) {
    TestLog log;
    TestServer server;
    const std::shared_ptr<DirectPlayer> player = server.Enter();
    const auto hasDarkArmy = [&] {
        return PacksOf(server.Game, server.Game.Accounts.Get(player->AccountId))
            ->EnabledFeatures.Contains(FeaturePackEffectEnum::ChangeFaction);
    };
    const auto banners = [&] {
        const std::vector<PendingReward>& rewards = server.Kept.Find<KeptRewards>(player->AccountId)->Items;
        return std::ranges::count(rewards, "dark army", &PendingReward::Reason);
    };
    server.Game.TakeOutcome(MakeOutcomeOfMission(*player, "siege", 0));
    EXPECT_EQ(banners(), 0);
    for (int i = 0; i < 2; ++i) server.Game.TakeOutcome(MakeOutcomeOfMission(*player, "siege", 2));
    EXPECT_EQ(banners(), 1);
    EXPECT_FALSE(hasDarkArmy());
    const auto mayFight = [&](int army) {
        const auto request = New<JoinToPvpRequest>();
        request->MissionType = MultiplayerMissionTypeEnum::PVP;
        request->FactionId = static_cast<FactionEnum>(army);
        player->Inbox.clear();
        return player->Ask(request)->Confirm();
    };
    EXPECT_TRUE(mayFight(1));
    for (const int army : {0, 2, 99}) EXPECT_FALSE(mayFight(army)) << army;

    for (const PendingReward& reward : std::vector(server.Kept.Find<KeptRewards>(player->AccountId)->Items))
        player->Ask(New<ReactiveRewardGiveRequest>(New<ReactiveRewardItem>(reward.Id, nullptr, DateTime())));
    EXPECT_TRUE(hasDarkArmy());
    EXPECT_TRUE(mayFight(2));
}

}  // namespace
}  // namespace zarn::server
