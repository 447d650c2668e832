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
void reportFault(const Battle& battle, std::string_view fault, int value);
/// Logs what came of an order, one of AICommErrorCodes, unless it was carried out.
void reportRefusal(const Battle& battle, int result);

// What is picked

/// Both are empty before the first pick. The dead stay in them.
const List<Ref<Unit>>& pickedUnits(const Battle& battle);
const List<Ref<Building>>& pickedBuildings(const Battle& battle);
Building* firstPickedBuilding(const Battle& battle);
/// Absent when none is kept under that id.
const QuestDynamics* keptSelection(const Battle& battle, int id);

bool requireSelection(const Battle& battle);
bool expectUnits(const Battle& battle);
void expectNoUnits(const Battle& battle);
void expectNoBuildings(const Battle& battle);
/// False for more than one.
bool expectSingle(const Battle& battle, const List<Ref<Unit>>& units);
bool expectSingle(const Battle& battle, const List<Ref<Building>>& buildings);

// Places, which commands can pass to each other

/// A cell.
struct Place {
    int X{};
    int Y{};
};

/// The passed place while the script passes one, else the command's own. Absent when it has none to pass.
std::optional<Place> passedPlaceOr(const Battle& battle, int x, int y);
/// As passedPlaceOr, for a command that searches for room: it may be the one whose place is passed on.
std::optional<Place> startOfSearch(const Battle& battle, int x, int y);
/// Keeps what such a search has found, if the script asks for that.
void passOn(Battle& battle, const Ref<Coordinate>& place);
bool requireOnMap(const Battle& battle, int x, int y, int w, int h);
/// The Pass of the cells for an OccupationEnum.
int groundFor(int occupation);

/// From a cell's column or row to logic units, and back.
constexpr int middleOf(int cell) { return cell * 100; }
constexpr int cellOf(int logicUnits) { return (logicUnits + 50) / 100; }

// Sides and units

struct Riches {
    int Gold{};
    int Lumber{};
};

/// The battle's set with that id, if it has one.
Riches resourceSetOr(const Battle& battle, int resourceSetId, Riches otherwise);
BattleAlliance& allianceOf(const Battle& battle, const BattleSide& side);
Counter* requireCounter(const Battle& battle, const BattleSide& side, int id);
/// A worker inside a gold mine or a site has to come out before it is sent elsewhere, or it would keep its
/// place there.
void callOutside(Battle& battle, Unit& unit);

template <class Members>
Members absentWhenEmpty(const Members& members) {
    return members.IsEmpty() ? Members() : members;
}

}  // namespace zarn::inline script
