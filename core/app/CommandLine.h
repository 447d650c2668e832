#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/values/EnumUtils.h"

namespace zarn {

/// The arguments of the program: switches like "-test" and values like "-logName run1". What is found, or is
/// wrong, is logged, unless it is asked to be silent.
class CommandLine {
 public:
    enum class Log { Everything, Nothing };

    /// White space around an argument is dropped.
    explicit CommandLine(const std::vector<std::string>& arguments, Log log = Log::Everything);
    /// Split at blanks.
    explicit CommandLine(std::string_view arguments, Log log = Log::Everything);

    /// What this program was started with.
    static CommandLine OfProcess(Log log = Log::Everything);

    bool IsArgumentDefined(std::string_view argName) const;

    /// The argument behind the name; the default where there is none.
    Text GetArgumentValue(std::string_view argName, Text defaultValue = {}) const;

    // None when the value is missing, which is an error for a required one, or is of another kind.

    std::optional<std::string> TryGetArgumentStringValue(std::string_view argName, bool isRequired) const;
    std::optional<int> TryGetArgumentIntValue(std::string_view argName, bool isRequired) const;
    /// A name in any letter case, several with commas between them, or a number.
    template <NamedEnum E>
    std::optional<E> TryGetArgumentEnumValue(std::string_view argName, bool isRequired) const {
        const std::optional<int> value = TryGetEnumValue(argName, isRequired, EnumNames(E{}));
        return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
    }

    std::string ToString() const;

 private:
    std::optional<int> TryGetEnumValue(std::string_view argName, bool isRequired,
                                       const NamedValues& names) const;
    void ReportInvalid(std::string_view argName, std::string_view value) const;

    std::vector<std::string> m_commandLineArgs;
    bool m_logs;
};

}  // namespace zarn
