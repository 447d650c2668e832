#pragma once
#include <concepts>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/text/ToText.h"

namespace zarn {

/// A value for a placeholder: its text, and the number where it is one.
struct FormatArgument {
    template <class T>
    FormatArgument(const T& value) : Value(ToText(value)) {
        if constexpr (std::is_arithmetic_v<T> && !std::same_as<T, bool>) Number = static_cast<double>(value);
    }

    Text Value;
    std::optional<double> Number;
};

using FormatArguments = std::span<const FormatArgument>;

/// Fills in a pattern that is not part of the code, such as a translated text: "{0} of {1}". A placeholder
/// may give a width, "{0,5}", and for a number a form: "{0:D2}", "{0:F1}", "{0:N0}", "{0:0.##}". Double
/// braces stand for single ones. Throws FormatException.
std::string FormatComposite(std::string_view pattern, FormatArguments arguments);

template <class... Arguments>
std::string FormatWith(std::string_view pattern, const Arguments&... arguments) {
    return FormatComposite(pattern, std::initializer_list<FormatArgument>{arguments...});
}

}  // namespace zarn
