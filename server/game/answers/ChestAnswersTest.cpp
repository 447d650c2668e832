#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "server/game/Rewards.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::server {
namespace {

TEST(ChestAnswers, WhatIsToldOfAChestIsWhatComesOutOfIt) {
    TestServer server;
    const auto player = server.Enter();
    const auto& rules = server.Game.Rules;
    for (const Ref<League>& league : rules.All<League>()) {
        server.Game.Step([&] {
            player->Account().AccountLightFactionInfo->League = league;
            player->Account().AccountDarkFactionInfo->League = league;
        });
        for (const Ref<ChestType>& chest : rules.All<ChestType>()) {
            SCOPED_TRACE(fmt::format("chest {} in league {}", chest->Id, league->Id));
            const auto answer = player->Ask(New<ChestRewardInfoRequest>(chest->Id));
            ASSERT_TRUE(answer && answer->Confirm());
            std::map<int, int> chances;
            for (const Ref<ChestItem>& line : answer->ChestItems) {
                chances[line->Slot] += line->Prob;
                EXPECT_EQ(line->Type == ChestItemTypeEnum::CURRENCY, line->Slot == 0) << line->Id;
            }
            for (const auto& [slot, chance] : chances) EXPECT_EQ(chance, 1000) << "slot " << slot;
            EXPECT_THAT(std::ssize(chances),
                        testing::AllOf(testing::Ge(chest->PrizeMin), testing::Le(chest->PrizeMax)));

            for (int i = 0; i < 20; ++i) {
                server.Game.Step([&] {
                    const auto opened = OpenChest(server.Game, player->Account(), *chest);
                    EXPECT_EQ(opened->Products->ProductItems.Count(), std::ssize(chances));
                });
            }
        }
    }
    EXPECT_EQ(player->Ask(New<ChestRewardInfoRequest>(-1))->Status, ChestRewardInfoAnswer::STATUS_ERROR);
}

/// The client takes these endings for random cards.
TEST(ChestAnswers, OnlyRandomCardsHaveTheirEndings) {
    for (const Ref<CardType>& card : Content::Standard().All<CardType>()) {
        const bool isRandom = card->EntityId <= CardType::ENTITY_ID_RANDOM_ANY;
        EXPECT_EQ(card->Id % 100 > 90, isRandom) << card->Id;
    }
}

}  // namespace
}  // namespace zarn::server
