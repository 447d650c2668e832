#pragma once
#include "shared/script/GAIAct.h"

namespace zarn::inline script {

struct GAIUnitSet;

/// Repeats the standing orders of bot bases. Only a snapshot brings such an order.
namespace GAIProcessArmySystem {

void processArmy(Battle& battle);
void processArmyForSide(Battle& battle, BattleSide& side);

}  // namespace GAIProcessArmySystem

namespace GAIAct {

/// Puts units into the queues of a base's barracks, for nothing; no heroes. A base below 0 stands for all.
void orderUnits(Battle& battle, BattleSide& side, int base, const Array<Ref<GAIUnitSet>>& units);
/// Notes in which of GAIInfo::Bases there are enemies.
void checkIntrusion(Battle& battle);

}  // namespace GAIAct
}  // namespace zarn::inline script
