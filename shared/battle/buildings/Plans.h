#pragma once

// A building that is ordered is a plan until a worker reaches its place.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct BuildingPlan;
struct BuildingType;
struct Unit;

namespace BuildingAct {

BuildingPlan* createBuildingPlan(Battle& battle, BattleSide& side, BuildingType& buType, int x, int y,
                                 int angle, int base);
/// False when its side does not have the plan any more.
bool removeBuildingPlan(Battle& battle, BuildingPlan& plan, bool manually);
/// Removes it, gives its price back and stops its workers.
bool cancelBuildingPlan(Battle& battle, BuildingPlan& plan, bool manually);
/// What the side's next building of the type costs, in percent of the list price.
int calcBuildingCostMultiplier(const BattleSide& side, const BuildingType& buType);
/// The same for whoever has so many of them, plans included, and that discount by talents.
int CostPercentOfNext(const BuildingType& buType, int count, int discount);
/// Turns the plan into a site. Where something is in the way, it cancels the plan and gives none.
Building* tryStartBuildingPlanConstruction(Battle& battle, BuildingPlan& plan, Unit& peasant);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
