#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct BuildingType;
struct Counter;
struct Dynamic;
struct GatherArea;
struct UnitType;

// The counters of the mission script. `kind` is one of GAICommandCounter's, such as COUNTER_UN_LOSE.

namespace BattleAct {

/// Sets it, and moves the progress bar that shows it.
void counterSet(Battle& battle, Counter& counter, int value);
void counterInc(Battle& battle, Counter& counter, int value);

/// Adds one to each of the side's counters of that kind that counts such units.
void CountUnit(Battle& battle, BattleSide& side, int kind, const UnitType& type);
void CountBuilding(Battle& battle, BattleSide& side, int kind, const BuildingType& type);
/// As CountBuilding, for the kinds whose counters take either everything or just one subtype.
void CountSubtype(Battle& battle, BattleSide& side, int kind, int subtype);
/// Whether an object of that category and type passes a filter of Counter::Type and Subtype.
bool MatchesFilter(int filter, int subtype, int category, int typeId);

/// Counts the units in it anew.
void checkGatherArea(Battle& battle, GatherArea& gatherArea);

}  // namespace BattleAct

/// Keeps the counters that follow the life of units or buildings, in per cent.
namespace EntityCurrentLifeToCounterSystem {

void init(Battle& battle, BattleSide& side, Counter& counter);
/// After the life or the owner of an object has changed.
void process(Battle& battle, const Dynamic& dyn);

}  // namespace EntityCurrentLifeToCounterSystem

}  // namespace zarn::inline battle
