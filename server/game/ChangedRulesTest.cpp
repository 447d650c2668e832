// What players have had goes on, whatever has left the rules since.
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/testing/TestFolder.h"
#include "server/game/Ladder.h"
#include "server/game/PrizeScales.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

using enum QuestStateEnum;

constexpr int kGone = 987'654;  // the id of whatever has been in the game

class ChangedRules : public testing::Test {
 protected:
    ChangedRules() {
        Start();
        m_game->Step([this] { m_id = m_game->Accounts.Register().Id; });
        Enter();
    }
    void Start() {
        m_game.reset();
        m_kept.reset();
        m_kept.emplace(m_folder.Path / "servers.db");
        m_game.emplace(Content::Standard(), *m_kept, nullptr, nullptr);
    }
    void Enter() {
        m_player = std::make_shared<DirectPlayer>(*m_game, net::Bytes());
        m_player->AccountId = m_id;
        m_game->Enter(m_player);
        ASSERT_TRUE(m_player->Ask(New<OnlineProfileRequest>())->UserConfiguration);
        m_player->Inbox.clear();
        m_game->BeginMainScene(*m_player);
    }
    void ChangeAndRestart(const std::function<void(Account&)>& change) {
        m_game->Step([&] { change(m_player->Account()); });
        m_player.reset();
        Start();
        Enter();
    }

    const Account& Now() { return m_game->Accounts.Get(m_id); }
    /// The divisions whose windows wait for the player.
    std::vector<int> Celebrated() {
        std::vector<int> divisions;
        for (const PendingReward& reward : m_kept->Find<KeptRewards>(m_id)->Items) {
            if (const auto news = boost::dynamic_pointer_cast<LeagueRewardNotification>(reward.Content))
                divisions.push_back(news->League);
        }
        return divisions;
    }

    const TestLog m_log;
    const TestFolder m_folder;
    std::optional<Store> m_kept;
    std::optional<GameServer> m_game;
    int m_id = 0;
    std::shared_ptr<DirectPlayer> m_player;
};

TEST_F(ChangedRules, NothingThatHasGoneHoldsUpTheRewards) {
    const int before = m_player->Purse().Amount(Currency::ID_HARD), offers = Now().Sales->Dailies.Count();
    ChangeAndRestart([this](Account& account) {
        const auto item = [](ProductItemTypeEnum type, int id) { return New<ProductItem>(type, id, 5); };
        const auto gems = item(ProductItemTypeEnum::CURRENCY, Currency::ID_HARD);
        const auto card = item(ProductItemTypeEnum::CARD, kGone);
        for (const auto& goods : {List{card}, List{card, gems}})
            PromiseProducts(*m_game, m_id, Products(goods), ReactiveRewardTypes::PURCHASE,
                            fmt::format("test/{}", goods.Count()));
        account.Sales->Dailies[0]->Sale->Products = New<Products>(List{card});
        const auto chest = New<ChestRewardNotification>();
        chest->ChestType = New<ChestType>(kGone);
        Promise(*m_game, m_id,
                {.Type = ReactiveRewardTypes::CHEST,
                 .Content = chest,
                 .Brings = New<Products>(List{gems}),
                 .Reason = "chest"});
    });
    EXPECT_EQ(Now().Sales->Dailies.Count(), offers - 1) << "nobody pays for nothing";
    const auto announced = m_player->Heard<NewReactiveRewardItems>();
    ASSERT_TRUE(announced);
    EXPECT_EQ(announced->Items.Count(), 2) << "one had only what is gone";
    for (const Ref<ReactiveRewardItem>& reward : announced->Items) {
        m_player->Inbox.clear();
        m_player->Ask(New<ReactiveRewardInfoRequest>(reward));
        const auto shown = m_player->Next<CommonRewardNotification>();
        ASSERT_TRUE(shown);
        EXPECT_EQ(shown->Products->ProductItems.Count(), 1);
        EXPECT_TRUE(m_player->Ask(New<ReactiveRewardGiveRequest>(reward))->Confirm());
    }
    EXPECT_EQ(m_player->Purse().Amount(Currency::ID_HARD), before + 10);
}

TEST_F(ChangedRules, WhoHasDoneEnoughForALoweredGoalHasReachedIt) {
    m_game->TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false));
    m_game->Step([this] {
        m_player->Purse().Grant(Currency::ID_BATTLE_PASS_POINT, 150, "points of the pass");
        m_player->Purse().Grant(Currency::ID_ARENA_POINTS_LIGHT, 150, "points of the arena");
    });
    constexpr int kMoreThanEnough = 10'000;
    ChangeAndRestart([](Account& account) {
        const AccountQuests& quests = *account.Quests;
        for (const auto& [id, quest] : quests.AccountMainScreenQuestsById) quest->Amount = kMoreThanEnough;
        for (const auto& [id, quest] : quests.AccountUpgradeQuestsById) quest->Amount = kMoreThanEnough;
        for (const auto& [id, group] : quests.QuestGroupsById) {
            for (const Ref<AccountQuest>& quest : group->Quests) quest->Amount = kMoreThanEnough;
        }
        for (const auto& [id, scale] : quests.PrizeScaleById) {
            for (const Ref<AccountPrizeStep>& step : scale->Quests) step->State = STATE_IN_PROGRESS;
        }
    });
    const AccountQuests& quests = *Now().Quests;
    EXPECT_FALSE(quests.AccountMainScreenQuestsById.IsEmpty() || quests.AccountUpgradeQuestsById.IsEmpty());
    for (const auto& [id, quest] : quests.AccountMainScreenQuestsById)
        EXPECT_EQ(quest->State, STATE_COMPLETE) << id;
    for (const auto& [id, quest] : quests.AccountUpgradeQuestsById)
        EXPECT_EQ(quest->State, STATE_COMPLETE) << id;
    for (const auto& [id, group] : quests.QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests)
            EXPECT_EQ(quest->State, quest->Quest->Premium ? STATE_IN_PROGRESS : STATE_COMPLETE)
                << quest->Quest->Id;
    }
    for (const auto& [id, scale] : quests.PrizeScaleById) {
        const PrizeScaleType& rule = *scale->ScaleType;
        const int points = m_player->Purse().Amount(rule.Type == PrizeScaleTypeEnum::ARENA
                                                        ? ArenaPointsOf(rule.Faction)
                                                        : int{Currency::ID_BATTLE_PASS_POINT});
        for (const Ref<AccountPrizeStep>& step : scale->Quests)
            EXPECT_EQ(step->State == STATE_IN_PROGRESS, step->PrizeStep->ConditionAmount > points)
                << step->PrizeStep->Id;
    }
}

TEST_F(ChangedRules, WhatWasDoneReadsSoWhateverItsGoalIsNow) {
    m_game->TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false));
    ChangeAndRestart([](Account& account) {
        const auto end = [](auto& quest, int amount) {
            quest->State = STATE_COMPLETE;
            quest->Amount = amount;
        };
        for (const auto& [id, quest] : account.Quests->AccountMainScreenQuestsById) end(quest, 1000);
        for (const auto& [id, group] : account.Quests->QuestGroupsById) {
            for (const Ref<AccountQuest>& quest : group->Quests) end(quest, 0);
        }
    });
    for (const auto& [id, quest] : Now().Quests->AccountMainScreenQuestsById)
        EXPECT_EQ(quest->Amount, std::max(1, quest->QuestType->ConditionAmount)) << id;
    for (const auto& [id, group] : Now().Quests->QuestGroupsById) {
        for (const Ref<AccountQuest>& quest : group->Quests)
            EXPECT_EQ(quest->Amount, std::max(1, quest->Quest->ConditionAmount)) << quest->Quest->Id;
    }
}

TEST_F(ChangedRules, WhoseDivisionHasGoneStandsWhereHisRatingBelongs) {
    ChangeAndRestart([](Account& account) {
        account.AccountLightFactionInfo->Rating = 450;
        account.AccountLightFactionInfo->Division = New<Division>();
        account.AccountLightFactionInfo->Division->Id = kGone;
    });
    EXPECT_EQ(Now().AccountLightFactionInfo->Division->Rating, 400);
}

TEST_F(ChangedRules, ADivisionThatBeginsHigherNowIsNotCelebratedAgain) {
    m_game->Step([this] {
        m_player->Purse().Grant(Products(), "division/3");
        ChangeRating(*m_game, m_id, FactionEnum::LIGHT, 450);
    });
    EXPECT_EQ(Celebrated(), std::vector{2}) << "its window would show a reward that does not come";
}

TEST_F(ChangedRules, WhoStandsAboveALoweredDivisionHasReachedIt) {
    const auto silver = New<AccountMainScreenQuest>();
    silver->QuestType =
        m_game->Rules.Find<MainScreenQuestType>(m_game->Rules.IdOf<MainScreenQuestType>("LightSilver"));
    m_game->TakeOutcome(MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/false));
    ChangeAndRestart([&](Account& account) {
        account.Quests->AccountMainScreenQuestsById.Clear();
        account.Quests->AccountMainScreenQuestsById.Set(silver->QuestType->Id, silver);
        account.AccountLightFactionInfo->Rating = 450;
    });
    EXPECT_EQ(Celebrated(), (std::vector{2, 3}));
    EXPECT_EQ(Now().Quests->AccountMainScreenQuestsById[silver->QuestType->Id]->State, STATE_COMPLETE);
    ChangeAndRestart([](Account&) {});
    EXPECT_EQ(Celebrated(), (std::vector{2, 3})) << "once";
}

TEST_F(ChangedRules, ItemsOutliveTheirLevelAndWhoeverWearsThem) {
    const Content& rules = m_game->Rules;
    const auto item = [&](const char* name) {
        return rules.Find<EquipmentLevelType>(rules.IdOf<EquipmentLevelType>(name));
    };
    const auto amountOf = [&](const char* name) { return Now().Equipment->Equipments.GetOr(item(name), 0); };
    const int helmets = amountOf("IronHelm1");
    ChangeAndRestart([&](Account& account) {
        const auto better = New<EquipmentLevelType>();
        better->Id = item("IronHelm3")->Id + 1;
        account.Equipment->Equipments.Set(better, 2);
        account.Equipment->Equipments.Set(item("IronHelm3"), 1);
        auto& wearers = account.Equipment->EquipmentsOnByTypeAndEntityId;
        wearers.Set(CardTypeEnum::UNIT, {Present});
        wearers[CardTypeEnum::UNIT].Set(kGone, List{item("IronHelm1")});
        wearers[CardTypeEnum::UNIT].Set(rules.IdOf<UnitType>("Archer"), List{item("IronBlade1")});
    });
    EXPECT_EQ(amountOf("IronHelm3"), 3);
    EXPECT_EQ(amountOf("IronHelm1"), helmets + 1);
    EXPECT_EQ(Now().Equipment->EquipmentsOnByTypeAndEntityId[CardTypeEnum::UNIT].Count(), 1);
}

}  // namespace
}  // namespace zarn::server
