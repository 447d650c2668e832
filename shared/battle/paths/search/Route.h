#pragma once
#include <optional>

#include "shared/battle/paths/search/Walker.h"

// The pieces of which the search makes a path.

namespace zarn::inline battle::PathAct {

inline Place PlaceOnPath(const PathCoordInfo& path, int pos) {
    return {path.Pathe[0][pos], path.Pathe[1][pos], path.Cross[pos]};
}
using battle::PlaceOnPath;

/// Where a route is to end.
struct Goal {
    int X;
    int Y;
    int DestCross = PathDestCrossFlags::DEST_ANY;

    /// A route stays in its layer, except for a last step to a goal that asks for the other.
    Place Enter(int x, int y, bool cross) const {
        const bool decides = DestCross != PathDestCrossFlags::DEST_ANY && x == X && y == Y;
        return {x, y, decides ? DestCross == PathDestCrossFlags::DEST_CROSS_ONLY : cross};
    }
};

/// One of the three routes that the battle's Path holds.
class Route {
 public:
    Route(Path& search, int slot) : m_search(search), m_slot(slot) {}
    /// The best straight one.
    static Route Main(Path& search) { return {search, search.CurrRoute[0]}; }

    std::int16_t& Length() const { return m_search.RouteLength[m_slot]; }
    std::int16_t& Weight() const { return m_search.RouteWeight[m_slot]; }
    std::int16_t& WallPos() const { return m_search.RouteWallPos[m_slot]; }
    int& EndTick() const { return m_search.RouteTick[m_slot]; }

    Place Step(int pos) const {
        return {m_search.RoutesX[m_slot][pos], m_search.RoutesY[m_slot][pos],
                m_search.RoutesCross[m_slot][pos]};
    }
    int TickOf(int pos) const { return m_search.RoutesTick[m_slot][pos]; }
    int DelayOf(int pos) const { return m_search.RoutesDelay[m_slot][pos]; }
    std::int8_t ObstacleOf(int pos) const { return m_search.RoutesObstacle[m_slot][pos]; }
    /// Notes where the drawing has come to.
    void MoveHead(Place place) const;

 protected:
    Path& m_search;

 private:
    friend class RoutePen;

    int m_slot;
};

/// Writes the steps of a route down, with what the walker has found out about them.
class RoutePen {
 public:
    /// Throws unless the route has room for that many steps.
    RoutePen(const Route& route, const Unit& un, int steps);

    void Record(int pos, Place place) const {
        m_x[pos] = static_cast<std::int16_t>(place.X);
        m_y[pos] = static_cast<std::int16_t>(place.Y);
        m_cross[pos] = place.Cross;
        m_tick[pos] = m_pui.StepTick;
        m_delay[pos] = m_pui.StepDelay;
        m_obstacle[pos] = m_pui.StepObstacled;
        if (m_pui.StepWall && m_wallPos < 0 && !m_un.Helicopter()) m_wallPos = static_cast<std::int16_t>(pos);
    }

 private:
    const PathUnitInfo& m_pui;
    const Unit& m_un;
    std::int16_t& m_wallPos;
    std::int16_t* m_x;
    std::int16_t* m_y;
    bool* m_cross;
    int* m_tick;
    int* m_delay;
    std::int8_t* m_obstacle;
};

/// A way along an obstacle: side 1 has it on the one hand, side 2 on the other.
class Detour : public Route {
 public:
    Detour(Path& search, int side) : Route(search, search.CurrRoute[side]), m_side(side) {}

    int Side() const { return m_side; }
    /// Whether it is back on the main route, or near enough to the target.
    bool Rejoined() const { return m_search.GoneAround[m_side - 1] != 0; }
    Place RejoinsAt() const { return Main(m_search).Step(Weight()); }
    /// A change between cells and crosscells that gets past the obstacle.
    PathGoAroundCrossSwitchInfo& Switch() const { return *m_search.GoAroundCrosses[m_side - 1]; }
    bool HasSwitch() const { return Switch().GaPos >= 0; }
    bool LeadsOn() const { return Rejoined() || HasSwitch(); }

    /// The last free place before the obstacle.
    Place Start() const {
        return {m_search.Pui->XGoaround, m_search.Pui->YGoaround, m_search.Pui->CrossGoaround};
    }
    /// Where the unit is after that many steps.
    Place After(int steps) const { return steps > 0 ? Step(steps - 1) : Start(); }

 private:
    int m_side;
};

/// Squared, from a place to what the unit heads for.
int DistanceToTarget(const Battle& battle, const Unit& un, Place place);

// Straight routes

/// Draws the three straight routes and walks the best. True when that is blocked: goAround has to follow,
/// unless the path has ended meanwhile. With `saveRoute` its free part is appended to the path.
bool prepareRoute(Battle& battle, const Unit& un, Place start, Goal goal, bool saveRoute);
/// Gives the places of the main route behind the obstacle their numbers, or takes those away again.
void MarkMainRoute(Battle& battle, bool isMarked);

// Detours

/// Draws both.
void goAround(Battle& battle, const Unit& un, Goal goal);
Detour getGoAroundBest(Battle& battle);
/// For detours that lead nowhere: the place that comes nearest to the target.
struct NearestApproach {
    Detour On;
    int Steps;  // 0 when none is nearer than the start
    bool IsNearEnough;
};
NearestApproach checkUnluckyGoaround(Battle& battle, const Unit& un);
/// The step at which a detour is farthest out; -1 when that is where the segment began.
int findGoAroundFarPoint(const Battle& battle, const Detour& detour);
/// A free crosscell on the outline of what a worker has to step onto.
std::optional<Place> findPeasantCrossOnObjToStepOn(Battle& battle, const Unit& un, Place from);

// The path, Path::PathCurr

/// Appends the first steps of a route, up to one that is blocked.
void copyPathSegment(Battle& battle, const Route& route, int len);
/// Appends a way to the goal, around what is in between. `endSwitch` is a cell whose place in the other layer
/// follows the goal.
void calcPath(Battle& battle, const Unit& un, Place start, Goal goal, bool stopOnSwitch = false,
              std::optional<Place> endSwitch = std::nullopt);
/// Makes the whole path, with the patience and the attitude to walls that are set.
void calcOptimizedPathSingle(Battle& battle, const Unit& un, Goal goal);
/// Makes the candidates and leaves the best; false when there is none to take. A unit whose best way leads
/// through a wall attacks that.
bool FindPath(Battle& battle, Unit& un, Goal goal);
/// What is left to go from a cell.
int CellsFromGoalCell(const Battle& battle, const Unit& un, int x, int y);

}  // namespace zarn::inline battle::PathAct
