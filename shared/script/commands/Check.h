#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
struct BuildingType;
}  // namespace zarn::inline battle

namespace zarn::inline script {

struct GAIUnitSet;

/// What the fields of commands have to be. Each check throws HolmvikGAIException when it fails.
namespace Check {

[[noreturn]] void refuse(std::string message);
[[noreturn]] void refuseAsMissing(std::string_view list);

// "Invalid delay = -2"
void that(bool holds, std::string_view field, int value);
void notNegative(std::string_view field, int value);
void positive(std::string_view field, int value);
void zeroOrOne(std::string_view field, int value);
void percent(std::string_view field, int value);

// "Invalid (too few) x = -1", "Invalid (too much) x = 200"
void notTooFew(std::string_view field, int value, int least = 0);
void between(std::string_view field, int value, int least, int most);

// Places
void column(const Battle& battle, std::string_view field, int x);
void row(const Battle& battle, std::string_view field, int y);
void cell(const Battle& battle, int x, int y);
/// The upper left cell of something that has to lie on the map with all of its size.
void corner(const Battle& battle, int x, int y, int w, int h);
void size(int w, int h);
/// An area that is filled cell by cell.
void field(const Battle& battle, int x, int y, int w, int h);
/// An area that begins on the map. It may reach beyond it, and may have no height.
void looseArea(const Battle& battle, int x, int y, int w, int h);
/// Where a building of the type is to stand, and how it is turned.
void site(const Battle& battle, const BuildingType& type, int x, int y, int degrees);
/// Of a building: quarter turns.
void angle(int degrees);
/// Of a unit: eighths of a turn.
void orient(int degrees);

// Types
void unitType(const Battle& battle, const BattleSide& side, int typeId);
const BuildingType& buildingType(const Battle& battle, const BattleSide& side, int typeId);
void buildingLevel(const BuildingType& type, int level);
void mineType(const Battle& battle, const BattleSide& side, int typeId);
/// The side that tutorials are for, whose types they name.
const BattleSide& learner(const Battle& battle);

// Lists and names
template <class T>
void filled(std::string_view list, const Array<T>& members) {
    if (members.IsEmpty()) refuseAsMissing(list);
}
/// At least one set, and each of them sound.
void troops(const Battle& battle, const BattleSide& side, const Array<Ref<GAIUnitSet>>& units);
void widgetName(const Text& name);
/// No list of records has a gap, neither in this record nor in those that it holds.
void noGaps(const HolmvikSerializable& record);

}  // namespace Check
}  // namespace zarn::inline script
