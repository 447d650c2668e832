#pragma once

namespace zarn::inline battle {

struct Battle;
struct Dynamic;

namespace ValidateCellSchedSystem {

/// Reports where the reservations disagree with each other or with what stands on the map, and then sets
/// Battle::PathSchedErrorWritten. It changes nothing else.
void process(Battle& battle);
/// Whether a worker has reserved the place of the building or gold mine at which it works.
bool isBuilderOverBuilding(const Dynamic& over, const Dynamic& beneath);

}  // namespace ValidateCellSchedSystem
}  // namespace zarn::inline battle
