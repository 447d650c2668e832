#include <gtest/gtest.h>

#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/state/units/Unit.h"
#include "shared/battle/testing/TestBattle.h"

// A group that is sent through a gap, or over open ground, and called back on its way comes to rest: nobody
// goes round and round a friend who stands on his place, or a crowd.
namespace zarn::server {
namespace {

struct March {
    std::vector<std::pair<const char*, int>> Group;
    int Gap;  // in cells
};

const std::vector<std::pair<const char*, int>> kArmy = {
    {"Footman", 8},  {"Pikeman", 4},  {"Archer", 6},   {"Knight", 3}, {"Priest", 2},
    {"WindMage", 1}, {"Ballista", 2}, {"Champion", 2}, {"Copter", 2}, {"Driller", 1}};
constexpr int kWidth = 64, kHeight = 40, kRocksX = 32, kGapY = 20, kHomeX = 14, kFarX = 50;

TEST(Marches, EverybodyComesToRest) {
    for (const auto& [group, gap] : {March{{{"Footman", 20}}, 1}, March{kArmy, 2}, March{kArmy, kHeight}}) {
        std::vector<std::string> rows(kHeight, std::string(kWidth, '.'));
        for (int y = 0; y < kHeight && gap < kHeight; ++y) {
            if (y < kGapY || y >= kGapY + gap) rows[y].replace(kRocksX, 2, "##");
        }
        TestBattle battle({.Rows = rows, .Seed = 1});
        std::vector<const Unit*> soldiers;
        for (const auto& [kind, count] : group) {
            for (int i = 0; i < count; ++i) {
                const int place = static_cast<int>(soldiers.size());
                soldiers.push_back(&battle.Place(1, kind, 18 - place / 5, 17 + 2 * (place % 5)));
            }
        }
        Array<int> ids(static_cast<int>(soldiers.size()));
        std::ranges::transform(soldiers, ids.begin(), &Unit::Id);
        battle.Run(3);
        battle.Move(ids, kFarX, kGapY, /*forced=*/false);
        battle.Run(120);
        battle.Move(ids, kHomeX, kGapY, /*forced=*/false);
        const auto areAtRest = [&] { return std::ranges::all_of(soldiers, &Unit::Resting); };
        EXPECT_TRUE(battle.RunUntil(areAtRest, 1500)) << gap << '\n' << battle.Draw();
    }
}

/// As at the meeting point of a garrison.
TEST(Marches, WhoeverComesLastRestsBesideTheCrowd) {
    TestBattle battle({.Width = kWidth, .Height = kHeight});
    std::vector<const Unit*> soldiers;
    for (int i = 0; i < 30; ++i) {
        soldiers.push_back(&battle.Place(1, "Footman", 6, kGapY));
        battle.Move({soldiers.back()->Id}, 40, kGapY, /*forced=*/false);
        battle.Run(40);
    }
    const auto areAtRest = [&] { return std::ranges::all_of(soldiers, &Unit::Resting); };
    EXPECT_TRUE(battle.RunUntil(areAtRest)) << battle.Draw();
}

/// From some places the bank had led to the edge of the map and back, for good.
TEST(Marches, WhoeverIsSentAcrossARiverFindsTheFord) {
    for (int y = 16; y <= 30; ++y) {
        TestBattle battle(Mission("tutorial"), 1);
        std::vector<const Unit*> footmen;
        for (const int x : {15, 16, 17}) footmen.push_back(&battle.Place(1, "Footman", x, y));
        battle.Run(2);
        const Building& camp = *battle.Side(2).Buildings[0];
        battle.Send<AICommUnitsMove>(1, [&](AICommUnitsMove& attack) {
            attack.Units = {footmen[0]->Id, footmen[1]->Id, footmen[2]->Id};
            attack.ObjId = camp.Id;
            attack.ObjTypeId = camp.TypeId();
            attack.X = static_cast<std::int16_t>(camp.X);
            attack.Y = static_cast<std::int16_t>(camp.Y);
        });
        const auto areAcross = [&] {
            return std::ranges::all_of(footmen, [](const Unit* one) { return one->X > 33; });
        };
        EXPECT_TRUE(battle.RunUntil(areAcross, 500)) << y << '\n' << battle.Draw();
    }
}

/// Into woods, cliffs and trees, from places where the nearest free ones are equally far.
TEST(Marches, WhoeverIsSentWhereNobodyCanStandRestsBesideIt) {
    struct Way {
        const char* Map;
        int FromX, FromY, X, Y;
    };
    for (const Way& way :
         {Way{"FrozenTarn-duel_pvp", 57, 16, 57, 10}, Way{"FrozenTarn-duel_pvp", 52, 11, 58, 11},
          Way{"duel", 51, 20, 57, 20}, Way{"duel", 47, 12, 47, 6}}) {
        TestBattle battle(Mission(way.Map), 1);
        const Unit& footman = battle.Place(1, "Footman", way.FromX, way.FromY);
        battle.Run(2);
        battle.Move({footman.Id}, way.X, way.Y);
        EXPECT_TRUE(battle.RunUntil([&] { return footman.Resting(); }, 500)) << way.Map << '\n'
                                                                             << battle.Draw();
    }
}

}  // namespace
}  // namespace zarn::server
