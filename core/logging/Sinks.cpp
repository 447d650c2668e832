/*
 * Turns log entries into text for listeners and the console. The sinks build a time prefix and a
 * line; two of them go through Raise, which tells the events of HVLogger and hands back a stack
 * trace for errors. The console level is shared by all sinks and checked apart from the events, so
 * a quiet console does not silence listeners.
 */
#include "core/logging/Sinks.h"

#include "core/logging/CallSite.h"
#include "core/logging/EngineDebugHelpers.h"
#include "platform/diagnostics/Console.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

/// In UTF-16 units.
constexpr std::size_t kShortestPagedLine = 1024;

// Atomic, so the level can change while other threads are logging.
std::atomic<DebugLevel> g_consoleLevel = DebugLevel::Debug;

bool IsForConsole(const LogEntry& entry) { return entry.Level >= g_consoleLevel; }

/// Tells the listeners of the logger; gives the stack trace of an error.
std::string Raise(const LogEntry& entry, std::string_view prefix, const std::string& line) {
    // Lesser entries skip the costly stack trace; the empty result tells MobileDebug that there is
    // nothing to append.
    if (entry.Level < DebugLevel::Error) {
        HVLogger::OnLogPushed().Raise(line);
        return "";
    }
    std::string stackTrace = EngineDebugHelpers::ExtractStackTrace(entry.Where);
    const std::string method = MethodName(entry.Where.function_name()).FullName();
    // A copy, so that filling in the domain leaves the traits of the entry untouched. A domain
    // given by the caller wins over the one derived from the source file.
    ErrorTraits traits = *entry.Traits;
    if (!traits.DomainName) traits.DomainName = EngineDebugHelpers::GetDomainName(SourceFile(entry.Where));
    HVLogger::OnErrorPushed().Raise({entry.Level, entry.Message, entry.MessageShort, *entry.Parameters,
                                     prefix, stackTrace, method, traits});
    return stackTrace;
}

}  // namespace

void SetConsoleLevel(DebugLevel level) { g_consoleLevel = level; }

void MobileDebug::Log(const LogEntry& entry) {
    const std::string prefix = EngineDebugHelpers::GetFormattedTime(entry.Level);
    std::string line = prefix;
    line += entry.Message;
    // Listeners get the line before the trace is appended, as they receive the trace separately.
    if (const std::string stackTrace = Raise(entry, prefix, line); !stackTrace.empty()) {
        line.append("\n\n").append(stackTrace);
    }
    if (!IsForConsole(entry)) return;
    // A text has at least as many bytes as units.
    if (line.size() < kShortestPagedLine || Utf16Length(line) < static_cast<int>(kShortestPagedLine)) {
        Console::Print(line);
        return;
    }
    // The prefix is cut off first because each piece gets its own. With a prefix of "[time] " and
    // three pieces, the second is printed as "[time 2/3] " and its text.
    const std::vector<std::string> pieces =
        EngineDebugHelpers::Paginate(std::string_view(line).substr(prefix.size()));
    const std::string_view opening = std::string_view(prefix).substr(0, prefix.size() - 2);  // without "] "
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        Console::Print(fmt::format("{} {}/{}] {}", opening, i + 1, pieces.size(), pieces[i]));
    }
}

void EngineDebug::Log(const LogEntry& entry) {
    const std::string prefix = EngineDebugHelpers::GetFormattedTime(entry.Level);
    const std::string line = fmt::format("{}{}", prefix, entry.Message);
    Raise(entry, prefix, line);
    if (IsForConsole(entry)) Console::Print(line);
}

void EngineEditorDebug::Log(const LogEntry& entry) {
    if (!IsForConsole(entry)) return;
    Console::Print(fmt::format("{}{}", EngineDebugHelpers::GetFormattedTime(entry.Level), entry.Message));
}

}  // namespace zarn
