#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

constexpr int kRich = 1'000'000;

class UpgradeAnswersTest : public testing::Test {
 protected:
    template <class T>
    Ref<T> Rule(std::string_view name) {
        return m_server.Game.Rules.Find<T>(m_server.Game.Rules.IdOf<T>(name));
    }
    Ref<EquipmentLevelType> Item(std::string_view name) { return Rule<EquipmentLevelType>(name); }
    int Held(std::string_view item) { return Kept().Equipment->Equipments.GetOr(Item(item), 0); }
    int InLedger(std::string_view item) {
        return m_server.Kept.Balance(m_player->AccountId,
                                     fmt::format("EquipmentLevelType {}", Item(item)->Id));
    }
    const Account& Kept() { return m_server.Game.Accounts.Get(m_player->AccountId); }
    int Crowns() { return m_player->Purse().Amount(Currency::ID_SOFT); }

    int Upgrade(std::string_view level) {
        const auto request = New<UpgradeRequest>();
        request->Level = Rule<UpgradeLevel>(level);
        return Ask(request);
    }
    int PutOn(std::string_view item, const Ref<Entity>& wearer, int slot) {
        const auto request = New<EquipmentPutOnRequest>();
        request->Equipment = Item(item);
        request->Entity = wearer;
        request->SlotIndex = slot;
        return Ask(request);
    }
    template <class Request>
    int With(std::string_view item, const Ref<Entity>& wearer) {
        const auto request = New<Request>();
        request->Equipment = Item(item);
        request->Entity = wearer;
        return Ask(request);
    }
    /// The status; what the account becomes is kept.
    template <class Request>
    int Ask(const Ref<Request>& request) {
        m_player->Inbox.clear();
        return m_player->Ask(request)->Status;
    }
    void Step(const std::function<void(Account&)>& change) {
        m_server.Game.Step([&] { change(m_player->Account()); });
    }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(UpgradeAnswersTest, ALevelCostsWhatTheRulesSay) {
    const Ref<UpgradeLevel> next = Rule<UpgradeLevel>("Footman2");
    const int crowns = Crowns(), cards = m_player->Purse().Amount(ProductItemTypeEnum::CARD, next->Card->Id);
    EXPECT_EQ(Upgrade("Footman2"), 0);
    EXPECT_EQ(Crowns(), crowns - next->CostSoft);
    EXPECT_EQ(m_player->Purse().Amount(ProductItemTypeEnum::CARD, next->Card->Id), cards - next->CostCards);
    EXPECT_TRUE(Kept().Units->Units.Contains(next));
    EXPECT_EQ(Upgrade("Footman2"), UpgradeAnswer::STATUS_FAILURE) << "it is bought once";
}

TEST_F(UpgradeAnswersTest, WhatIsNotThePlayersTurnIsRefusedAndCostsNothing) {
    const int crowns = Crowns();
    EXPECT_EQ(Upgrade("Footman3"), UpgradeAnswer::STATUS_FAILURE) << "not the next one";
    EXPECT_EQ(Upgrade("Footman1"), UpgradeAnswer::STATUS_FAILURE) << "has it";
    EXPECT_EQ(Upgrade("Champion1"), UpgradeAnswer::STATUS_FAILURE) << "locked";
    EXPECT_EQ(Upgrade("Champion2"), UpgradeAnswer::STATUS_FAILURE) << "locked";
    EXPECT_EQ(Upgrade("Knight2"), UpgradeAnswer::STATUS_FAILURE) << "no cards";
    m_player->Inbox.clear();
    EXPECT_EQ(m_player->Ask(New<UpgradeRequest>())->Status, UpgradeAnswer::STATUS_FAILURE);
    Step([&](Account& account) {
        account.Units->Units.Add(Rule<UpgradeLevel>("Footman5"));
        m_player->Purse().Grant(Currency::ID_SOFT, kRich, "test");
    });
    EXPECT_EQ(Upgrade("Footman6"), UpgradeAnswer::UPGRADE_LOCKED_BY_LEAGUE);
    EXPECT_EQ(Crowns(), crowns + kRich);
}

TEST_F(UpgradeAnswersTest, AScrollNeedsExperienceFromBattles) {
    const Ref<UpgradeLevel> next = Rule<UpgradeLevel>("Fury2");
    ASSERT_GT(next->ScrollXp, 0);
    EXPECT_EQ(Upgrade("Fury2"), UpgradeAnswer::STATUS_FAILURE);
    for (const char* name : {"reckoning", "lesson_scrolls"}) {
        const Outcome outcome = MakeOutcomeOfMission(*m_player, name, /*stars=*/0);
        outcome.Statistics->ScrollsSpent = {{Rule<ScrollType>("Fury")->Id, next->ScrollXp - 1}};
        m_server.Game.TakeOutcome(outcome);
        EXPECT_EQ(Upgrade("Fury2"), UpgradeAnswer::STATUS_FAILURE) << name;
    }
    const Outcome another = MakeOutcomeOfMission(*m_player, "reckoning", /*stars=*/0);
    another.Statistics->ScrollsSpent = {{Rule<ScrollType>("Fury")->Id, 1}};
    m_server.Game.TakeOutcome(another);
    EXPECT_EQ(Upgrade("Fury2"), 0);
}

TEST_F(UpgradeAnswersTest, AScrollIsPlayedOnceButALessonTakesNone) {
    const Ref<ScrollType> fury = Rule<ScrollType>("Fury"), rust = Rule<ScrollType>("Rust");
    Step([&](Account& account) { account.Scrolls->ScrollAmount = {{fury, 5}, {rust, 1}}; });
    for (const char* name : {"reckoning", "lesson_scrolls"}) {
        Outcome outcome = MakeOutcomeOfMission(*m_player, name, /*stars=*/0);
        outcome.OwnScrollsSpent = {{fury->Id, 2}, {rust->Id, 3}};
        m_server.Game.TakeOutcome(outcome);
    }
    EXPECT_EQ(Kept().Scrolls->ScrollAmount, (Map<Ref<ScrollType>, int>{{fury, 3}, {rust, 0}}));
}

TEST_F(UpgradeAnswersTest, AnItemIsAlwaysInOnePlace) {
    const Ref<Entity> footman = Rule<UnitType>("Footman"), archer = Rule<UnitType>("Archer");
    constexpr int kError = EquipmentPutOnAnswer::STATUS_ERROR;
    EXPECT_EQ(PutOn("IronHelm1", footman, 3), kError);
    EXPECT_EQ(PutOn("IronHelm1", footman, -1), kError);
    EXPECT_EQ(PutOn("IronHelm1", Rule<UnitType>("Pikeman"), 0), kError) << "it does not fit";
    EXPECT_EQ(PutOn("IronHelm1", Rule<UnitType>("Knight"), 0), 0);
    EXPECT_EQ(With<EquipmentPutOffRequest>("IronHelm1", Rule<UnitType>("Knight")), 0);
    EXPECT_EQ(PutOn("IronHelm2", footman, 0), kError) << "the player has none";
    EXPECT_EQ(PutOn("IronHelm1", footman, 1), 0);
    EXPECT_EQ(Held("IronHelm1"), 0);
    EXPECT_EQ(PutOn("IronHelm1", archer, 0), kError) << "somebody wears it";

    Step([&](Account& account) { account.Equipment->Equipments.Set(Item("IronHelm2"), 1); });
    EXPECT_EQ(PutOn("IronHelm2", footman, 0), kError) << "two helmets";
    EXPECT_EQ(PutOn("IronHelm2", footman, 1), 0);
    EXPECT_EQ(Held("IronHelm1"), 1);
    EXPECT_EQ(With<EquipmentPutOffRequest>("IronHelm2", archer), kError);
    EXPECT_EQ(With<EquipmentPutOffRequest>("IronHelm2", nullptr), kError);
    EXPECT_EQ(With<EquipmentPutOffRequest>("IronHelm2", footman), 0);
    EXPECT_EQ(Held("IronHelm2"), 1);
}

TEST_F(UpgradeAnswersTest, ItemsAreImprovedAndSoldWhereverTheyAre) {
    const Ref<Entity> footman = Rule<UnitType>("Footman");
    EXPECT_EQ(With<EquipmentUpgradeRequest>("IronBlade1", nullptr),
              EquipmentUpgradeAnswer::EQUIPMENT_UPGRADE_LOCKED);
    Step([&](Account& account) { account.Units->Units.Add(Rule<UpgradeLevel>("Footman5")); });
    const int crowns = Crowns();
    EXPECT_EQ(With<EquipmentUpgradeRequest>("IronBlade1", nullptr), 0);
    EXPECT_EQ(Crowns(), crowns - Item("IronBlade2")->UpgradeCost);
    ASSERT_EQ(PutOn("IronBlade2", footman, 0), 0);
    EXPECT_EQ(With<EquipmentUpgradeRequest>("IronBlade2", footman), 0);
    const int left = Crowns();
    EXPECT_EQ(With<EquipmentSellRequest>("IronBlade2", footman), EquipmentSellAnswer::STATUS_ERROR);
    EXPECT_EQ(With<EquipmentSellRequest>("IronBlade3", footman), 0);
    EXPECT_EQ(Crowns(), left + Item("IronBlade3")->SellCost);
    EXPECT_EQ(With<EquipmentSellRequest>("IronBlade3", footman), EquipmentSellAnswer::STATUS_ERROR);
    for (const char* gone : {"IronBlade1", "IronBlade2", "IronBlade3"}) EXPECT_EQ(InLedger(gone), 0) << gone;
}

}  // namespace
}  // namespace zarn::server
