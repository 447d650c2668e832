#pragma once
#include <algorithm>
#include <cstdint>
#include <ranges>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/collections/ListUtils.h"
#include "core/parameters/ParamsPairList.h"
#include "core/text/ToText.h"
#include "core/values/EnumUtils.h"

/// Texts of collections for logs and parameters, and small work on arrays. An absent collection reads "null",
/// an empty one "[]".
namespace zarn::ClientArrayUtils {

/// "[1, 2]", with `textOf` for each element.
template <std::ranges::input_range Items, class Function>
std::string JoinText(const Items& items, Function textOf) {
    if (IsNull(items)) return "null";
    std::string text = "[";
    const char* separator = "";
    for (const auto& item : items) {
        text += separator + textOf(item);
        separator = ", ";
    }
    return text + "]";
}

/// An absent element leaves its place empty.
template <std::ranges::input_range Items>
std::string ToString(const Items& items) {
    return JoinText(items, [](const auto& item) { return ToText(item).Str(); });
}
inline std::string ToString(const Array<Text>& texts) {
    return JoinText(texts, [](const Text& text) { return "'" + text.Str() + "'"; });
}
/// An absent element reads "null".
template <std::ranges::input_range Items>
std::string ToStringObjects(const Items& items) {
    return JoinText(items, [](const auto& item) { return ToStringNullable(item); });
}
template <class Dictionary>
std::string ToStringMap(const Dictionary& map) {
    return JoinText(
        map, [](const auto& entry) { return ToText(entry.first).Str() + "=" + ToText(entry.second).Str(); });
}
inline std::string ToStringEventPair(const ParamsPairList& pairs) { return "[" + pairs.ToString() + "]"; }
template <std::ranges::sized_range Items>
std::string ToStringSize(const Items& items) {
    return IsNull(items) ? "null" : std::to_string(items.size());
}

// Signed bytes as unsigned ones and back; their bits stay.

inline std::vector<std::int8_t> BytesToSBytes(std::span<const std::uint8_t> bytes) {
    return {bytes.begin(), bytes.end()};
}
inline std::vector<std::uint8_t> SBytesToBytes(std::span<const std::int8_t> sbytes) {
    return {sbytes.begin(), sbytes.end()};
}
inline std::vector<std::int8_t> BytesToReversedSBytes(std::span<const std::uint8_t> bytes) {
    return {bytes.rbegin(), bytes.rend()};
}
inline std::vector<std::uint8_t> SBytesToReversedBytes(std::span<const std::int8_t> sbytes) {
    return {sbytes.rbegin(), sbytes.rend()};
}

/// The loops and the comparison of the language; an absent collection is looped over like an empty one.
inline constexpr auto ForEach = std::ranges::for_each;
inline constexpr auto ForEachSafe = std::ranges::for_each;
inline constexpr auto FillArray = std::ranges::fill;
inline constexpr auto IsArraysEqual = std::equal_to<>();

template <NamedEnum E>
std::vector<std::string> EnumValuesToStrings(const std::vector<E>& values) {
    std::vector<std::string> names;
    for (const E value : values) names.push_back(EnumText(value));
    return names;
}
/// The values of the texts that are names or numbers, and the texts that are neither.
template <NamedEnum E, std::ranges::input_range Texts>
std::pair<std::vector<E>, std::vector<std::string>> ParseStringsToArray(const Texts& texts) {
    std::pair<std::vector<E>, std::vector<std::string>> result;
    for (const std::string_view text : texts) {
        if (const std::optional<E> value = EnumFromText<E>(text)) {
            result.first.push_back(*value);
        } else {
            result.second.emplace_back(text);
        }
    }
    return result;
}

}  // namespace zarn::ClientArrayUtils
