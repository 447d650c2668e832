/*
 * Holds the gesture handlers by value and gives access to them through GestureHandlers(). Layouts
 * refer to them by pointer, as AddBuilderLayouts does with Idle, so several layouts can share one
 * handler together with its state, and the set must outlive their use of it.
 */
#pragma once
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/handlers/GHIdle.h"
#include "client/battle/input/handlers/OrderTargeting.h"
#include "client/battle/input/handlers/ShapeSelection.h"
#include "client/battle/input/placement/GHBuildingSet.h"
#include "client/battle/input/placement/RallyPoints.h"
#include "client/battle/input/targeting/GHSelectorTargeting.h"

namespace zarn::view {

/// One of each. The layouts make them active.
struct UIBattleGestureHandlers : Ambient<UIBattleGestureHandlers> {
    static constexpr const char* AmbientName = "set of gesture handlers";
    // Being user-provided, this keeps the struct from being an aggregate, so braces cannot fill
    // the base and members one by one.
    UIBattleGestureHandlers() {}

    GHEmpty Empty;
    GHIdle Idle;
    GHReplayIdle ReplayIdle;
    GHObserverReplay ObserverReplayIdle;
    GHSelectionRectangle SelectionRectangle;
    GHSelectionPolygon SelectionPolygon;
    GHUnitPatrolTargeting UnitPatrolTargeting;
    GHUnitBombardTargeting UnitBombardTargeting;
    GHMarkerPointSet MarkerPointSet;
    GHUnitSet UnitSet;
    GHBuildingSet BuildingSet;
    GHRallyPointSet RallyPointSet;
    GHSelectorTargeting SelectorTargeting;
};

/// There for as long as the battle's scene.
inline UIBattleGestureHandlers& GestureHandlers() { return UIBattleGestureHandlers::Current(); }

}  // namespace zarn::view
