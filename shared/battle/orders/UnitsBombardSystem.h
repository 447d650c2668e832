#pragma once
#include "platform/values/Containers.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;

namespace UnitsBombardSystem {

/// Has the units with those ids fire at a point, in logic units, or as near to it as they can. Gives one of
/// AICommErrorCodes.
int process(Battle& battle, BattleSide& side, int x, int y, const Array<int>& units);

}  // namespace UnitsBombardSystem
}  // namespace zarn::inline battle
