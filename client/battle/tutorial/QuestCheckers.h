#pragma once
#include "client/battle/tutorial/TutorialQuest.h"
#include "core/geometry/RectI.h"

namespace zarn::view {

namespace GUIBattleTutorialHelper {

/// Whether so many of these units are selected, or more unless the match is to be exact. Others may be too.
/// Without any ids there is nothing to ask for, and it holds.
bool CheckUnitsSelection(const std::vector<int>& unitIds, int count, bool exactCountMatch);

}  // namespace GUIBattleTutorialHelper

/// When an item of a quest fits. Rectangles are of cells.
namespace QuestCheckers {

using Checker = GUIBattleTutorialQuestItemChecker;

/// One of them is selected; without any ids, always.
Checker BuildingSelection(std::vector<int> buildingIds);
/// A building is being placed, and stands wholly within the rectangle.
Checker BuildingSetToPosition(RectI rect);
Checker CameraOutsideRect(RectI rect);
Checker ObjectivesWindow(bool active);
Checker UnitsSelection(std::vector<int> unitIds, int count, bool exactCountMatch);

}  // namespace QuestCheckers
}  // namespace zarn::view
