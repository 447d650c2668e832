// Ready, but the game does not use it yet.
#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <string_view>

#include "core/values/IsNull.h"
#include "platform/values/Exception.h"
#include "platform/values/Text.h"

// Checks of arguments. Each gives back what it was given, or throws an exception that names it.

namespace zarn {

namespace detail {

/// The name that the class of a value, or of what it points to, has given itself.
template <class T>
std::string_view GuardedTypeName() {
    if constexpr (std::convertible_to<T, std::string_view>) {
        return "String";
    } else if constexpr (std::derived_from<T, Named>) {
        return Named::ShortNameOf<T>();
    } else if constexpr (requires { T::Record.Name; }) {
        return T::Record.Name;
    } else if constexpr (requires(T pointer) { *pointer; }) {
        return GuardedTypeName<std::remove_cvref_t<decltype(*std::declval<T>())>>();
    } else {
        return "Object";
    }
}

template <class Items>
constexpr std::string_view GuardedCollectionName() {
    if (requires { typename std::tuple_size<Items>::type; } || std::is_array_v<Items>) return "Array";
    return requires(const Items& items) { items[0]; } ? "List" : "Enumerable";
}

}  // namespace detail

template <class T>
const T& ThrowIfArgumentNull(const T& argument, std::string_view exceptionArgument = {}) {
    if (!IsNull(argument)) return argument;
    throw ArgumentNullException(fmt::format("Name of type - {}{}{}", detail::GuardedTypeName<T>(),
                                            exceptionArgument.empty() ? "" : ", expetionArgument - ",
                                            exceptionArgument));
}
template <class T>
const T& ThrowIfArgumentNullOrEmpty(const T& argument, std::string_view paramName) {
    if (std::string_view(argument).empty()) {
        throw ArgumentException(fmt::format("String {{{}}} is null or empty!", paramName));
    }
    return argument;
}

template <std::ranges::input_range Items>
bool AnyItemNull(const Items& items) {
    return std::ranges::any_of(items, [](const auto& item) { return IsNull(item); });
}
template <std::ranges::input_range Items>
const Items& ThrowIfItemNull(const Items& items) {
    if (!AnyItemNull(items)) return items;
    throw ArgumentNullException(fmt::format("{} of {} has null item!", detail::GuardedCollectionName<Items>(),
                                            detail::GuardedTypeName<std::ranges::range_value_t<Items>>()));
}

}  // namespace zarn
