#pragma once
#include <charconv>
#include <optional>
#include <string_view>

namespace zarn {

/// The number that the whole text is; none where it is anything else, or too large. `format` is the base of a
/// whole number.
template <class T>
std::optional<T> ParseNumber(std::string_view text, auto... format) {
    T value{};
    const char* const last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, value, format...);
    return error == std::errc() && end == last ? std::optional(value) : std::nullopt;
}

}  // namespace zarn
