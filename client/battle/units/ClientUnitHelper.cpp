#include "client/battle/units/ClientUnitHelper.h"

#include <set>

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/ClientBattleMap.h"
#include "core/geometry/Util3d.h"
#include "platform/physics/Collider.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view::ClientUnitHelper {

namespace {

const WeaponType* FindBombardWeapon(const ClientUnit& unit) {
    if (!IsWater(unit.Prototype())) {
        for (const UnitStateType* state : {&unit.PrototypeState(), unit.PrototypeSecondState()}) {
            if (state && !state->Weapons.IsEmpty()) return state->Weapons[0].get();
        }
        return nullptr;
    }
    for (const Ref<UnitStateType>& state : unit.Prototype().States) {
        for (const Ref<WeaponType>& weapon : state->Weapons) {
            if (weapon->Type == ShellTypeEnum::BALL_BOMBARD ||
                weapon->Type == ShellTypeEnum::BALL_BOMBARD_PARABOLIC)
                return weapon.get();
        }
    }
    return nullptr;
}

/// Clouds, flyers and those who make way for others stray a little over the edge, whose height then counts.
Vector3 NearestOnMap(Vector3 position) {
    constexpr float kEdge = 0.01f;
    const ClientBattleMap& map = Entities().Map;
    return {std::clamp(position.x, kEdge, map.Width - kEdge), position.y,
            std::clamp(position.z, kEdge, map.Height - kEdge)};
}

}  // namespace

Placement CalculatePosition(const UnitType& type, const UnitStateType& state, Vector3 position) {
    constexpr float kTilt = 0.25f;
    const float altitude = BattleMap3DUtils::LogicSizeToWorldSize(state.Altitude);
    if (!IsTerrainFollowing(type, state)) return {.Position = {position.x, altitude, position.z}};

    const SurfaceRaycastHit ground = BattleSurfaceUtils::RaycastDownOnSurfaceFast(NearestOnMap(position));
    if (!ground.Collider) {
        HVLogger::Error("Unit was moved outside terrain");
        return {.Position = position};
    }
    return {.Position = {position.x, ground.Point.y + altitude, position.z},
            .Orientation =
                state.Vertical == 1 ? std::nullopt : std::optional(Mix(kUp, ground.Orientation, kTilt)),
            .SurfaceLayer = ground.Collider->Object().Layer};
}

float CalculateAltitude(Vector3 position, float altitude) {
    return std::max(BattleMap3DUtils::LogicSizeToWorldSize(altitude),
                    BattleSurfaceUtils::GetHeightOnSurfaceFast(position));
}

ClientUnit* FindCentralUnit(std::span<ClientUnit* const> units) {
    constexpr float kAsNear = 0.01f;
    std::vector<Vector3> places;
    for (const ClientUnit* unit : units) places.push_back(unit->Position());
    const Vector3 center = Bounds::Around(places).Center;

    ClientUnit* central = nullptr;
    float best = std::numeric_limits<float>::max();
    for (ClientUnit* unit : units) {
        const Vector2 offset = Util3d::Vector3To2(unit->Position() - center);
        const float distance = glm::dot(offset, offset);
        if (best - distance <= kAsNear) continue;
        best = distance;
        central = unit;
    }
    return central;
}

std::vector<ClientUnit*> SelectUnitsByRace(std::span<ClientUnit* const> units,
                                           std::span<const RaceEnum> races) {
    std::vector<ClientUnit*> selected;
    std::ranges::copy_if(units, std::back_inserter(selected), [&](const ClientUnit* unit) {
        return std::ranges::count(races, unit->Prototype().Race) > 0;
    });
    return selected;
}

bool IsSelectedGroopCanMoveWithSameSpeed(std::span<ClientUnit* const> selected) {
    std::set<const UnitType*> seen;
    const auto isFirstThatCan = [&](const ClientUnit* unit) {
        return seen.insert(&unit->Prototype()).second &&
               HasFlag(ClientUnitStateSpecType{unit->PrototypeState().Spec},
                       ClientUnitStateSpecType::SameSpeed);
    };
    return std::ranges::count_if(selected, isFirstThatCan) > 1;
}

const WeaponType* GetBombardWeaponType(const ClientUnit& unit) {
    if (!(unit.PrototypeState().Flags & UnitStateType::FLAG_GROUND_RADIUS)) return nullptr;
    const WeaponType* const weapon = FindBombardWeapon(unit);
    if (!weapon) {
        HVLogger::WarningFmt(
            "GetBombardWeaponType::Unit does not have bombard weapon (unitId={}, unitTypeId={})", unit.Id(),
            unit.Prototype().Id);
    }
    return weapon;
}

}  // namespace zarn::view::ClientUnitHelper
