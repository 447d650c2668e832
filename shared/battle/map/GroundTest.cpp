#include "shared/battle/map/Ground.h"

#include <gtest/gtest.h>

#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/GoldMine.h"
#include "shared/battle/state/map/Place.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/battle/workers/Resources.h"

namespace zarn::inline battle {
namespace {

/// An island in a river with a ford, a glade behind two columns of trees, and grass behind one.
const std::vector<std::string> kCountry = {"......~~~~~~~....TT...T...", "......~~~~~~~....TT...T...",
                                           "......~~..~~~....TT...T...", "......~~..~~~....TT...T...",
                                           "......~~~~~~~....TT...T...", "......~~~~~~~....TT...T...",
                                           "......,,,,,,,....TT...T...", "......~~~~~~~....TT...T..."};
constexpr Place kWest{2, 3}, kRiver{6, 0}, kMouth{6, 7}, kIsland{8, 2}, kEast{14, 3}, kTree{17, 3},
    kGlade{20, 3}, kGrass{24, 3};

TEST(Ground, HangsTogetherWhereThereIsAWay) {
    TestBattle battle({.Rows = kCountry});
    const Unit& footman = battle.Place(1, "Footman", 2, 2);
    const Unit& ballista = battle.Place(1, "Ballista", 2, 5);
    const Unit& copter = battle.Place(1, "Copter", 4, 5);
    const Unit& galley = battle.Place(1, "Galley", 10, 0);
    const auto isPiece = [&](const Unit& un, Place one, Place other) {
        const int piece = PieceOfGround(*battle->Map, un, one);
        return piece != 0 && piece == PieceOfGround(*battle->Map, un, other);
    };
    EXPECT_TRUE(isPiece(footman, kWest, kEast)) << "by the ford";
    EXPECT_FALSE(isPiece(footman, kRiver, kRiver));
    EXPECT_TRUE(isPiece(footman, kIsland, kIsland));
    EXPECT_FALSE(isPiece(footman, kWest, kIsland));
    EXPECT_FALSE(isPiece(galley, kRiver, kMouth)) << "the ford parts the river";
    EXPECT_TRUE(isPiece(copter, kIsland, kTree));
    EXPECT_TRUE(isPiece(footman, kGlade, kGrass)) << "infantry slips through between single trees";
    EXPECT_FALSE(isPiece(ballista, kGlade, kGrass));

    EXPECT_FALSE(isPiece(footman, kEast, kGlade));
    for (const int x : {kTree.X, kTree.X + 1})
        BuildingAct::removeTreeOrGoldMine(battle, *battle->Map->CellAt(x, kTree.Y).Tree);
    EXPECT_TRUE(isPiece(footman, kEast, kGlade)) << "where trees were felled";
}

}  // namespace
}  // namespace zarn::inline battle
