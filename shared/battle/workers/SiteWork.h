#pragma once

// A worker at a building that it builds, upgrades or repairs.

namespace zarn::inline battle {

enum class TaskEnum : int;
struct Battle;
struct Building;
struct PeasantInfo;
struct Unit;

namespace UnitAct {
/// Takes up the work at its target, or stops where another has.
void ThinkConstructing(Battle& battle, Unit& un);
void startConstructing(Battle& battle, Unit& un);
void processConstructing(Battle& battle, Unit& un);
void peasantLeftConstructingOnHisOwn(Battle& battle, Unit& un, Building& bu);
/// Who has built a storage goes harvesting from there.
void peasantAfterConstructionHarvest(Battle& battle, Unit& un, PeasantInfo& peasant, Building& bu,
                                     bool wasConstructing);
}  // namespace UnitAct

namespace BuildingAct {
/// Whether a living one of its builders has that task.
bool HasBuilderAt(const Building& bu, TaskEnum task);
bool checkConstructionSlotAvailable(const Battle& battle, const Building& bu);
/// As checkConstructionSlotAvailable, for the repair of the worker's target.
bool checkRepairSlotAvailable(Battle& battle, Unit& un);
}  // namespace BuildingAct

}  // namespace zarn::inline battle
