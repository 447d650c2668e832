#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <string_view>

#include "core/values/IsNull.h"
#include "platform/values/Exception.h"

// Checks of arguments. Each gives back what it was given, or throws an exception that names it.

namespace zarn {

template <class T>
const T& ThrowIfArgumentNull(const T& argument, std::string_view name) {
    if (IsNull(argument)) throw ArgumentNullException(fmt::format("{} is null!", name));
    return argument;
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
const Items& ThrowIfItemNull(const Items& items, std::string_view name) {
    if (AnyItemNull(items)) throw ArgumentNullException(fmt::format("{} has null item!", name));
    return items;
}

}  // namespace zarn
