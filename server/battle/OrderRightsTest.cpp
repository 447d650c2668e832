#include "server/battle/OrderRights.h"

#include <gmock/gmock.h>

#include "server/trials/testing/RandomPlayers.h"
#include "shared/battle/commands/BuildingCommands.h"
#include "shared/battle/commands/PurchaseCommands.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/state/sides/Scrolls.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn::server {
namespace {

template <class Order>
bool MayGive(const TestBattle& battle, int Order::* field, int value) {
    Order order;
    order.SideId = 1;
    order.*field = value;
    return MayOrder(battle, order);
}

TEST(OrderRights, APlayerOrdersOnlyWhatIsOpenToHim) {
    const Content& content = Content::Standard();
    const auto beginner = New<Account>(7);
    beginner->Units->OpenUnits.Add(content.Find<UnitType>(content.IdOf<UnitType>("Footman")));
    const TestBattle battle(
        {.Sides = {{.Faction = FactionEnum::LIGHT, .Loadout = beginner}, {.Faction = FactionEnum::DARK}}});
    for (const auto& [building, isOffered] : {std::pair("Barracks", true),
                                              {"Harbour", false},
                                              {"Wall", false},
                                              {"Turret", false},
                                              {"GoldMine", false}})
        EXPECT_EQ(MayGive(battle, &AICommBuSet::BuType, battle.BuildingTypeOf(1, building).Id), isOffered)
            << building;
    for (const auto& [unit, isOffered] : {std::pair("Footman", true), {"Archer", false}, {"Paladin", false}})
        EXPECT_EQ(MayGive(battle, &AICommBuyUnit::UnType, battle.UnitTypeOf(1, unit).Id), isOffered) << unit;
}

TEST(OrderRights, WhatAMissionClosesIsClosedFromThenOn) {
    const int fury = Content::Standard().IdOf<ScrollType>("Fury");
    TestBattle battle({.Sides = {{.Scrolls = {{fury, 1}}}, {.Faction = FactionEnum::DARK}}});
    const Building& keep = battle.Build(1, "Headquarters", 4, 4);
    EXPECT_TRUE(MayGive(battle, &AICommBuildingUpgrade::Bu, keep.Id));
    EXPECT_TRUE(MayGive(battle, &AICommScroll::ScrollId, fury));
    keep.BuType->Levels[1]->AvailableEnum = battle.Side(1).Scrolls[fury]->Type->AvailableEnum =
        EntityAvailableEnum::NOT_AVAILABLE_AT_ALL;
    EXPECT_FALSE(MayGive(battle, &AICommBuildingUpgrade::Bu, keep.Id));
    EXPECT_FALSE(MayGive(battle, &AICommScroll::ScrollId, fury));
}

TEST(OrderRights, NoOrderIsNewerThanTheBattlesRules) {
    TestBattle battle;
    const int footman = battle.UnitTypeOf(1, "Footman").Id;
    EXPECT_TRUE(MayGive(battle, &AICommBuyUnit::UnType, footman));
    battle->Version = Battle::VERSION_MIN - 1;
    EXPECT_FALSE(MayGive(battle, &AICommBuyUnit::UnType, footman));
}

TEST(OrderRights, EveryKindOfOrderIsEitherAPlayersOrNot) {
    std::vector<std::string_view> notForPlayers;
    for (const RecordType* type : CommandClasses()) {
        if (!IsForPlayers(*boost::dynamic_pointer_cast<AIComm>(type->Create())))
            notForPlayers.push_back(type->Name);
    }
    EXPECT_THAT(notForPlayers,
                testing::UnorderedElementsAre("AICommSquad", "AICommBattleResume", "AICommCRCRequest",
                                              "AICommCRCAnswer", "AICommSurrenderSpectator"));
}

}  // namespace
}  // namespace zarn::server
