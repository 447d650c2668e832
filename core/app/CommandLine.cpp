#include "core/app/CommandLine.h"

#include <fmt/ranges.h>

#include <fstream>
#include <sstream>

#include "core/logging/HVLogger.h"
#include "core/text/Secrets.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

std::optional<int> ToInt(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    return ParseNumber<int>(text);
}

}  // namespace

CommandLine::CommandLine(const std::vector<std::string>& arguments, Log log)
    : m_logs(log == Log::Everything) {
    for (const std::string& argument : arguments) m_commandLineArgs.emplace_back(Trim(argument));
}

CommandLine::CommandLine(std::string_view arguments, Log log) : m_logs(log == Log::Everything) {
    std::istringstream stream{std::string(arguments)};
    for (std::string argument; stream >> argument;) m_commandLineArgs.push_back(argument);
}

CommandLine CommandLine::OfProcess(Log log) {
    std::ifstream file("/proc/self/cmdline");
    std::vector<std::string> arguments;
    for (std::string argument; std::getline(file, argument, '\0');) arguments.push_back(argument);
    return CommandLine(arguments, log);
}

bool CommandLine::IsArgumentDefined(std::string_view argName) const {
    const bool isDefined = std::ranges::find(m_commandLineArgs, argName) != m_commandLineArgs.end();
    if (isDefined && m_logs) HVLogger::InfoFmt("CommandLine: Command-line argument '{}'", argName);
    return isDefined;
}

Text CommandLine::GetArgumentValue(std::string_view argName, Text defaultValue) const {
    const auto name = std::ranges::find(m_commandLineArgs, argName);
    if (name == m_commandLineArgs.end() || name + 1 == m_commandLineArgs.end()) return defaultValue;
    const std::string& value = name[1];
    if (m_logs) {
        HVLogger::InfoFmt("CommandLine: Command-line argument '{}' = '{}'", argName,
                          IsSecretName(argName) ? "***" : value);
    }
    return value;
}

std::optional<std::string> CommandLine::TryGetArgumentStringValue(std::string_view argName,
                                                                  bool isRequired) const {
    const Text value = GetArgumentValue(argName);
    if (value) return value.Str();
    if (isRequired && m_logs) {
        HVLogger::ErrorFmt("CommandLine: Command-line argument '{}' is not found!", argName);
    }
    return std::nullopt;
}

std::optional<int> CommandLine::TryGetArgumentIntValue(std::string_view argName, bool isRequired) const {
    const std::optional<std::string> text = TryGetArgumentStringValue(argName, isRequired);
    const std::optional<int> value = text ? ToInt(*text) : std::nullopt;
    if (text && !value) ReportInvalid(argName, *text);
    return value;
}

std::optional<int> CommandLine::TryGetEnumValue(std::string_view argName, bool isRequired,
                                                const NamedValues& names) const {
    const std::optional<std::string> text = TryGetArgumentStringValue(argName, isRequired);
    if (!text) return std::nullopt;
    if (const std::optional<int> number = ToInt(*text)) return number;
    int flags = 0;
    std::istringstream parts(*text + ",");
    for (std::string part; std::getline(parts, part, ',');) {
        const auto member = std::ranges::find_if(names.Members(), [&](const NamedValues::Member& candidate) {
            return EqualsIgnoringCase(candidate.Name, Trim(part));
        });
        if (member == names.Members().end()) {
            ReportInvalid(argName, *text);
            return std::nullopt;
        }
        flags |= member->Value;
    }
    return flags;
}

void CommandLine::ReportInvalid(std::string_view argName, std::string_view value) const {
    if (!m_logs) return;
    HVLogger::ErrorFmt("CommandLine: Value of command-line argument '{}' is not valid ('{}')!", argName,
                       value);
}

std::string CommandLine::ToString() const { return fmt::format("{}", fmt::join(m_commandLineArgs, " ")); }

}  // namespace zarn
