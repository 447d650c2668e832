#pragma once

namespace zarn {

template <class T1, class T2>
struct Pair {
    T1 First{};
    T2 Second{};

    friend bool operator==(const Pair&, const Pair&) = default;
};

/// One of the values of a random choice, with its weight.
template <class T>
struct ProbabilityPair {
    float Probability = 1;
    T Value{};
};

}  // namespace zarn
