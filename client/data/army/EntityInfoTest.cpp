/*
 * Tests upgrades and the checks that guard them on an app with the standard content, while
 * handlers given to Server.Answer play the server. The fixture prepares the account, logs on and
 * builds the repository under test. Requests run to their end inside a test, and their effect is
 * then read from the app's own models. The numbers expected below depend on the balance, level and
 * items that the fixture sets.
 */
#include <gmock/gmock.h>

#include "client/connector/testing/TestSession.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/army/EntityInfoUpgradeRepository.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/net/messages/RequestRejects.h"
#include "server/content/Content.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"

namespace zarn {
namespace {

template <class T>
Ref<T> Rule(std::string_view name) {
    const server::Content& content = server::Content::Standard();
    return content.Find<T>(content.IdOf<T>(name));
}

class EntityInfoTest : public testing::Test, protected net::TestSession {
 protected:
    // The account gets 1000 crowns, no cards, the first footman level and two helmets. This comes
    // before LogOn, so that the app starts from these values.
    EntityInfoTest() {
        m_account.Balance->Currency = {{Rule<Currency>("Crowns"), 1000}};
        m_account.Balance->CardAmounts.Clear();
        m_account.Units->Units.Add(Rule<UpgradeLevel>("Footman1"));
        m_account.Equipment->Equipments.Set(m_helmet, 2);
        m_app.LogOn();
        // Built by hand so that it sends through the Messages of this session. The other services
        // are the app's own, which lets the tests see its changes there.
        m_upgrades = std::make_shared<EntityInfoUpgradeRepository>(EntityInfoUpgradeRepository::Needs{
            Messages, m_app.Services.Resolve<PersistentCurrencyRepository>(),
            m_app.Services.Resolve<PersistentEquipmentData>(),
            m_app.Services.Resolve<PersistentEntitiesManipulator>(),
            m_app.Services.Resolve<EntityInfoUtils>()});
    }

    EntityInfoUtils& Utils() { return m_app.Get<EntityInfoUtils>(); }
    std::optional<int> Level() {
        return m_app.Get<PersistentEntitiesLevelModel>().GetLastAppliedUpgradeLevel(*m_footman);
    }

    // Members are initialised in this order, so the app must stay above the account reference that
    // is taken from it.
    TestAppWithData m_app;
    Account& m_account = *m_app.Profile->Account;
    const Ref<UnitType> m_footman = Rule<UnitType>("Footman");
    const Ref<EquipmentLevelType> m_helmet = Rule<EquipmentLevelType>("IronHelm1"),
                                  m_better = Rule<EquipmentLevelType>("IronHelm2");
    std::shared_ptr<EntityInfoUpgradeRepository> m_upgrades;
};

TEST_F(EntityInfoTest, AUnitHasItsNextLevelOnceTheServerHasAgreed) {
    const Ref<UpgradeLevel> next = Rule<UpgradeLevel>("Footman2");
    // The handler captures this by reference, so the assignment further down changes the answer
    // without registering a second handler.
    int status = UpgradeAnswer::UPGRADE_LOCKED_BY_LEAGUE;
    Server.Answer<UpgradeRequest>([&](UpgradeRequest& request) {
        EXPECT_EQ(request.Level->Id, next->Id);
        const auto answer = New<UpgradeAnswer>();
        answer->Status = status;
        return answer;
    });
    try {
        RunToEnd(m_upgrades->UpgradeEntityAsync(m_footman, next));
        // Reached only if the refusal went unnoticed. A plain EXPECT_THROW could not check the
        // status that the exception carries.
        ADD_FAILURE();
    } catch (const HVUpgradeException& refusal) {
        EXPECT_EQ(refusal.Status(), UpgradeAnswer::UPGRADE_LOCKED_BY_LEAGUE);
    }
    // The repository applies a level only after a confirmed answer, so the refusal leaves the
    // footman at 1.
    EXPECT_EQ(Level(), 1);
    status = 0;
    RunToEnd(m_upgrades->UpgradeEntityAsync(m_footman, next));
    EXPECT_EQ(Level(), 2);
}

TEST_F(EntityInfoTest, OnlyAWornItemIsUpgradedWithItsWearer) {
    auto& equipment = m_app.Get<PersistentEquipmentData>();
    std::vector<bool> hadWearer;
    Server.Answer<EquipmentUpgradeRequest>([&](EquipmentUpgradeRequest& request) {
        hadWearer.push_back(request.Entity != nullptr);
        return New<EquipmentUpgradeAnswer>();
    });
    // Without a slot the request names no wearer and the item is upgraded in storage. The account
    // began with two helmets, which leaves one to put on below.
    RunToEnd(m_upgrades->UpgradeEquipmentAsync(m_footman, m_helmet, std::nullopt));
    EXPECT_EQ(equipment.EquipmentStorage()[m_better], 1);
    m_app.Get<PersistentEntitiesManipulator>().ItemPutOn(m_footman, m_helmet, 0);
    RunToEnd(m_upgrades->UpgradeEquipmentAsync(m_footman, m_helmet, 0));
    EXPECT_EQ((*equipment.GetSlots(*m_footman))[0], m_better);
    EXPECT_THAT(hadWearer, testing::ElementsAre(false, true));
    // The repository throws this before it asks the server, if the item has no successor or the
    // price exceeds the balance.
    EXPECT_THROW(
        RunToEnd(m_upgrades->UpgradeEquipmentAsync(m_footman, Rule<EquipmentLevelType>("IronHelm3"), 0)),
        InvalidOperationException);
}

TEST_F(EntityInfoTest, AScrollNeedsTheLeagueInBothFactions) {
    auto& leagues = m_app.Get<PersistentLeaguesRepository>();
    const Ref<Division> silver = Rule<Division>("LightDivision3");
    // Only the light faction gets a rating here. That is enough for a light unit, but neither for
    // a dark unit nor for a scroll, even though the scroll's card is light as well.
    leagues.SetAccountRating(
        {FactionEnum::LIGHT, New<AccountFactionInfo>(silver->Rating, silver->League, silver)});
    UpgradeLevel level;
    level.ReqLeague = 2;
    level.Card = New<CardType>();
    const std::tuple<CardTypeEnum, FactionEnum, bool> cases[] = {
        {CardTypeEnum::UNIT, FactionEnum::LIGHT, true},
        {CardTypeEnum::UNIT, FactionEnum::DARK, false},
        {CardTypeEnum::SCROLL, FactionEnum::LIGHT, false}};
    // One level and one card serve all cases, so each pass must set both the type and the faction.
    for (const auto& [type, faction, isEnough] : cases) {
        level.Card->Type = type;
        level.Card->Faction = faction;
        EXPECT_EQ(Utils().HasRequiredLeagueToUpgrade(level), isEnough);
    }
}

TEST_F(EntityInfoTest, WhatAnUpgradeCostsMustBeThere) {
    UpgradeLevel level;
    level.Card = Rule<CardType>("FootmanCard");
    // Exactly the balance: a price of 1000 can be paid with 1000 crowns, while 1001 below cannot.
    level.CostSoft = 1000;
    EXPECT_TRUE(Utils().HasEnoughSoftToUpgrade(*m_footman, level));
    EXPECT_TRUE(Utils().HasEnoughCardsToUpgrade(level));
    level.CostSoft = 1001;
    // The fixture has emptied the card amounts, so a price of a single card is already too high.
    level.CostCards = level.CostBooks = 1;
    EXPECT_FALSE(Utils().HasEnoughSoftToUpgrade(*m_footman, level));
    EXPECT_FALSE(Utils().HasEnoughCardsToUpgrade(level));
    EXPECT_FALSE(Utils().HasEnoughBooksToUpgrade(level));
}

TEST_F(EntityInfoTest, AnItemWaitsForItsWearer) {
    EXPECT_FALSE(Utils().CanUpgradeEquipmentToThisLevel(*m_better, m_footman));
    // The needed level is asked for instead of written down, so the two checks below meet the
    // exact boundary whatever the content says: that level is enough and one less is not.
    const int needed = Utils().GetRequiredLevelForEquipmentUpgrade(m_footman, *m_better);
    EXPECT_TRUE(Utils().CanUpgradeEquipmentToThisLevel(*m_better, needed));
    EXPECT_FALSE(Utils().CanUpgradeEquipmentToThisLevel(*m_better, needed - 1));
    // No wearer level is expected to allow an item of level 1000; the answer then is 8 and not an
    // error.
    EquipmentLevelType never;
    never.Rarity = RarityEnum::NORMAL;
    never.Level = 1000;
    EXPECT_EQ(Utils().GetRequiredLevelForEquipmentUpgrade(m_footman, never), 8);
    EXPECT_TRUE(Utils().IsEquipmentInMaxLevelLimits(3, RarityEnum::UNIQUE));
    EXPECT_FALSE(Utils().IsEquipmentInMaxLevelLimits(4, RarityEnum::NORMAL));
    // A rarity that the limits do not cover throws, even for level 1, instead of giving false.
    EXPECT_THROW(Utils().IsEquipmentInMaxLevelLimits(1, RarityEnum::EPIC), ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace zarn
