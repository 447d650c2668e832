#pragma once
#include "client/battle/tutorial/TutorialQuest.h"
#include "core/geometry/RectI.h"

namespace zarn::view {

class GroupUnits;

ENUM(TopHeaderIndicatorType, Gold = 1, Lumber, Food, Mana, Timer)
ENUM(ClientGAITFCUnitStateSpecType, ___Defend = 1, ToSiege, FromSiege, ToShield, FromShield, ToFog, FromFog,
     FighterGuard, HoldPosition, Hide, Unhide, Stop = 100)

/// What finishes a quest. Rectangles are of cells.
namespace FinishConditions {

using Condition = GUIBattleTutorialQuestFinishCondition;
using Ids = std::vector<int>;

// The player gives an order: OrderConditions.cpp. What was ordered before the last activation counts only
// where it says so.

/// By the type of the message. The first stays met.
Condition AICommandSent(int aiCommandType);
Condition SendAIComm(int type);
Condition ArenaUnitDiscard();
Condition Mining();
Condition Demining();
Condition UnitBombersTargeting();
/// With RectI::Zero anywhere.
Condition BuildingBuild(int prototypeId, RectI rect);
Condition RallyPointSet(RectI rect);
/// Met at once without a building.
Condition BuildingRepair(int buildingId);
/// Without units any order will do.
Condition UnitsRepair(Ids unitIds);
Condition HeroActiveAbility(Ids unitIds);
Condition ScrollApply(int scrollPrototypeId);
Condition UnitOrdered(Ids buildingIds, int unitPrototypeId);
Condition UnitsMoved(RectI rect);
Condition UnitsSpec(ClientGAITFCUnitStateSpecType state);
/// Trained or dropped, in all its activations together.
Condition BuyUnitCount(bool specifyType, int unitTypeId, int count);

// Things are so: StateConditions.cpp. Who is dead does not keep a quest from finishing.

Condition True();
Condition SuperWeaponUnavailable();
Condition BuildingHealth(int buildingId, int healthPercent);
/// A level counts from the start of the upgrade to it.
Condition BuildingLevel(int buildingId, int level);
Condition UnitsHealth(Ids unitIds, int percent, bool checkIfGreater);
Condition HeroPassiveAbility(Ids unitIds);
Condition UnitsSelected(Ids unitIds, int count, bool exactCountMatch);
Condition UnitGroupSet(const GroupUnits& group, Ids unitIds, int count, bool exactCountMatch);
/// It is opened; or, without `active`, opened and closed again.
Condition ObjectivesWindow(bool active);
Condition ClickIndicator(TopHeaderIndicatorType indicator);

}  // namespace FinishConditions
}  // namespace zarn::view
