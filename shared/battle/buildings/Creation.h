#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

enum class BuildingStateEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct BuildingPlan;
struct BuildingType;

namespace BuildingAct {

/// Puts a building on the map: a site for the state BUILDING, else a finished one of that level. Gives its
/// place in the side's Buildings, or -1 when the side has too many. `preId` is the view's request.
int createBuilding(Battle& battle, BattleSide& side, BuildingType& buType, int x, int y, int level, int angle,
                   BuildingStateEnum state, int base, bool deploy, int preId);
/// Gives a new plan or building its id, owner, type and place.
void Locate(Battle& battle, BuildingPlan& plan, BattleSide& side, BuildingType& buType, int x, int y,
            int angle, int base);
/// The list in which its side or the battle keeps buildings of its kind, if there is one.
List<Ref<Building>>* ListOfKind(Battle& battle, const Building& bu);
/// Changes the side's count of those levels of the building, which prerequisites go by.
void CountLevels(const Building& bu, int first, int last, int change);
/// The life of a fresh site.
int calcLifeInit(const BuildingType& buType);

/// All that follows from a building's having reached a level: the three below.
void calcAfterConstrParams(Battle& battle, Building& bu, int upgOld, int upgNew, bool isUpg);
/// Sets the level and counts it for the side's prerequisites.
void calcAfterConstrParams1(Battle& battle, Building& bu, int upgOld, int upgNew, bool isUpg);
void calcAuraAfterConstr(Battle& battle, Building& bu, int upgNew);
/// Works out the side's food and mana anew where they depend on the building.
void calcAfterConstrParams2(Battle& battle, Building& bu);

/// A cell of the building itself stands for the usual one in front of it.
void setRallyPoint(Battle& battle, Building& bu, int x, int y);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
