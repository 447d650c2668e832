#pragma once
#include <fmt/format.h>

#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/values/Enum.h"
#include "platform/values/Named.h"
#include "platform/values/Text.h"

namespace zarn {

/// The text of a value as logs and parameters show it: True and False, the names of enum members, decimal
/// numbers, what an object's ToString() says, or its class name. Behind a pointer or an optional it is the
/// text of what is there; the result is absent where nothing is.
template <class T>
Text ToText(const T& value) {
    if constexpr (std::same_as<T, std::nullptr_t>) {
        return nullptr;
    } else if constexpr (std::same_as<T, Text>) {
        return value;
    } else if constexpr (std::same_as<T, bool>) {
        return value ? "True" : "False";
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
        if constexpr (std::is_pointer_v<T>) {
            if (!value) return nullptr;
        }
        return std::string_view(value);
    } else if constexpr (requires { value.ToString(); }) {
        return value.ToString();
    } else if constexpr (fmt::is_formattable<T>::value && !std::is_pointer_v<T>) {
        return fmt::format("{}", value);
    } else if constexpr (requires { *value; }) {
        return value ? ToText(*value) : Text();
    } else {
        static_assert(std::derived_from<T, Named>, "The type has no text: give it a ToString()");
        return value.TypeName();
    }
}

/// The text of a value, and "null" where nothing is.
template <class T>
std::string ToStringNullable(const T& value) {
    const Text text = ToText(value);
    return text ? text.Str() : "null";
}

}  // namespace zarn
