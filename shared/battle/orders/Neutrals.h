#pragma once

// Neutral creatures sleep at their posts, chase who disturbs them, and go back.

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace UnitAct {

bool IsAsleep(const Unit& un);
/// `state` is one of UnitNeutral's.
void setNeutralAsleepState(const Battle& battle, Unit& un, int state);
void sendChaseUnitBack(Battle& battle, Unit& un, bool whileCalcPath);

}  // namespace UnitAct
}  // namespace zarn::inline battle
