/*
 * All draws share one generator, seeded by the system at its first use, so after SetSeed the
 * results repeat only if the same calls follow in the same order.
 */
#include "platform/math/Random.h"

#include <random>

namespace zarn::Random {
namespace {

std::minstd_rand& Generator() {
    static std::minstd_rand generator(std::random_device{}());
    return generator;
}

}  // namespace

int Range(int min, int max) {
    // The distribution includes both its ends, hence max - 1: 0 and 3 give 0, 1 or 2.
    return max > min ? std::uniform_int_distribution<int>(min, max - 1)(Generator()) : min;
}

float Range(float min, float max) {
    return std::lerp(min, max, std::generate_canonical<float, 24>(Generator()));
}

Vector3 Direction() {
    // Equal slices of a sphere's height have equal areas, so an even z favours no direction.
    const float z = Range(-1.0f, 1.0f), angle = Range(0.0f, 2 * std::numbers::pi_v<float>);
    const float aside = std::sqrt(1 - z * z);
    return {aside * std::cos(angle), aside * std::sin(angle), z};
}

void SetSeed(unsigned seed) { Generator().seed(seed); }

}  // namespace zarn::Random
