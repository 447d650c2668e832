#pragma once
#include <source_location>
#include <string>
#include <string_view>

#include "core/text/ToText.h"
#include "core/values/IsNull.h"

namespace zarn {

/// A text together with the place in the code that it comes from.
struct LogText {
    template <class T>
        requires std::convertible_to<const T&, std::string_view>
    LogText(const T& text, std::source_location where = std::source_location::current())
        : Text(text), Where(where) {}

    std::string_view Text;
    std::source_location Where;
};

namespace detail {

/// Numbers keep their format options; everything else is shown by its text.
template <class T>
using FormatArgument = std::conditional_t<std::is_arithmetic_v<T> && !std::same_as<T, bool>, T, Text>;

template <class T>
FormatArgument<T> ToFormatArgument(const T& value) {
    if constexpr (std::same_as<FormatArgument<T>, T>) {
        return value;
    } else {
        return ToText(value);
    }
}

}  // namespace detail

/// A format with the place in the code that it comes from: "tick={}, done={}". It is checked when it is
/// compiled, and applied only when its text is needed.
template <class... Arguments>
struct LogFormat {
    template <class T>
    consteval LogFormat(const T& format, std::source_location where = std::source_location::current())
        : Format(format), Where(where) {}

    std::string With(const Arguments&... arguments) const {
        return fmt::format(Format, detail::ToFormatArgument(arguments)...);
    }

    std::string_view Text() const {
        const fmt::string_view text = Format;
        return {text.data(), text.size()};
    }

    fmt::format_string<detail::FormatArgument<Arguments>...> Format;
    std::source_location Where;
};

/// Checks that throw AssertException. Reports are grouped by the short message; where none is given it is the
/// message, or the format as it stands in the code. Everything here is static, so that the logger offers the
/// same checks and a service can still be handed one.
class HVAsserter {
 public:
    static void Assert(bool condition, std::string_view message = "", std::string_view messageShort = "") {
        if (!condition) Fail(message, messageShort);
    }
    template <class... Arguments>
    static void AssertFmt(bool condition, std::type_identity_t<LogFormat<Arguments...>> format,
                          const Arguments&... arguments) {
        if (!condition) Fail(format.With(arguments...), format.Text());
    }
    /// Takes pointers of all kinds; a destroyed scene object counts as null.
    template <class T>
    static void AssertIsNull(const T& reference, std::string_view message = "",
                             std::string_view messageShort = "") {
        if (!IsNull(reference)) Fail(message, messageShort);
    }
    template <class T>
    static void AssertIsNotNull(const T& reference, std::string_view message = "",
                                std::string_view messageShort = "") {
        if (IsNull(reference)) Fail(message, messageShort);
    }
    template <class Items>
    static void AssertItemsIsNotNull(const Items& items) {
        if (IsNull(items)) Fail("Collection is null");
        for (const auto& item : items) {
            if (IsNull(item)) Fail("Item collection is null");
        }
    }
    [[noreturn]] static void Fail(std::string_view message = "", std::string_view messageShort = "");
};

}  // namespace zarn
