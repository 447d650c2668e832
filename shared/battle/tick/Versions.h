#pragma once
#include "shared/battle/tick/Battle.h"

// What changed from one version of the rules to the next. A battle is played by the rules of its own version,
// also when it is resumed or replayed, so both answers to each question stay in use.

namespace zarn::inline battle::Versions {

// The tick, sides and goals

// Map, paths and orders

// Units and combat

// Buildings, workers, powers and the arena

// Mission scripts

}  // namespace zarn::inline battle::Versions
