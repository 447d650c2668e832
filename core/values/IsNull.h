#pragma once
#include <type_traits>

namespace zarn {

/// Whether a reference, an optional, a callback, a text or a container holds nothing at all. A scene object
/// that was destroyed is nothing; numbers and other plain values always are something.
template <class T>
constexpr bool IsNull(const T& value) {
    if constexpr (requires { value.has_value(); }) {
        return !value.has_value();
    } else if constexpr (requires { value == nullptr; }) {
        return value == nullptr;
    } else {
        return false;
    }
}

}  // namespace zarn
