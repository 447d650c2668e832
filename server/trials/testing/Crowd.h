#pragma once
#include "server/trials/testing/Trial.h"

namespace zarn::server {

/// Eight armies in two alliances on 128 x 128 cells. They march to the middle and fight there, and whoever
/// falls is replaced in his camp.
class Crowd {
 public:
    static constexpr int kSides = 8;

    /// The second has a river with fords across its middle, and woods on both banks.
    enum class Country { Plain, WoodsAndRiver };

    /// With that many units in all, which have had their first order.
    explicit Crowd(int units, Country country = Country::Plain);

    /// One tick, with the commands that are due in it.
    void Step();
    int UnitsAlive() const;
    int UnitsLost() const;

    Trial Field;

 private:
    void Reinforce(const BattleSide& side);
    void SendOn(const BattleSide& side);

    int m_armySize;
    std::array<int, kSides + 1> m_recruited{};  // by side
};

}  // namespace zarn::server
