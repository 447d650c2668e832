#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
struct Building;
struct Flag;
struct Unit;

/// What stands where, in squares of 16 x 16 cells, for a group of sides with the same friends and enemies. A
/// grid holds the first object of each square, by row and column; the others follow through their Next.
struct Hash : IObject {
    RECORD_CLASS(Hash)
    List<Ref<BattleSide>> Sides{Present};
    List<Ref<Flag>> Flags{Present};
    Grid<Ref<Unit>> HashUnOwn;  // the group's and its friends'
    Grid<Ref<Unit>> HashUnEnemy;
    Grid<Ref<Building>> HashBuOwn;
    Grid<Ref<Building>> HashBuEnemy;
    Grid<std::int8_t> HashAir;  // how many of the enemy's planes are in the air
};

}  // namespace zarn::inline battle
