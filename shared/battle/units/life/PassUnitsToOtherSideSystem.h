#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct PeasantInfo;
struct Unit;

namespace PassUnitsToOtherSideSystem {

/// Hands the picked units, or without a list those of `baseFrom`, to a base of the same or another side.
void process(Battle& battle, int sideId, int sideTo, int baseFrom, int baseTo,
             const List<Ref<Unit>>* pickedUnits, bool manageFood);
void passPeasantToOtherSide(Battle& battle, BattleSide& from, BattleSide& to, Unit& un, PeasantInfo& peasant);

}  // namespace PassUnitsToOtherSideSystem
}  // namespace zarn::inline battle
