#pragma once
#include "shared/script/GAIAct.h"

namespace zarn::inline battle {
struct Building;
struct BuildingType;
struct ConstructionSchedule;
}  // namespace zarn::inline battle

namespace zarn::inline script {

// How the script builds: at once, or step by step along the schedule of a bot base.
namespace GAIAct {

void processConstructionSchedules(Battle& battle, BattleSide& side);
/// Makes the earliest order due now; the others keep their distance from it.
void constructionTickRecalc(const Battle& battle, ConstructionSchedule& schedule);

/// The building that the script wanted at that cell. `verifySide` matters only to old versions.
Building* findBuildingForUpgrade(const Battle& battle, const BattleSide& side, int x, int y, bool verifySide);
/// Whether an upgrade towards that level can begin now.
bool CanRiseTo(const Building& building, int level);
/// Builds for nothing; false when there is no room. `state` is one of GAICommandBuilding's; with `snail` the
/// nearest free place will do.
bool startConstruction(Battle& battle, BattleSide& side, BuildingType& buType, int xInit, int yInit,
                       int angle, int level, int base, int state, bool snail);

}  // namespace GAIAct
}  // namespace zarn::inline script
