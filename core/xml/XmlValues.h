#pragma once
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "core/text/ToText.h"
#include "platform/values/DateTime.h"
#include "platform/values/Exception.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

/// Values as attributes and elements hold them: "true", "1.5", the names of enum members, dates with a "T".
namespace zarn::XmlValues {

std::string ToText(DateTime value);
inline std::string ToText(bool value) { return value ? "true" : "false"; }
template <class T>
std::string ToText(const T& value) {
    if constexpr (requires { value.has_value(); }) {
        return ToText(*value);
    } else {
        return zarn::ToText(value).Str();
    }
}

// These throw FormatException for a text that is no such value.

[[noreturn]] void ThrowNotReadable(std::string_view text);
void Read(std::string_view text, DateTime& value);
void Read(std::string_view text, bool& value);
template <class T>
void Read(std::string_view text, T& value) {
    if constexpr (requires { value.has_value(); }) {
        Read(text, value.emplace());
    } else if constexpr (NamedEnum<T>) {
        const std::optional<T> member = EnumFromName<T>(Trim(text));
        if (!member) ThrowNotReadable(text);
        value = *member;
    } else if constexpr (std::is_arithmetic_v<T>) {
        const std::optional<T> number = ParseNumber<T>(Trim(text));
        if (!number) ThrowNotReadable(text);
        value = *number;
    } else {
        value = std::string(text);
    }
}

}  // namespace zarn::XmlValues
