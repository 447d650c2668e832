#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct MineSetItem;
struct Unit;

/// The living units of an order, by the mines that they can lay.
struct Miners {
    List<Ref<Unit>> Land;
    List<Ref<Unit>> Water;
};

namespace UnitAct {

/// Pays for the mines, which have to be of the side's types and on the map, and sets the miners to work.
/// Mines that none of them can lay are left out.
void OrderMineLaying(Battle& battle, BattleSide& side, const Array<Ref<MineSetItem>>& items,
                     const Miners& miners);

}  // namespace UnitAct
}  // namespace zarn::inline battle
