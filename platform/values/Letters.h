#pragma once
#include <algorithm>
#include <string>
#include <string_view>

namespace zarn {

// Plain Latin letters and white space, which is all that names and keys are about.

inline constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

/// The text without white space around it.
constexpr std::string_view Trim(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
    return text.substr(0, text.find_last_not_of(kWhiteSpace) + 1);
}

constexpr char ToLower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character + ('a' - 'A')) : character;
}

constexpr bool IsDigit(char character) { return character >= '0' && character <= '9'; }
constexpr bool IsLetterOrDigit(char character) {
    return IsDigit(character) || (ToLower(character) >= 'a' && ToLower(character) <= 'z');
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
