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

[[noreturn]] void Refuse(std::string message);
[[noreturn]] void RefuseAsMissing(std::string_view list);

// "Invalid delay = -2"
void That(bool holds, std::string_view field, int value);
void NotNegative(std::string_view field, int value);
void Positive(std::string_view field, int value);
void ZeroOrOne(std::string_view field, int value);
void Percent(std::string_view field, int value);

// "Invalid (too few) x = -1", "Invalid (too much) x = 200"
void NotTooFew(std::string_view field, int value, int least = 0);
void Between(std::string_view field, int value, int least, int most);

// Places
void MapColumn(const Battle& battle, std::string_view field, int x);
void MapRow(const Battle& battle, std::string_view field, int y);
void Cell(const Battle& battle, int x, int y);
/// The upper left cell of something that has to lie on the map with all of its size.
void Corner(const Battle& battle, int x, int y, int w, int h);
void Size(int w, int h);
/// An area that is filled cell by cell.
void Field(const Battle& battle, int x, int y, int w, int h);
/// An area that begins on the map. It may reach beyond it, and may have no height.
void LooseArea(const Battle& battle, int x, int y, int w, int h);
/// Where a building of the type is to stand, and how it is turned.
void Site(const Battle& battle, const BuildingType& type, int x, int y, int degrees);
/// Of a building: quarter turns.
void Angle(int degrees);
/// Of a unit: eighths of a turn.
void Orient(int degrees);

// Types
void KnownUnitType(const Battle& battle, const BattleSide& side, int typeId);
const BuildingType& KnownBuildingType(const Battle& battle, const BattleSide& side, int typeId);
void BuildingLevel(const BuildingType& type, int level);
void KnownMineType(const Battle& battle, const BattleSide& side, int typeId);
/// The side that tutorials are for, whose types they name.
const BattleSide& Learner(const Battle& battle);

// Lists and names
template <class T>
void Filled(std::string_view list, const Array<T>& members) {
    if (members.IsEmpty()) RefuseAsMissing(list);
}
/// At least one set, and each of them sound.
void Troops(const Battle& battle, const BattleSide& side, const Array<Ref<GAIUnitSet>>& units);
void WidgetName(const Text& name);
/// No list of records has a gap, neither in this record nor in those that it holds.
void NoGaps(const HolmvikSerializable& record);

}  // namespace Check
}  // namespace zarn::inline script
