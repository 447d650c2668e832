/*
 * Turns taps on the battlefield into the order chosen beforehand. The patrol handler keeps state
 * between taps, since a route needs two points; the others deal with a click at once in
 * OnBattleMapClick. All but bombarding then call ActivateLayoutBySelection, while bombarding stays
 * active for the next tap. The place of that call matters: what OnStop reads must be set before
 * it, and what OnStop resets must be used before it.
 */
#include "client/battle/input/handlers/OrderTargeting.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/entities/CollectionUtils.h"
#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/gestures/GestureManager.h"
#include "client/battle/input/handlers/AICommandVisualizerHelper.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/map/ClientBattleMap.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/phone/Vibro.h"
#include "platform/physics/Physics.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

using namespace BattleMap3DUtils;
using Bombard = GHUnitBombardTargeting;

/// How far from the point a shell may land and hurt, after so many cells.
float CalcRadius(float distance, const WeaponType& weapon) {
    // Beyond the weapon's range the spread grows no further, so ShowImpacts may pass the full
    // distance even for a unit that falls short.
    const float flight = std::min(distance, LogicSizeToWorldSize(weapon.DistanceOriginal));
    const float radius =
        LogicSizeToWorldSize(flight * weapon.AccuracyStatic / 10 + weapon.ExplosionRadius * 0.5f);
    return std::clamp(radius, Bombard::WEAPON_RADIUS_MIN, Bombard::WEAPON_RADIUS_MAX);
}

// One mark at the target stands for the units that reach it or are free to come nearer, and takes
// the widest spread among them. A unit in its special mode that is out of range gets its own mark,
// or none if it falls short by more than kShortfallShown.
void ShowImpacts(UnitSpan units, Vector3 target) {
    constexpr float kShortfallShown = 2;  // cells
    OrderMarks().Clear();
    float commonRadius = 0;
    for (const ClientUnit* unit : units) {
        const WeaponType* const weapon = ClientUnitHelper::GetBombardWeaponType(*unit);
        if (!weapon) {
            commonRadius = std::max(commonRadius, Bombard::WEAPON_RADIUS_MIN);
            continue;
        }
        const Vector3 offset = (target - unit->Position()) * Vector3(1, 0, 1);
        const float distance = glm::length(offset), range = LogicSizeToWorldSize(weapon->DistanceOriginal);
        // A target right at the unit has distance 0 and is dealt with here, before the division by
        // distance below.
        if (distance <= range || !unit->IsInUserSpecialMode()) {
            commonRadius = std::max(commonRadius, CalcRadius(distance, *weapon));
        } else if (distance <= range + kShortfallShown) {
            // One that is dug in does not come nearer: it fires as far as it can.
            const Vector3 farthest =
                BattleSurfaceUtils::GetPointOnSurfaceFast(unit->Position() + offset * (range / distance));
            // With a range of 10 and a target 11 away, the offset is scaled by 10/11 and the mark
            // lies 10 from the unit; at 12.5 away there is none.
            OrderMarks().AddFlash(farthest, 2 * CalcRadius(distance, *weapon), Mark::Attack);
        }
    }
    if (commonRadius > 0) OrderMarks().AddFlash(target, 2 * commonRadius, Mark::Attack);
}

// Bare ground (a null entity), a bonus box and a unit or building that is not hostile all end in
// the assault move to the point.
void AssaultOn(ClientEntity* entity, Vector3 point) {
    using namespace AICommandVisualizerHelper;
    using BattleEntityUtils::IsHostileForUs;
    auto* const unit = dynamic_cast<ClientUnit*>(entity);
    auto* const building = dynamic_cast<ClientBuilding*>(entity);
    if (unit && IsHostileForUs(unit->Side())) return SendSelectedUnitsAttackToUnit(*unit, point);
    if (building && IsHostileForUs(building->Side()))
        return SendSelectedUnitsAttackToBuilding(*building, point);
    if (entity && !unit && !building && !dynamic_cast<ClientBonusBox*>(entity))
        throw ArgumentException(fmt::format("Unexpected class of clicked entity ({})", entity->ToString()));
    SendSelectedUnitsMove(UnitMoveStyle::Assault, point);
}

}  // namespace

// One shared bit is enough: a Spec of 6 passes for 2 or 3, but not for 1. The filter works on a
// copy, so the selection stays as it is.
std::vector<ClientUnit*> SelectedUnitsThatCan(int specType) {
    std::vector<ClientUnit*> units = PlayerSelection().SelectedUnits();
    std::erase_if(units,
                  [=](const ClientUnit* unit) { return (unit->PrototypeState().Spec & specType) == 0; });
    return units;
}

void GHUnitPatrolTargeting::OnStart() {
    GHAbstractCameraControl::OnStart();
    m_fingerId = kNoFinger;
    m_startPointOnTerrain.reset();
    m_routeIsSet = false;
    // OnStop may have left the last route on view for two seconds; it must not mix with the new
    // points.
    m_route.Clear();
}

void GHUnitPatrolTargeting::OnStop() {
    constexpr Seconds kRouteShown{2};
    m_routeIsSet ? m_route.ClearAfter(kRouteShown) : m_route.Clear();
    GHAbstractCameraControl::OnStop();
}

void GHUnitPatrolTargeting::OnShortTapBegan(const Gesture& gesture) {
    if (Gestures().FingerCount() > 1) return GHAbstractCameraControl::OnShortTapBegan(gesture);
    m_fingerId = gesture.FingerId;
}

void GHUnitPatrolTargeting::OnTapDrag(const Gesture& gesture) {
    GHAbstractCameraControl::OnTapDrag(gesture);
    // A drag by any finger gives up the pending tap, so moving the camera sets no point when the
    // finger lifts.
    m_fingerId = kNoFinger;
}

void GHUnitPatrolTargeting::OnTapEnded(const Gesture& gesture) {
    GHAbstractCameraControl::OnTapEnded(gesture);
    // The second tap of a quick pair is dropped, so a double tap cannot set both ends.
    if (gesture.FingerId != m_fingerId || gesture.TapCount > 1 || !gesture.IsTap()) return;
    Sounds().RaiseCommonEvent(SoundEventType::UICorePatrolPointsSet);
    SetPoint(GroundUnder(gesture.Position));
}

void GHUnitPatrolTargeting::CancelPatrolMode() {
    m_routeIsSet = false;
    m_route.Clear();
    Dispatcher().ActivateLayoutBySelection();
}

void GHUnitPatrolTargeting::SetPoint(Vector3 point) {
    if (!m_startPointOnTerrain) {
        m_startPointOnTerrain = point;
        return m_route.AddPoint(point, Mark::Patrol);
    }
    const Point2I start = CellNearest(*m_startPointOnTerrain), end = CellNearest(point);
    // The start is kept, so a later tap on another cell can still finish the route.
    if (start == end) return;
    m_route.AddPoint(point, Mark::Patrol);
    m_route.AddLine(*m_startPointOnTerrain, point, Mark::Patrol);
    // Must precede the layout change, since OnStop reads it to decide whether the route stays
    // visible.
    m_routeIsSet = true;
    BattleHud().CountStatistic("UIPatrolTap");
    Dispatcher().ActivateLayoutBySelection();
    AICommandVisualizerHelper::SendSelectedUnitsPatrolTargeting(start, end);
}

void GHUnitBombardTargeting::OnBattleMapClick(const Gesture& gesture) {
    const std::optional<RayHit> hit =
        CastRay(FieldCamera().CachedCamera().ScreenPointToRay(gesture.Position), LayerManager::kSurfaceMask);
    // A tap that misses the surface sends no order and leaves the earlier marks alone.
    if (!hit) return Vibro::Event(VibroEventType::NotifyError);
    const std::vector<ClientUnit*> units = SelectedUnitsThatCan(UnitStateSpecType::SPEC_BOMBARD);
    AICommandHelper::SendUnitsBombard(CollectionUtils::GetEntityIdsByEntityList(units),
                                      LogicPointNearest(hit->Point));
    ShowImpacts(units, hit->Point);
}

void GHUnitForcedMoveTargeting::OnBattleMapClick(const Gesture& gesture) {
    const std::optional<PickedEntity> picked = EntitySelectionHelper::TryGetEntity(gesture.OriginalPosition);
    if (!picked) return;
    Dispatcher().ActivateLayoutBySelection();
    AssaultOn(picked->Entity, picked->Point);
}

// The marker is sent before the layout changes, because OnStop sets m_markerTypeId back to -1 and
// that would be sent instead.
void GHMarkerPointSet::OnBattleMapClick(const Gesture& gesture) {
    AICommandHelper::SendMarkerPointSet(m_markerTypeId,
                                        WorldPointToLogicPoint(GroundUnder(gesture.Position)));
    Dispatcher().ActivateLayoutBySelection();
}

void GHMarkerPointSet::OnStop() {
    GHAbstractClickHandler::OnStop();
    m_markerTypeId = -1;
}

void GHUnitSet::OnBattleMapClick(const Gesture& gesture) {
    const Point2I cell = CellNearest(GroundUnder(gesture.Position));
    Dispatcher().ActivateLayoutBySelection();
    HVLogger::DebugFmt("GHUnitSet::cell=({}, {}), m_deckPost={}", cell.X, cell.Y, m_deckPos);
}

}  // namespace zarn::view
