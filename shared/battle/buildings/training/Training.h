#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct UnitType;

namespace BuildingAct {

/// Ticks for one unit, with haste.
int calcTimeTrain(const Battle& battle, const Building& bu, const UnitType& unType);
void processUnitTrain(Battle& battle, Building& bu);
/// Takes the first unit of the queue that the side can feed.
void startUnitTrain(Battle& battle, Building& bu);
/// Stops the unit in training and frees its food.
void clearUnitTrain(Battle& battle, Building& bu, bool backToQueue);
/// Tells the view too.
void ChangeFoodDemand(Battle& battle, BattleSide& side, int change);

/// Ticks that an altar takes for one unit.
int CalcUndeadRaiseTime(const Building& bu);
void processUndeadRaise(Battle& battle, Building& bu);
void logTrainUnitToHistory(Battle& battle, BattleSide& side, const UnitType& unitType);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
