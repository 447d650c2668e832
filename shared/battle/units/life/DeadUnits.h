#pragma once

namespace zarn::inline battle {

struct Battle;

// The cells that dead units had reserved are freed for many of them at once, since that takes a walk over the
// whole map.

namespace BattleAct {

void addToDeadUnits(Battle& battle, int id);
void clearDeadUnits(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle
