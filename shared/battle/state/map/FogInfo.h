#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
struct BonusChest;
struct Building;
struct Flag;
struct Unit;
struct Wall;

/// A part of the map that is open to a group without units there: a rectangle, or a circle when H is below 1.
struct FogOpener : IObject {
    RECORD_CLASS(FogOpener)
    int X{};  // the upper left cell, or the middle
    int Y{};
    int W{};  // or the radius
    int H{};
    bool Wholemap{};
    int Tick{};  // its last; 0 or less for no end
    bool RevealUnitsInForest{};
    bool HideMapAfterFinish{};  // the map is dark again afterwards
};

/// What a group of sides sees that share their sight. The grids have a bit for each cell: words of 32 cells
/// by column of words and row.
struct FogInfo : IObject {
    RECORD_CLASS(FogInfo)
    List<Ref<BattleSide>> Sides{Present};
    Grid<int> Fog;           // in sight
    Grid<int> Dark;          // seen at any time
    std::int8_t FogClear{};  // how many openers show the whole map

    // What gives sight
    List<Ref<FogOpener>> FogOpeners{Present};
    List<Ref<Flag>> Flags{Present};

    List<Ref<Unit>> FogGenerators{Present};  // the group's units that hide others
    List<Ref<Unit>> FoggedUnits{Present};
    List<Ref<Building>> FoggedBuilding{Present};

    // What is gone, and still shown until the group sees the place again
    List<Ref<Building>> BuEraseFogged{Present};
    List<Ref<Wall>> WallEraseFogged{Present};
    List<Ref<BonusChest>> EmptyChests{Present};
};

}  // namespace zarn::inline battle
