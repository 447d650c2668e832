#pragma once
#include <source_location>
#include <span>
#include <string>
#include <string_view>

#include "core/logging/DebugLevel.h"
#include "core/logging/Thrown.h"
#include "core/parameters/ParamsPairList.h"

/// How log entries become text.
namespace zarn::EngineDebugHelpers {

/// "[I 14:03:22.517 1:05:07.123] ": the level, the time of day and the time since the start.
std::string GetFormattedTime(DebugLevel level);

/// "Download failed (url=a, attempt=2)"
std::string FormatMessageWithParameters(std::string_view message, const ParamsPairList& parameters);
/// The message with its parameters, " :> " and the full text of the failure.
std::string FormatMessageAndException(std::string_view message, const ParamsPairList& parameters,
                                      const Thrown& exception);
/// "Load failed :> Some.TimeoutException: Timeout", which groups reports of the same failure.
std::string FormatShortMessageAndException(std::string_view message, const Thrown& exception);
/// Adds the failure's class and text, and the parameters that it and those behind it carry.
void ModifyExceptionParameters(ParamsPairList& parameters, const Thrown& exception);

/// A line for each call, innermost first: "zarn.Shop:Buy(int)". The logger's own calls at the top are left
/// out.
std::string ExtractFormattedStackTrace(const StackTrace& stack);
/// The calls that led to a place that logs; it comes first, with its file and line.
std::string ExtractStackTrace(const std::source_location& where);

/// Cuts a text for a console that takes no long lines: at line breaks, and where none comes in time, at the
/// longest piece. "..." marks where the text goes on.
std::vector<std::string> Paginate(std::string_view text);

/// A part of the game that reports are sorted by: its folder, or a file without its ending, and what it is
/// called.
struct Domain {
    std::string_view Path, Name;
};
/// Before anything is logged, as all threads read them. The first one that fits a file counts.
void SetDomains(std::span<const Domain> domains);
inline constexpr std::string_view kUnknownDomain = "Unknown domain";
/// The part of the game that a source file belongs to: "CHAT", or its folder where that has no name.
std::string GetDomainName(std::string_view file);

}  // namespace zarn::EngineDebugHelpers
