#include <boost/container/small_vector.hpp>
#include <span>

#include "shared/battle/buildings/Wall.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Fog.h"
#include "shared/battle/map/FogInfo.h"
#include "shared/battle/map/Geometry.h"
#include "shared/battle/map/Occupants.h"
#include "shared/battle/paths/Obstacles.h"
#include "shared/battle/paths/Path.h"
#include "shared/battle/paths/Steps.h"
#include "shared/battle/paths/search/Walker.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/tick/BattleUtils.h"
#include "shared/battle/tick/Versions.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/world/World.h"
#include "shared/script/commands/Execution.h"

namespace zarn::inline battle {

using namespace PathAct;

namespace {

constexpr int kNever = -1;

/// Puts the start of a stay off until it overlaps nobody else's.
class Wait {
 public:
    /// `penalty` is what a unit loses, once, by having to stop.
    Wait(Battle& battle, const Unit& un, int tick, int duration, int penalty)
        : m_battle(battle), m_un(un), m_tick(tick), m_duration(duration), m_penalty(penalty) {}

    int Tick() const { return m_tick; }
    /// Whether the last caravan unit in the way of this one heads for the same point.
    bool IsBehindOwnCaravan() const { return m_isBehindOwnCaravan; }
    std::span<const Unit* const> UnitsInTheWay() const { return {m_inTheWay.data(), m_inTheWay.size()}; }

    void ForSmallUnit(Place to, const BattleCellBasic& place) {
        if (place.Dynamic && !isDynamicPassable(m_battle, m_un, place.Dynamic.get(), to.X, to.Y, to.Cross)) {
            m_tick = kNever;
        } else if (place.CellSched && !m_un.PeasantWalkingThrough) {
            BehindReservations(place, true);
        }
    }

    /// Every wait for one place may have run into a reservation of another.
    void ForLargeUnit(Place to) {
        while (m_tick != kNever && (ForCells(to) || ForCorners(to))) {
        }
    }

 private:
    // These three say whether the tick has changed.

    bool ForCells(Place to) {
        const BattleMap& map = *m_battle.Map;
        for (int x = to.X - 1; x <= to.X + 1; ++x) {
            for (int y = to.Y - 1; y <= to.Y + 1; ++y) {
                if (!map.isCellWithinMap(x, y)) continue;
                const BattleCell& cell = map.cellAt(x, y);
                if (cell.Dynamic && !MayBeCovered(*cell.Dynamic, to.IsIn(x, y))) {
                    m_tick = kNever;
                    return true;
                }
                if (BehindReservations(cell, to.IsIn(x, y))) return true;
            }
        }
        return false;
    }

    bool ForCorners(Place to) {
        const BattleMap& map = *m_battle.Map;
        for (int x = to.X - 1; x <= to.X; ++x) {
            for (int y = to.Y - 1; y <= to.Y; ++y) {
                if (map.isCellWithinMap(x, y) && BehindReservations(map.placeAt(x, y, true), false))
                    return true;
            }
        }
        return false;
    }

    bool BehindReservations(const BattleCellBasic& place, bool mindsSkirts) {
        const int before = m_tick;
        for (const Reservation entry : Schedule(place)) {
            if (!entry.LastsUntil(m_tick)) continue;
            if (entry.From > m_tick + m_duration) break;
            if (BattleAct::compareDummyId(entry.Holder->Id, m_un.Id) ||
                (!mindsSkirts && isSkirt(*entry.Holder)))
                continue;

            NoteWhoIsInTheWay(*entry.Holder);
            if (entry.To == kWithoutEnd) {
                m_tick = kNever;
                break;
            }
            m_tick = std::max(entry.To + 1, m_tick + std::exchange(m_penalty, 0));
        }
        return m_tick != before;
    }

    bool MayBeCovered(const Dynamic& object, bool isCentre) const {
        return isPartOfUnit(object) ||
               (!isCentre && object.DynCategory == DynamicCategory::DYNAMIC_CATEGORY_BUILDING &&
                Versions::skirtsMayCoverBuildings(m_battle));
    }

    void NoteWhoIsInTheWay(Dynamic& holder) {
        Unit* other = isDummy(holder) ? nullptr : unitBehind(holder);
        if (!other) return;
        m_inTheWay.push_back(other);
        if (m_un.Caravan && other->Caravan) m_isBehindOwnCaravan = m_un.RoutePos == other->RoutePos;
    }

    Battle& m_battle;
    const Unit& m_un;
    int m_tick;
    int m_duration;
    int m_penalty;
    bool m_isBehindOwnCaravan = false;
    boost::container::small_vector<const Unit*, 16> m_inTheWay;
};

void MeasureStep(const Battle& battle, const Unit& un, PathUnitInfo& walker, Place to, int speed) {
    const int dx = to.X - walker.X;
    const int dy = to.Y - walker.Y;
    const auto measureFrom = [&](int offsetX, int offsetY) {
        walker.StepDuration = calcStepDuration(battle, dx, dy, offsetX, offsetY, to.Cross, speed);
        walker.StepOrient = calcStepOrient(battle.MiscData, dx, dy, offsetX, offsetY, to.Cross);
    };
    if (walker.FastResponseStage != FastResponse::NONE &&
        walker.FastResponseStage != FastResponse::INIT_STEP) {
        measureFrom(walker.Dx, walker.Dy);
    } else if (un.PeasantWalkingThrough) {
        measureFrom(CheckAndCalc::logicOf(0, walker.Cross), CheckAndCalc::logicOf(0, walker.Cross));
    } else {
        const int direction = getCellSwitchOrient(battle.MiscData, dx, dy, walker.Cross, to.Cross);
        walker.StepDuration = getStepTicks(battle, direction, speed, walker.Cross != to.Cross);
        walker.StepOrient = direction * 45;
    }
}

bool IsPastPatience(const PathUnitInfo& walker, const Unit& un) {
    return walker.StepTick == kNever ||
           (walker.StepWaitPeriod >= 0 && walker.StepDelay > walker.StepWaitPeriod * un.SpeedCurr);
}

/// Whether one of those in the way only stands because it has no path yet.
bool ExpectsWayToClear(const Unit& un, const Wait& wait) {
    if (un.WalkState != 0 || un.Task == TaskEnum::GOLD_RETURN || un.Task == TaskEnum::LUMBER_RETURN)
        return false;
    for (const Unit* other : wait.UnitsInTheWay()) {
        if (!other->HasPathLeft() && !other->IsWithinUndergo() && !other->IsAtObjCell() && !other->Moving)
            return true;
    }
    return false;
}

Obstacle BlockedIfKnown(const Battle& battle, const Unit& un, Place to) {
    const bool isKnown = FogAct::isOpen(un.FogInfo->Dark, to.X, to.Y) ||
                         (un.PeasantWalkingThrough && Versions::workersKnowUnexploredCells(battle));
    return isKnown ? kBlocked : kFree;
}

bool IsHiddenByFog(const Battle& battle, const Unit& un, Place to, const Dynamic& occupant) {
    return occupant.DynCategory != DynamicCategory::DYNAMIC_CATEGORY_WALL &&
           !FogAct::isOpen(un.FogInfo->Fog, to.X, to.Y) && isDynNonVisibleUnderFog(battle, occupant);
}

}  // namespace

Obstacle PathAct::askForCellTime(Battle& battle, const Unit& un, Place to) {
    PathUnitInfo& walker = *battle.Path->Pui;
    const BattleCellBasic& place = battle.Map->placeAt(to.X, to.Y, to.Cross);
    MeasureStep(battle, un, walker, to, walkerSpeed(walker, un, place));

    const int turning = calcRotateDelay(battle, un, walker.StepOrient);
    walker.StepTickIdeal = walker.Tick + turning;
    walker.StepDelay = 0;
    walker.StepObstacled = PathObstacled::OBSTACLED_NONE;
    walker.StepWall = nullptr;
    if (!isPassAllowed(un.UnType->States[0]->Pass, place)) {
        walker.StepTick = kNever;
        walker.StepObstacled = PathObstacled::OBSTACLED_STOP;
        return BlockedIfKnown(battle, un, to);
    }

    const bool mayHaveToStop = walker.Walk && turning == 0 && (place.CellSched || un.UnType->Skirted());
    const int penalty = mayHaveToStop ? calcBrakingTicks(walker, un) +
                                            calcRotateDuration(battle, un, walker.StepOrient - walker.Orient)
                                      : 0;
    Wait wait(battle, un, walker.StepTickIdeal, walker.StepDuration, penalty);
    Dynamic* occupant = place.Dynamic.get();
    if (un.UnType->Skirted()) {
        wait.ForLargeUnit(to);
    } else {
        wait.ForSmallUnit(to, place);
    }
    walker.StepTick = wait.Tick();
    if (walker.StepTick != kNever) walker.StepDelay = walker.StepTick - walker.StepTickIdeal;

    if (IsPastPatience(walker, un)) {
        const bool willClear = !wait.IsBehindOwnCaravan() && ExpectsWayToClear(un, wait);
        walker.StepObstacled = willClear ? PathObstacled::OBSTACLED_CANCEL : PathObstacled::OBSTACLED_STOP;
        if (willClear || wait.IsBehindOwnCaravan()) {
            walker.StepTick = walker.StepTickIdeal;
            return kFree;
        }
    }
    if (occupant && isWallToBreak(battle, un, *occupant)) {
        walker.StepWall = static_cast<Wall*>(occupant);
        walker.StepObstacled = PathObstacled::OBSTACLED_NONE;
    }
    if (walker.StepObstacled == PathObstacled::OBSTACLED_NONE) return kFree;
    return occupant && IsHiddenByFog(battle, un, to, *occupant) ? kFree : BlockedIfKnown(battle, un, to);
}

}  // namespace zarn::inline battle
