#pragma once
#include "platform/math/Math.h"

/// Chance for what is seen and heard. Nothing that a battle decides may use it: battles have their own. Main
/// thread only.
namespace zarn::Random {

/// From `min` to the number before `max`; `min` when there is none between.
int Range(int min, int max);
/// From `min` to `max`.
float Range(float min, float max);
/// Any direction, all as likely; its length is 1.
Vector3 Direction();

/// What follows is the same for the same seed.
void SetSeed(unsigned seed);

}  // namespace zarn::Random
