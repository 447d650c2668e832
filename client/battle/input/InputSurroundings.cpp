#include "client/battle/input/InputSurroundings.h"

#include "client/app/config/ClientPrefs.h"
#include "client/app/config/DeviceQuality.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/BattleInput.h"
#include "client/battle/stage/BattleStage.h"
#include "platform/input/UserInput.h"

namespace zarn::view {

BattlefieldCamera& FieldCamera() { return Stage().Camera; }

Vector3 GroundUnder(Vector2 screenPoint) {
    return BattleMap3DUtils::PointOnSurfaceByScreenPoint(screenPoint, FieldCamera().CachedCamera());
}

Point2I CellNearest(Vector3 point) {
    return Entities().Map.EnsureCellWithinMap(BattleMap3DUtils::CellUnderPoint(point));
}

Point2I LogicPointNearest(Vector3 point) {
    return Entities().Map.EnsureLogicPointWithinMap(BattleMap3DUtils::WorldPointToLogicPoint(point));
}

GroundMarkSet& OrderMarks() { return BattleInput::Current().OrderMarks; }

bool IsWardingOffScrolls(const ClientBuilding& building) {
    return building.IsActive() && !building.IsDead() &&
           building.Prototype().Type == BuildingTypeEnum::MANA_TOWER && !building.IsDisabledBySabotageScroll;
}

float TowerProtectRadius(const ClientBattleSide& side) {
    return BattleMap3DUtils::LogicSizeToWorldSize(BattleInput::Current().Rules.TowerProtectRadii.at(side.Id));
}

bool IsCameraRotationAllowed() { return BattleInput::Current().DeviceQuality->CameraRotation.Value(); }

bool AreUnitsSentToAllyBuildings() {
    const BattleInput& input = BattleInput::Current();
    return input.Rules.IsBuilderByTap && input.Prefs->GetKey(PrefKeysB::MoveUnitsToAllyBuildings, false);
}

bool IsHotkeyPressed() { return UserInput::Current().IsDown(Key::Shift); }

}  // namespace zarn::view
