#pragma once
#include "client/battle/logic/AICommandHelper.h"
#include "platform/math/Math.h"

namespace zarn::view {

class ClientBonusBox;
class ClientBuilding;
class ClientBuildingPlan;
class ClientGoldMine;
class ClientTree;
class ClientUnit;

/// Orders of the selected units, each with its mark on the ground and its voice. `position` is where the
/// player has pointed; beside the map it counts as the nearest cell.
namespace AICommandVisualizerHelper {

/// A tutorial refuses moves of that kind while it teaches the other. Going to work counts as an assault.
inline bool ForcedMoveDisable = false, AssaultMoveDisable = false;

void SendSelectedUnitsMove(UnitMoveStyle moveStyle, Vector3 position);
/// A forced move of those that were selected when it was ordered, by their ids.
void SendUnitsMove(std::span<const int> unitIds, Vector3 position);
void SendSelectedUnitsMoveToTree(const ClientTree& tree, Vector3 position);
void SendSelectedUnitsMoveToGoldMine(const ClientGoldMine& goldMine, Vector3 position);
void SendSelectedUnitsMoveToBuildingPlan(const ClientBuildingPlan& plan, Vector3 position);
void SendSelectedUnitsMoveToBuilding(const ClientBuilding& building, Vector3 position);

void SendSelectedUnitsAttackToUnit(ClientUnit& target, Vector3 position);
void SendSelectedUnitsAttackToBuilding(ClientBuilding& target, Vector3 position);
void SendSelectedUnitsMoveToOwnOrAllyBuilding(const ClientBuilding& target, Vector3 position);
void SendSelectedUnitsPatrolTargeting(Point2I cellStart, Point2I cellEnd);

/// It opens at once, without waiting for the battle's answer.
void SendBonusBoxTake(ClientBonusBox& box);

}  // namespace AICommandVisualizerHelper

}  // namespace zarn::view
