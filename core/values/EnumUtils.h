#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/values/Enum.h"
#include "platform/values/ParseNumber.h"

namespace zarn {

/// A flag that may have no value yet.
ENUM(TripleBoolean, None = -2147483648, False = 0, True = 1)

constexpr bool ToBool(TripleBoolean value) { return value == TripleBoolean::True; }
constexpr TripleBoolean ToTripleBool(bool value) {
    return value ? TripleBoolean::True : TripleBoolean::False;
}

/// The member's name, or `unknownName` where no member has that value.
template <NamedEnum E>
std::string GetNamedEnum(E value, std::string_view unknownName) {
    const std::string_view name = EnumNames(value).NameOf(static_cast<int>(value));
    return std::string(name.empty() ? unknownName : name);
}

/// "GOLD (5)", or the number alone.
template <NamedEnum E>
std::string ToFormattedEnum(E value) {
    const std::string number = std::to_string(static_cast<int>(value));
    const std::string name = GetNamedEnum(value, "");
    return name.empty() ? number : name + " (" + number + ")";
}

/// The value that a name or a decimal number stands for.
template <NamedEnum E>
std::optional<E> EnumFromText(std::string_view text) {
    if (const std::optional<int> number = ParseNumber<int>(text)) return static_cast<E>(*number);
    return EnumFromName<E>(text);
}

/// The values of all members, ascending; negative ones stand last.
template <NamedEnum E>
std::vector<int> GetEnumIntValues() {
    std::vector<int> values;
    for (const NamedValues::Member& member : EnumNames(E{}).Members()) values.push_back(member.Value);
    std::ranges::sort(values, {}, [](int value) { return static_cast<unsigned>(value); });
    return values;
}

/// The members that the value contains and that have one bit or none.
template <NamedEnum E>
std::vector<E> GetFlagsWithSingleBit(E input) {
    std::vector<E> flags;
    for (const int value : GetEnumIntValues<E>()) {
        const bool isContained = (static_cast<int>(input) & value) == value;
        if (isContained && (value & (value - 1)) == 0) flags.push_back(static_cast<E>(value));
    }
    return flags;
}

}  // namespace zarn
