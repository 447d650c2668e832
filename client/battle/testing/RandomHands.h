#pragma once
#include <random>
#include <set>
#include <string>

#include "platform/math/Math.h"

namespace zarn::view {

class TestBattleClient;

/// A player who presses, taps and drags whatever there is, but never gives up.
class RandomHands {
 public:
    RandomHands(TestBattleClient& client, unsigned seed) : m_client(client), m_chance(seed) {}

    /// Says what it was.
    std::string Act();

 private:
    int Below(std::ptrdiff_t bound) { return static_cast<int>(m_chance() % bound); }
    /// On the screen; every other one is where something stands.
    Vector2 SomePoint();
    std::string PressSomething();
    std::string PressSomeKey();
    /// With a finger or a button of the mouse, which stay down for a while now and then.
    void Drag(Vector2 from, Vector2 to);

    TestBattleClient& m_client;
    std::mt19937 m_chance;
    std::set<std::string> m_known;
};

}  // namespace zarn::view
