#pragma once

namespace zarn::inline battle {

struct Battle;
struct Unit;

namespace StartMovingSystem {

/// Begins the next step of a unit whose path reserves nothing; false when it has to stay.
bool process(Battle& battle, Unit& un);

}  // namespace StartMovingSystem
}  // namespace zarn::inline battle
