#include <glm/gtx/intersect.hpp>

#include "client/art/Terrain.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/geometry/Util3d.h"
#include "platform/physics/Physics.h"
#include "platform/render/Figure.h"

namespace zarn::view {

namespace {

using namespace LayerManager;

constexpr int LAYER_TREE = art::kTreeLayer;
constexpr int LAYER_ENTITIES_MASK = 1 << LAYER_UNIT | 1 << LAYER_BUILDING | 1 << LAYER_SHIP | 1 << LAYER_TREE;

enum Kind { OwnUnit, OtherUnit, OwnBuilding, OtherBuilding, OtherObject, KindCount };
using Preference = std::array<Kind, KindCount>;

/// Workers look for work, soldiers for enemies, and an empty hand for something to take.
Preference CurrentPreference() {
    if (PlayerSelection().SelectionType() != UnitSelectionType::Units)
        return {OwnUnit, OwnBuilding, OtherUnit, OtherBuilding, OtherObject};
    if (PlayerSelection().IsWorkersOnly())
        return {OtherObject, OwnUnit, OwnBuilding, OtherUnit, OtherBuilding};
    return {OtherUnit, OtherBuilding, OwnUnit, OwnBuilding, OtherObject};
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

bool IsOnGround(const ClientEntity* entity) {
    const auto* const unit = dynamic_cast<const ClientUnit*>(entity);
    return unit && !ClientUnitHelper::IsAirAndFlying(*unit);
}

/// Where a ray comes upon what is drawn of an object; unlimited if it passes by.
float DistanceToBody(const SceneObject& object, const Ray& ray) {
    float nearest = kUnlimited;
    const auto* const figure = object.GetComponentInChildren<Figure>();
    if (!figure || !figure->GetBuild().Shape) return nearest;
    const std::vector<Vector3> points = figure->VerticesInWorld();
    const std::vector<std::uint16_t>& triangles = figure->GetBuild().Shape->Triangles;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        const auto corner = [&](int index) { return points[triangles[i + index]]; };
        Vector2 place;
        float distance;
        if (glm::intersectRayTriangle(ray.Origin, ray.Direction, corner(0), corner(1), corner(2), place,
                                      distance))
            nearest = std::min(nearest, distance);
    }
    return nearest;
}

/// Whoever is seen there comes first. The boxes are wider than the bodies in them, and cover neighbours; of
/// those who are met by their boxes alone, the first is the one whose middle is nearest to the ray.
std::vector<RayHit> CastRayAtBodies(const Ray& ray, int layers) {
    std::vector<RayHit> hits = CastRayAll(ray, layers);
    for (RayHit& hit : hits) hit.Distance = DistanceToBody(hit.Body->Object(), ray);
    std::ranges::stable_sort(hits, {}, [&](const RayHit& hit) {
        const Vector3 middle = hit.Body->WorldBounds().Center;
        return std::pair(hit.Distance, glm::length(glm::cross(middle - ray.Origin, ray.Direction)));
    });
    return hits;
}

// Of each kind the nearest counts. A unit hides the units behind it, and the player's own hides all; a
// building hides those on the ground.
std::optional<PickedEntity> PickByRay(const Ray& ray) {
    std::array<std::optional<PickedEntity>, KindCount> nearest;
    for (const RayHit& hit : CastRayAtBodies(ray, LAYER_ENTITIES_MASK)) {
        ClientEntity* const entity = &EntityOn(hit.Body->Object());
        const std::optional<Kind> kind = KindOf(*entity);
        if (!kind || nearest[*kind] || (kind == OwnUnit && nearest[OtherUnit])) continue;
        if (IsOnGround(entity) && (nearest[OwnBuilding] || nearest[OtherBuilding])) continue;
        nearest[*kind] = {entity, hit.Point};
        if (kind == OwnUnit) break;
    }
    for (const Kind kind : CurrentPreference()) {
        if (nearest[kind]) return nearest[kind];
    }
    if (const std::optional<RayHit> ground = CastRay(ray, kSurfaceMask))
        return PickedEntity{nullptr, ground->Point};
    return PickBesideTheMap(ray);
}

bool HasBuildingBefore(const Ray& ray, Vector3 place) {
    return std::ranges::any_of(CastRayAll(ray, 1 << LAYER_BUILDING), [&](const RayHit& hit) {
        return DistanceToBody(hit.Body->Object(), ray) < glm::distance(ray.Origin, place);
    });
}

bool IsHiddenByBuilding(const ClientUnit& unit, const Camera& camera) {
    if (ClientUnitHelper::IsAirAndFlying(unit)) return false;
    const Vector3 middle =
        unit.GetTransform().TransformPoint(unit.Object().GetComponent<BoxCollider>()->Center);
    return HasBuildingBefore(camera.ScreenPointToRay(camera.WorldToScreenPoint(middle)), middle);
}

/// The spot lies at the feet. Where they are covered by somebody who stands before them, he was meant.
ClientUnit* FrontOf(ClientUnit* spotted, const Ray& ray,
                    const EntitySelectionHelper::ConditionSelectionDelegate& isMeant) {
    if (!IsOnGround(spotted)) return spotted;
    for (const RayHit& hit : CastRayAtBodies(ray, 1 << LAYER_UNIT | 1 << LAYER_SHIP)) {
        auto* const tapped = dynamic_cast<ClientUnit*>(&EntityOn(hit.Body->Object()));
        if (tapped && KindOf(*tapped) && IsOnGround(tapped) && isMeant(*tapped)) return tapped;
    }
    return spotted;
}

/// The nearest within the spot, but an aircraft before all others.
ClientUnit* PickBySpot(Vector2 position, const Camera& camera,
                       const EntitySelectionHelper::ConditionSelectionDelegate& isMeant) {
    const float radius = Gestures().Settings.UnitSelectionSpotRadiusInPixels();
    ClientUnit* best = nullptr;
    std::pair<bool, float> bestRank;
    for (const auto& [id, side] : Entities().Sides) {
        for (ClientUnit* unit : side->Units()) {
            const float distance =
                glm::distance(position, EntitySelectionHelper::EntityPositionToScreenPoint(camera, *unit));
            const std::pair rank(!ClientUnitHelper::IsAir(*unit), distance);
            if (distance > radius || (best && rank >= bestRank)) continue;
            if (!unit->IsCanSelectable() || !isMeant(*unit)) continue;
            best = unit;
            bestRank = rank;
        }
    }
    return best;
}

}  // namespace

void PressedPlace::Press(Vector2 point) {
    m_point = point;
    m_ground.reset();
    m_unit.reset();
    const std::optional<PickedEntity> picked = EntitySelectionHelper::TryGetEntity(point);
    if (picked && !picked->Entity) m_ground = picked->Point;
    if (picked && dynamic_cast<ClientUnit*>(picked->Entity)) m_unit = picked->Entity->EntityReference();
}

ClientUnit* PressedPlace::Unit() const {
    auto* const unit = m_unit ? static_cast<ClientUnit*>(m_unit->TryGetEntity()) : nullptr;
    return unit && unit->IsCanSelectable() ? unit : nullptr;
}

bool PressedPlace::WasUnitAt(Vector2 point) const {
    return Unit() && glm::distance(point, m_point) <= Gestures().Settings.UnitSelectionSpotRadiusInPixels();
}

std::optional<PickedEntity> PressedPlace::Pick() const {
    if (ClientUnit* const unit = Unit()) return PickedEntity{unit, unit->Position()};
    if (m_ground) return PickedEntity{nullptr, *m_ground};
    return EntitySelectionHelper::TryGetEntity(m_point);
}

std::optional<PickedEntity> EntitySelectionHelper::TryGetEntity(Vector2 gesturePosition) {
    const Camera& camera = FieldCamera().CachedCamera();
    const Ray ray = camera.ScreenPointToRay(gesturePosition);
    const auto isSeen = [&](const ClientUnit& unit) { return !IsHiddenByBuilding(unit, camera); };
    // Of those who stand behind a building, the spot reaches over its roof. Who taps there means the
    // building.
    const auto isSpotted = [&](const ClientUnit& unit) {
        return isSeen(unit) && (!IsOnGround(&unit) || !HasBuildingBefore(ray, unit.Position()));
    };
    ClientUnit* const spotted = PickBySpot(gesturePosition, camera, isSpotted);
    if (!spotted) return PickByRay(ray);
    // A comrade covers his comrades, and an enemy covers them if soldiers are selected.
    const Preference preference = CurrentPreference();
    const auto rank = [&](const ClientUnit& unit) { return std::ranges::find(preference, KindOf(unit)); };
    const auto mayCover = [&](const ClientUnit& unit) {
        return rank(unit) <= rank(*spotted) && isSeen(unit);
    };
    ClientUnit* const unit = FrontOf(spotted, ray, mayCover);
    return PickedEntity{unit, unit->Position()};
}

ClientEntity* EntitySelectionHelper::PickAmong(const std::function<bool(const ClientEntity&)>& isMeant,
                                               Vector2 point) {
    const Camera& camera = FieldCamera().CachedCamera();
    const Ray ray = camera.ScreenPointToRay(point);
    if (ClientUnit* const spotted = PickBySpot(point, camera, isMeant)) return FrontOf(spotted, ray, isMeant);
    for (const RayHit& hit : CastRayAtBodies(ray, LAYER_ENTITIES_MASK)) {
        ClientEntity& entity = EntityOn(hit.Body->Object());
        if (KindOf(entity) && isMeant(entity)) return &entity;
    }
    return nullptr;
}

ClientUnit* EntitySelectionHelper::GetUnitByPoint(Vector2 point) {
    auto* const unit = dynamic_cast<ClientUnit*>(TryGetEntity(point).value_or(PickedEntity()).Entity);
    return unit && BattleEntityUtils::IsOwnSide(unit->Side()) ? unit : nullptr;
}

Vector2 EntitySelectionHelper::EntityPositionToScreenPoint(const Camera& camera, const ClientEntity& entity) {
    return camera.WorldToScreenPoint(entity.Position());
}

}  // namespace zarn::view
