#pragma once
#include <algorithm>
#include <string>
#include <string_view>

namespace zarn {

// Letter case of plain Latin letters, which is all that names and keys are made of.

constexpr char ToLower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character + ('a' - 'A')) : character;
}

inline std::string ToLower(std::string_view text) {
    std::string lowered(text);
    for (char& character : lowered) character = ToLower(character);
    return lowered;
}

constexpr bool EqualsIgnoringCase(std::string_view one, std::string_view other) {
    return std::ranges::equal(
        one, other, {}, [](char c) { return ToLower(c); }, [](char c) { return ToLower(c); });
}

}  // namespace zarn
