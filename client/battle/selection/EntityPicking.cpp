#include "client/art/Terrain.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/geometry/Util3d.h"
#include "platform/physics/Physics.h"

namespace zarn::view {

namespace {

using namespace LayerManager;

constexpr int LAYER_TREE = art::kTreeLayer;
constexpr int LAYER_SURFACE_AND_ENTITIES_MASK =
    kSurfaceMask | 1 << LAYER_UNIT | 1 << LAYER_BUILDING | 1 << LAYER_SHIP | 1 << LAYER_TREE;

enum Kind { OwnUnit, OtherUnit, OwnBuilding, OtherBuilding, OtherObject, Ground, KindCount };

/// Workers look for work, soldiers for enemies, and an empty hand for something to take.
std::array<Kind, KindCount> CurrentPreference() {
    if (PlayerSelection().SelectionType() != UnitSelectionType::Units)
        return {OwnUnit, OwnBuilding, OtherUnit, OtherBuilding, OtherObject, Ground};
    if (PlayerSelection().IsWorkersOnly())
        return {OtherObject, OwnUnit, OwnBuilding, OtherUnit, OtherBuilding, Ground};
    return {OtherUnit, OtherBuilding, OwnUnit, OwnBuilding, OtherObject, Ground};
}

ClientEntity& EntityOn(SceneObject& object) {
    if (auto* const entity = object.GetComponent<ClientEntity>()) return *entity;
    const std::string notFound = "Component ClientEntity is not found on the entity's scene object";
    std::string details = fmt::format("{} (name='{}')", notFound, object.Name);
    for (const Component* component : object.GetComponents<Component>())
        details +=
            fmt::format("\n{} {}", component->IsEnabled() ? "[X]" : "[  ]", component->ShortTypeName());
    HVLogger::Fail(details, notFound);
}

/// None for what cannot be clicked now.
std::optional<Kind> KindOf(const ClientEntity& entity) {
    using BattleEntityUtils::IsOwnSide;
    if (!entity.IsLivingEntity()) return {};
    if (const auto* const unit = dynamic_cast<const ClientUnit*>(&entity)) {
        if (!unit->IsCanSelectable()) return {};
        return IsOwnSide(unit->Side()) ? OwnUnit : OtherUnit;
    }
    if (const auto* const building = dynamic_cast<const ClientBuilding*>(&entity)) {
        if (!building->IsCanSelectable()) return {};
        return IsOwnSide(building->Side()) ? OwnBuilding : OtherBuilding;
    }
    return OtherObject;
}

std::optional<PickedEntity> PickBesideTheMap(const Ray& ray) {
    if (const std::optional<float> distance = Util3d::PlaneUp.Intersect(ray))
        return PickedEntity{nullptr, ray.At(*distance)};
    const std::string_view notFound = "TryGetEntity::Intersection point not found";
    HVLogger::Error(
        fmt::format("{} (ray=Origin: {}, Dir: {})", notFound, BattleMap3DUtils::VectorText(ray.Origin, 4),
                    BattleMap3DUtils::VectorText(ray.Direction, 4)),
        notFound);
    return {};
}

/// Of each kind the nearest may be meant.
std::optional<PickedEntity> PickByRay(const Ray& ray) {
    std::array<std::optional<PickedEntity>, KindCount> candidates;
    for (const RayHit& hit : CastRayAll(ray, LAYER_SURFACE_AND_ENTITIES_MASK)) {
        SceneObject& object = hit.Body->Object();
        ClientEntity* const entity = kSurfaceMask >> object.Layer & 1 ? nullptr : &EntityOn(object);
        const std::optional<Kind> kind = entity ? KindOf(*entity) : Ground;
        if (kind && !candidates[*kind]) candidates[*kind] = {entity, hit.Point};
    }
    for (const Kind kind : CurrentPreference()) {
        if (candidates[kind]) return candidates[kind];
    }
    return PickBesideTheMap(ray);
}

/// The nearest within the spot, but an aircraft before all others.
ClientUnit* PickBySpot(Vector2 position) {
    const float radius = Gestures().Settings.UnitSelectionSpotRadiusInPixels();
    ClientUnit* best = nullptr;
    std::pair<bool, float> bestRank;
    for (const auto& [id, side] : Entities().Sides) {
        for (ClientUnit* unit : side->Units()) {
            const float distance =
                glm::distance(position, EntitySelectionHelper::EntityPositionToScreenPoint(*unit));
            const std::pair rank(!ClientUnitHelper::IsAir(*unit), distance);
            if (distance > radius || (best && rank >= bestRank) || !unit->IsCanSelectable()) continue;
            best = unit;
            bestRank = rank;
        }
    }
    return best;
}

}  // namespace

std::optional<PickedEntity> EntitySelectionHelper::TryGetEntity(Vector2 gesturePosition) {
    if (ClientUnit* const unit = PickBySpot(gesturePosition)) return PickedEntity{unit, unit->Position()};
    return PickByRay(FieldCamera().CachedCamera().ScreenPointToRay(gesturePosition));
}

ClientEntity* EntitySelectionHelper::EntityAt(Vector2 point) {
    return TryGetEntity(point).value_or(PickedEntity()).Entity;
}

bool EntitySelectionHelper::IsAnyUnitAt(Vector2 point) {
    constexpr int kUnits = 1 << LAYER_UNIT | 1 << LAYER_SHIP;
    return PickBySpot(point) ||
           !CastRayAll(FieldCamera().CachedCamera().ScreenPointToRay(point), kUnits).empty();
}

ClientUnit* EntitySelectionHelper::GetUnitByPoint(Vector2 point) {
    auto* const unit = dynamic_cast<ClientUnit*>(EntityAt(point));
    return unit && BattleEntityUtils::IsOwnSide(unit->Side()) ? unit : nullptr;
}

Vector2 EntitySelectionHelper::EntityPositionToScreenPoint(const ClientUnit& unit) {
    return FieldCamera().CachedCamera().WorldToScreenPoint(unit.TargetPosition());
}

}  // namespace zarn::view
