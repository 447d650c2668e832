/*
 * Builds the texts of log entries: time prefix, message with parameters, failures and call stacks,
 * and it cuts long texts for the console. It also finds the part of the game that a source file
 * belongs to. Apart from the table of domains, which is set once and then only read, the functions
 * share no state.
 */
#include "core/logging/EngineDebugHelpers.h"

#include "core/logging/CallSite.h"
#include "core/logging/HVException.h"
#include "core/text/StringUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/values/Letters.h"
#include "platform/values/Utf16.h"

namespace zarn::EngineDebugHelpers {
namespace {

// The first half of a character that takes two units.
bool IsHighSurrogate(char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; }

/// Calls at the top of a stack that only lead to the log or to a failure.
bool IsLoggerCall(const MethodName& call) {
    static constexpr std::string_view kClasses[] = {"zarn.HVLogger",
                                                    "zarn.HVAsserter",
                                                    "zarn.StackTrace",
                                                    "zarn.MobileDebug",
                                                    "zarn.EngineDebug",
                                                    "zarn.EngineDebugHelpers",
                                                    "zarn.HVPackagesLoggerAdapter"};
    // Constructors of exceptions are caught by the ending of their name, whatever class they
    // belong to.
    return std::ranges::find(kClasses, call.Class) != std::end(kClasses) ||
           call.Method.ends_with("Exception");
}

// Only a view: the table handed to SetDomains must live as long as names are looked up.
std::span<const Domain> s_domains;

}  // namespace

std::string GetFormattedTime(DebugLevel level) {
    return fmt::format("[{} {}] ", DebugLevelExtensions::GetLevelName(level),
                       TimeUtils::FormattedTimeWithNow(TimeUtils::GetDateTimeSinceStartup()));
}

std::string FormatMessageWithParameters(std::string_view message, const ParamsPairList& parameters) {
    std::string text(message);
    if (parameters.empty()) return text;
    text += " (";
    for (const ParamsPair& pair : parameters) {
        // The first pair is known by its address, which is why the loop must go by reference.
        if (&pair != parameters.data()) text += ", ";
        StringUtils::AppendLowerCamelCase(text, pair.Key);
        text.append("=").append(pair.ShownValue());
    }
    return text += ")";
}

std::string FormatMessageAndException(std::string_view message, const ParamsPairList& parameters,
                                      const Thrown& exception) {
    if (message.empty()) return exception.FullText();
    return FormatMessageWithParameters(message, parameters) + " :> " + exception.FullText();
}

std::string FormatShortMessageAndException(std::string_view message, const Thrown& exception) {
    std::string text(message);
    if (!text.empty()) text += " :> ";
    text += exception.ClassName();
    // Only an HVException offers a short message. Failures of other classes are shown by their
    // class name alone.
    const auto* known = exception.As<HVException>();
    if (known && !known->ShortMessage().empty()) text.append(": ").append(known->ShortMessage());
    return text;
}

void ModifyExceptionParameters(ParamsPairList& parameters, const Thrown& exception) {
    parameters.Add("_ExceptionClass", exception.ClassName());
    parameters.Add("_Exception", exception.FullText());
    // Goes from the outermost failure to the innermost. A name that is already there wins,
    // whatever its case: with Count=3 outside, a count=5 further in is left out.
    for (Thrown failure = exception; failure; failure = failure.Inner()) {
        if (!failure.Parameters()) continue;
        for (const ParamsPair& pair : *failure.Parameters()) {
            const auto isSame = [&](const ParamsPair& other) {
                return EqualsIgnoringCase(other.Key, pair.Key);
            };
            if (std::ranges::none_of(parameters, isSame)) parameters.push_back(pair);
        }
    }
}

std::string ExtractFormattedStackTrace(const StackTrace& stack) {
    std::string text;
    for (const std::string& signature : stack.Calls()) {
        const bool hasName = signature.contains('(');  // else it is a position in the program's file
        const MethodName call(signature);
        // Text stays empty until the first call that counts, so only the top of the stack is
        // filtered. Logger calls and bare positions further down are kept.
        if (text.empty() && (!hasName || IsLoggerCall(call))) continue;
        text.append(hasName ? call.FullName(":") : signature).append("\n");
    }
    return text;
}

std::string ExtractStackTrace(const std::source_location& where) {
    const MethodName caller(where.function_name());
    // Compared by class and method without the parameters. A match loses its line, as the caller
    // is written in front with file and line.
    std::string calls = ExtractFormattedStackTrace(StackTrace::Here());
    // The caller itself is known better from the code than from the stack.
    if (calls.starts_with(caller.Class + ":" + caller.Method)) calls.erase(0, calls.find('\n') + 1);
    return fmt::format("{} (at {}:{})\n{}", caller.FullName(":"), SourceFile(where), where.line(), calls);
}

std::vector<std::string> Paginate(std::string_view text) {
    constexpr std::size_t kPieceLength = 985;  // in UTF-16 units
    const std::u16string body = ToUtf16(text);
    std::vector<std::string> pieces;
    std::size_t start = 0;
    while (start < body.size()) {
        std::size_t end = std::min(start + kPieceLength, body.size());
        std::size_t next = end;
        // The search runs back to the beginning of the text, so it may find a break before this
        // piece. That counts as none.
        const std::size_t lineBreak = body.rfind(u'\n', end - 1);
        // A break at the very start would give an empty piece, so it is skipped.
        if (lineBreak == start) {
            ++start;
            continue;
        }
        if (lineBreak != body.npos && lineBreak > start) {
            // The line break itself goes into neither piece.
            end = lineBreak;
            next = lineBreak + 1;
        } else if (next < body.size() && IsHighSurrogate(body[end - 1])) {
            // The cut would fall inside a pair of units, so the first half moves to the next piece
            // and this one has 984 units. Without breaks or pairs, 2000 units give pieces of 985,
            // 985 and 30.
            next = --end;
        }
        pieces.push_back(fmt::format("{}{}{}", start > 0 ? "..." : "",
                                     FromUtf16(std::u16string_view(body).substr(start, end - start)),
                                     next < body.size() ? "..." : ""));
        start = next;
    }
    return pieces;
}

void SetDomains(std::span<const Domain> domains) { s_domains = domains; }

std::string GetDomainName(std::string_view file) {
    const std::size_t slash = file.rfind('/');
    if (slash == file.npos) return std::string(kUnknownDomain);
    for (const auto& [folder, name] : s_domains) {
        const std::string_view rest = file.substr(std::min(folder.size(), file.size()));
        // The character behind the path must end a name: "core/chat" fits "core/chat/Room.cpp" and
        // "core/chat.cpp" but not "core/chatter/Room.cpp".
        if (file.starts_with(folder) && (rest.starts_with('/') || rest.starts_with('.')))
            return std::string(name);
    }
    return std::string(file.substr(0, slash));
}

}  // namespace zarn::EngineDebugHelpers
