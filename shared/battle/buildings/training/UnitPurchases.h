#pragma once

// Results are AICommErrorCodes; a refusal changes nothing. A building id below 0 leaves the choice to the
// rules.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;

namespace UnitBuySystem {
/// `heroSlot` is -1 for any.
int process(Battle& battle, BattleSide& side, int buildingId, int unitType, int heroSlot);
}  // namespace UnitBuySystem

namespace CancelUnitBuySystem {
int process(Battle& battle, BattleSide& side, int buildingId, int unitTypeId);
}

}  // namespace zarn::inline battle
