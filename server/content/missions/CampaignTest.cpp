#include <gmock/gmock.h>

#include "shared/battle/commands/PurchaseCommands.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/goals/Quest.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/battle/units/Unit.h"
#include "shared/protocol/missions/MissionDescription.h"

// The missions for one player, by hands that know only to train soldiers and to send all of them somewhere.
// An error in the log fails each of these tests.
namespace zarn::server {
namespace {

constexpr int kMostTicks = 6000;

struct March {
    int Tick, X, Y;
};

struct Play {
    const char* Mission;
    const char* Trains;  // null for missions without a base
    std::vector<March> Marches;
    std::vector<int> Reaches;  // the objectives
};

class CampaignTest : public testing::TestWithParam<Play> {
 protected:
    static void Send(TestBattle& battle, int x, int y) {
        std::vector<int> ids;
        for (const Ref<Unit>& unit : battle.Side(1).Units) {
            if (unit && unit->Life > 0 && (!unit->Peasant || !GetParam().Trains)) ids.push_back(unit->Id);
        }
        Array<int> all(static_cast<int>(ids.size()));
        std::ranges::copy(ids, all.begin());
        battle.Move(all, x, y, /*forced=*/false);
    }
    static void Train(TestBattle& battle, const char* type) {
        battle.Send<AICommBuyUnit>(1, [&](AICommBuyUnit& buy) {
            buy.UnType = battle.UnitTypeOf(1, type).Id;
            buy.Bu = buy.HeroSlot = -1;
        });
    }
};

TEST_P(CampaignTest, IsWonByPlainMeansAndSettlesItsObjectives) {
    const Play& play = GetParam();
    TestBattle battle(Mission(play.Mission), 1);
    for (int tick = 0; tick < kMostTicks && battle->WinAlliance == Battle::WIN_ALLIANCE_UNKNOWN; ++tick) {
        for (const March& march : play.Marches) {
            if (march.Tick == tick) Send(battle, march.X, march.Y);
        }
        if (play.Trains && tick % 50 == 0) Train(battle, tick % 100 == 0 ? play.Trains : "Ranged");
        battle.Run();
    }
    EXPECT_EQ(battle->WinAlliance, 0) << battle.Draw();
    battle.Run(5);
    std::vector<int> reached;
    for (const Ref<BattleObjective>& objective : battle.Side(1).Objectives) {
        if (objective->State == StateEnum::COMPLETE) reached.push_back(objective->Id);
    }
    EXPECT_EQ(reached, play.Reaches);
}

INSTANTIATE_TEST_SUITE_P(
    Missions, CampaignTest,
    testing::Values(
        Play{"vigil", "Melee", {{100, 27, 18}, {900, 24, 17}, {1500, 24, 17}}, {1}},
        Play{"exodus", nullptr, {{20, 53, 20}, {700, 38, 41}, {1300, 27, 50}, {1900, 14, 14}}, {1, 2}}),
    [](const auto& play) { return std::string(play.param.Mission); });

TEST(Campaign, EachMissionHasThreeGoalsWithObjectivesOfItsOwn) {
    for (const Ref<Chapter>& chapter : Content::Standard().All<Chapter>()) {
        for (const Ref<MissionDescription>& mission : chapter->Missions) {
            EXPECT_EQ(mission->Goal.Count(), 3) << mission->Gai;
            EXPECT_EQ(mission->FactionEnum, chapter->FactionEnum) << mission->Gai;
            EXPECT_EQ(Mission(mission->Gai.Str()).Sides[0].Faction, chapter->FactionEnum) << mission->Gai;
        }
    }
}

}  // namespace
}  // namespace zarn::server
