#include <array>

#include "platform/values/Integers.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Geometry.h"
#include "shared/battle/map/Searches.h"
#include "shared/battle/paths/Path.h"
#include "shared/battle/paths/Place.h"
#include "shared/battle/paths/Steps.h"
#include "shared/battle/paths/search/Route.h"
#include "shared/battle/paths/search/Walker.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/units/Unit.h"
#include "shared/script/commands/Execution.h"

namespace zarn::inline battle {

using namespace PathAct;

namespace {

constexpr int kDirections = 8;
constexpr int kLongestDetour = 128;
/// Squared: a worker that is nearer than a diagonal step looks for a place on its work.
constexpr int kNearItsWork = 19999;

int Turned(int direction, int eighths) { return (direction + eighths + kDirections) % kDirections; }

/// The offset to the place of the other layer that lies in that direction.
void setCrossSwitchCoord(int orient, bool crossTo, Coordinate& c) {
    constexpr std::array kToCellX{1, 1, 0, 0, 0, 0, 0, 1};
    constexpr std::array kToCellY{0, 1, 1, 1, 0, 0, 0, 0};
    constexpr std::array kToCrosscellX{0, 0, 0, -1, -1, -1, 0, 0};
    constexpr std::array kToCrosscellY{0, 0, 0, 0, 0, -1, -1, -1};
    c.X = (crossTo ? kToCrosscellX : kToCellX)[orient];
    c.Y = (crossTo ? kToCrosscellY : kToCellY)[orient];
    c.Crosscell = crossTo;
}

/// A guess, as the crow flies.
int TicksToGoal(const Battle& battle, const Unit& un, Place from, Goal goal) {
    return CheckAndCalc::calcDistance(battle, (goal.X - from.X) * 10, (goal.Y - from.Y) * 10) * un.SpeedCurr /
           10;
}

/// Draws one detour: it keeps turning away from the obstacle until the way is free, steps, and turns back
/// towards it.
class WallFollower {
 public:
    WallFollower(Battle& battle, const Unit& un, Goal goal, int side)
        : m_battle(battle),
          m_search(*battle.Path),
          m_walker(*m_search.Pui),
          m_un(un),
          m_goal(goal),
          m_detour(m_search, side),
          m_away(side == 1 ? 1 : -1) {}

    void Run() {
        Begin();
        while (!SwitchesOntoWork() && m_detour.Length() < kLongestDetour && FindsNextPlace() && StepsOn()) {
            m_direction = Turned(m_direction, -2 * m_away);
        }
        m_detour.EndTick() = m_walker.Tick;
    }

 private:
    void Begin() {
        m_walker.initGoAround();
        m_detour.Length() = 0;
        m_detour.WallPos() = -1;
        m_detour.Switch().GaPos = -1;
        m_detour.MoveHead(placeOf(m_walker));
        m_search.GoneAround[m_detour.Side() - 1] = 0;

        const Place obstacle = Route::Main(m_search).Step(m_search.ExitPos - 1);
        m_direction = getCellSwitchOrient(m_battle.MiscData, obstacle.X - m_walker.X, obstacle.Y - m_walker.Y,
                                          m_walker.Cross, obstacle.Cross);
    }

    bool SwitchesOntoWork() {
        if (m_un.PeasantWalkingThrough || !m_un.PeasantShallStepOnTargetCross()) return false;
        if (distanceToTarget(m_battle, m_un, m_detour.Head()) > kNearItsWork) return false;

        const std::optional<Place> onWork = findPeasantCrossOnObjToStepOn(m_battle, m_un, m_detour.Head());
        if (onWork) NoteSwitch(*onWork);
        return onWork.has_value();
    }

    /// Moves the head there.
    bool FindsNextPlace() {
        const Place here = m_detour.Head();
        for (int tried = 0; tried < kDirections; ++tried, m_direction = Turned(m_direction, m_away)) {
            const Coordinate step = getDirectionStep(m_battle, m_direction);
            const Place next = m_goal.Enter(here.X + step.X, here.Y + step.Y, here.Cross);
            const Obstacle obstacle = tryStep(m_battle, m_un, next);
            if (obstacle == kOffMap) return false;
            if (obstacle == kBlocked) {
                TrySwitch(here, next);
                continue;
            }
            if (EndsBefore(here, next)) return false;
            m_detour.MoveHead(next);
            return true;
        }
        return false;
    }

    /// It would go in a circle, or cut across the main route.
    bool EndsBefore(Place here, Place next) {
        const Place start = m_detour.Start();
        if (start.IsIn(here.X, here.Y) && findCellInGoAround(next)) return true;
        if (!IsDiagonal()) return false;

        const Coordinate step = getDirectionStep(m_battle, Turned(m_direction, m_away));
        const int x = here.X + step.X;
        const int y = here.Y + step.Y;
        return RejoinsAt(std::max(MarkOf({x, y, false}), MarkOf({x, y, true}))) ||
               (start.IsIn(x, y) && findCellInGoAround(next));
    }

    /// Takes the step to the head. False when the detour is complete.
    bool StepsOn() {
        const Place here = m_detour.Head();
        if (RejoinsAt(MarkOf(here))) return false;

        m_detour.Record(m_detour.Length()++, here, m_un);
        routeNextStep(m_battle, m_walker, here, kFree);
        if (distanceToTarget(m_battle, m_un, here) > m_un.Undergo) return true;
        if (m_un.PeasantWalkingThrough &&
            !CheckAndCalc::checkCellSchedIsFree(m_battle, m_un, here.X, here.Y, here.Cross))
            return true;

        Rejoin(Route::Main(m_search).Length() - 1);
        return false;
    }

    /// Between two obstacles that touch at a corner there may be room in the other layer.
    void TrySwitch(Place here, Place blocked) {
        if (!IsDiagonal() || m_detour.HasSwitch() || m_walker.CrossedAlready ||
            m_un.UnType->Cross != CrossEnum::YES)
            return;
        if (m_un.PeasantWalkingThrough && blocked.Cross) return;

        Coordinate& shift = *m_search.SwitchShift;
        setCrossSwitchCoord(m_direction, !blocked.Cross, shift);
        const Place between{here.X + shift.X, here.Y + shift.Y, shift.Crosscell};
        if (isStepClear(m_battle, m_un, between)) NoteSwitch(between);
    }

    void NoteSwitch(Place place) {
        PathGoAroundCrossSwitchInfo& change = m_detour.Switch();
        change.GaPos = m_detour.Length();
        change.SwitchX = place.X;
        change.SwitchY = place.Y;
        change.SwitchCross = place.Cross;
        change.Tick = m_walker.StepTick + TicksToGoal(m_battle, m_un, place, m_goal);
    }

    bool RejoinsAt(int mark) {
        if (mark >= 1) Rejoin(mark);
        return mark >= 1;
    }

    void Rejoin(int mainPos) {
        m_detour.Weight() = static_cast<std::int16_t>(mainPos);
        m_search.GoneAround[m_detour.Side() - 1] = 1;
    }

    bool findCellInGoAround(Place place) const {
        for (int pos = 0; pos < m_detour.Length(); ++pos) {
            if (m_detour.Step(pos) == place) return true;
        }
        return false;
    }

    int MarkOf(Place place) const {
        const BattleMap& map = *m_battle.Map;
        return map.isCellWithinMap(place.X, place.Y) ? map.placeAt(place.X, place.Y, place.Cross).Back : 0;
    }

    bool IsDiagonal() const { return m_direction % 2 == 1; }

    Battle& m_battle;
    Path& m_search;
    PathUnitInfo& m_walker;
    const Unit& m_un;
    const Goal m_goal;
    const Detour m_detour;
    const int m_away;  // the sense in which it turns from the obstacle
    int m_direction = 0;
};

/// Lets a detour end where the other does, so that their times can be compared.
void AddTicksTo(const Battle& battle, const Unit& un, const Detour& detour, Place end) {
    const Place last = detour.After(detour.Length());
    const int width = std::abs(last.X - end.X);
    const int height = std::abs(last.Y - end.Y);
    detour.EndTick() += std::min(width, height) * getStepTicks(battle, 1, un.SpeedCurr) +
                        std::abs(width - height) * getStepTicks(battle, 0, un.SpeedCurr);
}

/// Gives a detour without a switch a time to compare with that of the other's switch.
void GuessArrival(const Battle& battle, const Unit& un, const Detour& detour, Goal goal) {
    const int steps = detour.Length();
    const int tick = steps > 0 ? detour.TickOf(steps - 1) : battle.Path->Pui->TickGoaround;
    detour.Switch().Tick = tick + TicksToGoal(battle, un, detour.After(steps), goal);
}

}  // namespace

void PathAct::goAround(Battle& battle, const Unit& un, Goal goal) {
    WallFollower(battle, un, goal, 1).Run();
    WallFollower(battle, un, goal, 2).Run();

    const Detour one(*battle.Path, 1);
    const Detour other(*battle.Path, 2);
    if (one.Rejoined() && other.Rejoined()) {
        const Place farther = (one.Weight() > other.Weight() ? one : other).RejoinsAt();
        AddTicksTo(battle, un, one, farther);
        AddTicksTo(battle, un, other, farther);
    }
    if (one.HasSwitch() != other.HasSwitch()) {
        const Detour& plain = one.HasSwitch() ? other : one;
        if (plain.Rejoined()) GuessArrival(battle, un, plain, goal);
    }
    markMainRoute(battle, false);
}

Detour PathAct::getGoAroundBest(Battle& battle) {
    const Detour one(*battle.Path, 1);
    const Detour other(*battle.Path, 2);
    if (!one.HasSwitch() && !other.HasSwitch())
        return other.Rejoined() && (!one.Rejoined() || one.EndTick() >= other.EndTick()) ? other : one;
    if (!one.LeadsOn()) return other;
    return other.LeadsOn() && other.Switch().Tick < one.Switch().Tick ? other : one;
}

NearestApproach PathAct::checkUnluckyGoaround(Battle& battle, const Unit& un) {
    const std::array detours{Detour(*battle.Path, 1), Detour(*battle.Path, 2)};
    const Detour* nearestOn = &detours[0];
    int steps = 0;
    int least = distanceToTarget(battle, un, detours[0].Start());
    for (int pos = 0; pos < std::max(detours[0].Length(), detours[1].Length()); ++pos) {
        for (const Detour& detour : detours) {
            if (least <= un.Undergo || pos >= detour.Length()) continue;
            const int distance = distanceToTarget(battle, un, detour.Step(pos));
            if (distance >= least) continue;
            nearestOn = &detour;
            steps = pos + 1;
            least = distance;
        }
    }
    return {*nearestOn, steps, least <= un.Undergo};
}

int PathAct::findGoAroundFarPoint(const Battle& battle, const Detour& detour) {
    // The line from the start to where the detour rejoins: a x + b y + c = 0, with a or else b positive.
    const Place from = detour.Start();
    const Place to = detour.RejoinsAt();
    const int sign = from.Y < to.Y || (from.Y == to.Y && to.X < from.X) ? -1 : 1;
    const int a = sign * (from.Y - to.Y);
    const int b = sign * (to.X - from.X);
    const int c = sign * (from.X * to.Y - from.Y * to.X);

    const int orient = CheckAndCalc::calcOrient(battle.MiscData, to.X - from.X, to.Y - from.Y);
    const bool outsideIsPositive = (orient == 0 || orient > 180) == (detour.Side() == 1);
    int farPos = 0;
    int farthest = -1;
    for (int pos = 0; pos < detour.Length(); ++pos) {
        const int beside = a * detour.Step(pos).X + b * detour.Step(pos).Y + c;
        const int distance = Div(beside * beside * 100, a * a + b * b);
        if (beside == 0 || (beside > 0) != outsideIsPositive || distance <= farthest) continue;
        farPos = pos;
        farthest = distance;
    }
    const PathUnitInfo& walker = *battle.Path->Pui;
    return detour.Step(farPos).IsIn(walker.XSegment, walker.YSegment) ? -1 : farPos;
}

}  // namespace zarn::inline battle
