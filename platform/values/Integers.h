#pragma once
#include <concepts>
#include <cstdint>
#include <type_traits>

// The operations on whole numbers that the language leaves undefined for some operands. Wherever a divisor or
// a shift count is not a constant, the simulation uses these: every machine must come to the same result.

namespace zarn {

/// Cuts towards zero. Division by 0 gives 0, and the smallest number divided by -1 stays what it is.
template <std::signed_integral A, std::signed_integral B>
constexpr auto Div(A dividend, B divisor) -> decltype(dividend / divisor) {
    using Quotient = decltype(dividend / divisor);
    if (divisor == 0) return 0;
    if (divisor == -1)
        return static_cast<Quotient>(0 - static_cast<std::make_unsigned_t<Quotient>>(dividend));
    return dividend / divisor;
}

/// What Div leaves over, with the sign of the dividend; division by 0 leaves all of it.
template <std::signed_integral A, std::signed_integral B>
constexpr auto Rem(A dividend, B divisor) -> decltype(dividend % divisor) {
    if (divisor == 0) return dividend;
    return divisor == -1 ? 0 : dividend % divisor;
}

/// Only the lowest five bits of a count matter: shifting by 32 changes nothing.
constexpr int ShiftLeft(int value, int count) {
    return static_cast<int>(static_cast<std::uint32_t>(value) << (count & 31));
}
/// Keeps the sign.
constexpr int ShiftRight(int value, int count) { return value >> (count & 31); }

}  // namespace zarn
