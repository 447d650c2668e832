#pragma once
#include <bit>
#include <cstdint>

// Sums that the client and the server must work out alike, to the last unit. Products wrap at 32 bits and
// divisions cut towards zero.

namespace zarn {

struct CalcCommon {
    /// The days on which a reward was taken are the bits of one number.
    static constexpr bool isRewardTaken(int days, int dayToCheck) {
        return static_cast<std::uint32_t>(days) >> (dayToCheck & 31) & 1;
    }
    static constexpr int setRewardTaken(int days, int dayToSetInBits) {
        return static_cast<int>(static_cast<std::uint32_t>(days) | 1U << (dayToSetInBits & 31));
    }
    static constexpr int countIntBits(int value) { return std::popcount(static_cast<std::uint32_t>(value)); }

    static constexpr int calculateDiscountedPrice(int price, int discount) {
        return (100 - discount) * price / 100;
    }
    static constexpr int calculateBonusPrice(int price, int bonus) { return price * (bonus + 100) / 100; }
    /// Rounds to the nearest number, and a half to the even one.
    static constexpr int calculateBonus(int amount, int percentBonus) {
        const int product = amount * percentBonus;
        const int whole = product / 100;
        const int rest = product % 100;
        const int distance = rest < 0 ? -rest : rest;
        const bool isRoundedAway = distance > 50 || (distance == 50 && whole % 2 != 0);
        return isRoundedAway ? whole + (rest < 0 ? -1 : 1) : whole;
    }
};

}  // namespace zarn
