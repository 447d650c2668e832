#include "client/battle/tutorial/QuestCheckers.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/dialogs/UIBattleObjectivesDialog.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/handlers/UIBattleGestureHandlers.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

bool GUIBattleTutorialHelper::CheckUnitsSelection(const std::vector<int>& unitIds, int count,
                                                  bool exactCountMatch) {
    const UnitSelection& selection = PlayerSelection();
    if (unitIds.empty() || (count == 0 && exactCountMatch && selection.IsEmpty())) return true;
    if (selection.SelectionType() != UnitSelectionType::Units) return false;
    const int found = std::ranges::count_if(selection.SelectedUnits(), [&](const ClientUnit* unit) {
        return std::ranges::count(unitIds, unit->Id()) > 0;
    });
    return exactCountMatch ? found == count : found >= count;
}

namespace QuestCheckers {

Checker BuildingSelection(std::vector<int> buildingIds) {
    return {"BuildingSelection", [ids = std::move(buildingIds)] {
                const ClientBuilding* const selected = PlayerSelection().SelectedBuilding();
                return ids.empty() || (selected && std::ranges::count(ids, selected->Id()) > 0);
            }};
}

Checker BuildingSetToPosition(RectI rect) {
    return {"BuildingSetToPosition", [rect] {
                const GHBuildingSet& placement = GestureHandlers().BuildingSet;
                return Gestures().ActiveGestureHandler() == &placement &&
                       rect.Contains(placement.LocatedRect());
            }};
}

Checker CameraOutsideRect(RectI rect) {
    return {"CameraOutsideRect",
            [rect] { return !rect.Contains(BattleMap3DUtils::CellUnderPoint(Stage().Camera.Position())); }};
}

Checker ObjectivesWindow(bool active) {
    return {"ObjectivesWindow",
            [active] { return Hud().Widget<UIBattleObjectivesDialog>().IsOnScreen() == active; }};
}

Checker UnitsSelection(std::vector<int> unitIds, int count, bool exactCountMatch) {
    return {"UnitsSelection", std::bind_front(&GUIBattleTutorialHelper::CheckUnitsSelection,
                                              std::move(unitIds), count, exactCountMatch)};
}

}  // namespace QuestCheckers
}  // namespace zarn::view
