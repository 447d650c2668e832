#pragma once
#include <optional>

#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
struct BattleAlliance;
struct BattleSide;
struct Building;
struct Coordinate;
struct Counter;
struct QuestDynamics;
struct Unit;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::inline script {

// What commands have in common when they run. A function that begins with "require" or "expect" writes to the
// log when the script has not kept to it.

// The log

/// A mistake of the script that its check could not see. `value` says what it is about.
void ReportFault(const Battle& battle, std::string_view fault, int value);
/// Logs what came of an order, one of AICommErrorCodes, unless it was carried out.
void ReportRefusal(const Battle& battle, int result);

// What is picked

/// Both are empty before the first pick. The dead stay in them.
const List<Ref<Unit>>& PickedUnits(const Battle& battle);
const List<Ref<Building>>& PickedBuildings(const Battle& battle);
Building* FirstPickedBuilding(const Battle& battle);
/// Absent when none is kept under that id.
const QuestDynamics* KeptSelection(const Battle& battle, int id);

bool RequireSelection(const Battle& battle);
bool ExpectUnits(const Battle& battle);
void ExpectNoUnits(const Battle& battle);
void ExpectNoBuildings(const Battle& battle);
/// False for more than one.
bool ExpectSingle(const Battle& battle, const List<Ref<Unit>>& units);
bool ExpectSingle(const Battle& battle, const List<Ref<Building>>& buildings);

// Places, which commands can pass to each other

/// A cell.
struct Place {
    int X{};
    int Y{};
};

/// The passed place while the script passes one, else the command's own. Absent when it has none to pass.
std::optional<Place> PassedPlaceOr(const Battle& battle, int x, int y);
/// As PassedPlaceOr, for a command that searches for room: it may be the one whose place is passed on.
std::optional<Place> StartOfSearch(const Battle& battle, int x, int y);
/// Keeps what such a search has found, if the script asks for that.
void PassOn(Battle& battle, const Ref<Coordinate>& place);
bool RequireOnMap(const Battle& battle, int x, int y, int w, int h);
/// The Pass of the cells for an OccupationEnum.
int GroundFor(int occupation);

/// From a cell's column or row to logic units. The way back is CheckAndCalc::CellOf.
constexpr int MiddleOf(int cell) { return cell * 100; }

// Sides and units

struct Riches {
    int Gold{};
    int Lumber{};
};

/// The battle's set with that id, if it has one.
Riches ResourceSetOr(const Battle& battle, int resourceSetId, Riches otherwise);
BattleAlliance& AllianceOf(const Battle& battle, const BattleSide& side);
Counter* RequireCounter(const Battle& battle, const BattleSide& side, int id);
/// A worker inside a gold mine or a site has to come out before it is sent elsewhere, or it would keep its
/// place there.
void CallOutside(Battle& battle, Unit& unit);

template <class Members>
Members AbsentWhenEmpty(const Members& members) {
    return members.IsEmpty() ? Members() : members;
}

}  // namespace zarn::inline script
