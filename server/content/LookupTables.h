#pragma once
#include <cstdint>

#include "platform/values/Containers.h"

// The tables with which a battle computes in whole numbers. They travel with it, so the peers need not agree
// on how a cosine is rounded. BattleConstants names the rows.

namespace zarn::server {

/// Directions, distances, the ticks of steps and the angle functions. Rows that no rule reads are empty.
const Grid<std::int8_t>& MiscData();

/// The random numbers, none of them negative. They are the same in all battles; a seed says where one begins.
const Grid<int>& MintData();

}  // namespace zarn::server
