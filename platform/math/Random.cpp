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
    return max > min ? std::uniform_int_distribution<int>(min, max - 1)(Generator()) : min;
}

float Range(float min, float max) {
    return std::lerp(min, max, std::generate_canonical<float, 24>(Generator()));
}

void SetSeed(unsigned seed) { Generator().seed(seed); }

}  // namespace zarn::Random
