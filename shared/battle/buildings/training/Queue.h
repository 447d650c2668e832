#pragma once

// What waits for its training, and in which of a side's barracks.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct UnitType;

namespace BuildingAct {

void addToQueue(Battle& battle, Building& bu, UnitType& unType, int count, bool atBeginning);
/// Gives how many it took out. The unit in training goes only when none of its type waits.
int removeFromQueue(Battle& battle, Building& bu, UnitType& unType, int count);

bool LevelTrainsUnit(const Building& bu, int unTypeId);
/// As LevelTrainsUnit, and it is no site any more.
bool canBarracksProduceUnit(const Building& bu, const UnitType& unType);
/// An estimate of the ticks until its queue is done.
int calcBarracksTrainTime(const Battle& battle, const Building& bu);
/// The least busy one; `base` below 0 stands for any.
Building* findBarracksToBuy(const Battle& battle, const BattleSide& side, const UnitType& unType, int base);
Building* findBarracksToCancel(const Battle& battle, const BattleSide& side, const UnitType& unType);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
