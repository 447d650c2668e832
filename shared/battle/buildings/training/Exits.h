#pragma once
#include <cstdint>

#include "platform/values/Containers.h"

// Units that leave a building through its exit cells. No rule starts that any more; a snapshot can bring it.

namespace zarn::inline battle {

struct Battle;
struct Building;
struct Unit;

namespace BuildingAct {

void processUnitMoveOut(Battle& battle, Building& bu);
/// Whether the unit can stand right on the exit.
bool verifyExit(Battle& battle, const Building& bu);
/// Drops the unit that was leaving.
void clearUnitMoveOut(Battle& battle, Building& bu);

/// Pushes resting units away from the exit.
void startDispersal(Battle& battle, Building& bu);
void checkDispersalCell(Battle& battle, Building& bu, int x, int y);
void giveDispersalTask(Battle& battle, Building& bu, Unit& un, int x, int y);
/// Turns pairs of x and y within a square of `w` cells.
Array<std::int8_t> transformExit(const Array<std::int8_t>& exit, int w, int angle);

}  // namespace BuildingAct
}  // namespace zarn::inline battle
