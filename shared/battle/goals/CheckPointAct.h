#pragma once
#include "platform/values/Containers.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct CheckPoint;
struct Unit;

namespace CheckPointAct {

/// `type` is a BonusChestTypeEnum, `occupation` an OccupationEnum; `jumps` has a markup by side id.
CheckPoint& createCheckPoint(Battle& battle, int x, int y, int type, int model, int occupation, int time,
                             int base, int unState, const Map<int, int>& jumps);

void processCheckPointVisible(Battle& battle);
void searchCheckPoints(Battle& battle);
void foundCheckPoint(Battle& battle, CheckPoint& point, const Unit& un);
void captureCheckPoints(Battle& battle);
/// The side takes it, with all that follows in the script.
void activateCheckPoint(Battle& battle, CheckPoint& point, BattleSide& side);
void removeCheckPoint(Battle& battle, CheckPoint& point, const BattleSide& side);

}  // namespace CheckPointAct

}  // namespace zarn::inline battle
