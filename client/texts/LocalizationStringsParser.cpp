#include "client/texts/LocalizationStringsParser.h"

#include <map>

#include "client/texts/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/text/CompositeFormat.h"
#include "platform/values/Letters.h"
#include "platform/values/ParseNumber.h"
#include "platform/values/Utf16.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

constexpr const char* kParsingError = "ParseLocalizationString::Parsing error";
constexpr const char* kArgumentError = "ARG_ERROR";
constexpr std::string_view kReferenceStart = "{#";
constexpr std::string_view kDelimiters = "{}<>";
constexpr std::size_t kNowhere = std::string_view::npos;

// A few texts that repeat one another could otherwise take all the stack, or all the memory.
constexpr std::size_t kDeepestReference = 100;
constexpr std::size_t kLongestText = 1 << 18;

std::optional<int> ParseId(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return ParseNumber<int>(text);
}

}  // namespace

/// Goes through one text.
class LocalizationStringsParser::TextReader {
 public:
    TextReader(LocalizationStringsParser& parser, int id, std::string_view value)
        : m_parser(parser), m_id(id), m_value(value) {}

    std::string Read() {
        while (m_index < m_value.size()) {
            const std::size_t start = m_value.find(kReferenceStart, m_index);
            m_output += Between(m_index, start);
            if (start == kNowhere) break;
            ReadReference(start + kReferenceStart.size());
            ThrowIfTooLong(m_output);
        }
        return std::move(m_output);
    }

 private:
    struct Reference {
        int Id;
        const std::string& Text;
    };
    /// How the reading of an argument came out.
    enum class Outcome { Complete, ListEnded, Broken };

    void ReadReference(std::size_t idStart) {
        const char delimiter = PassDelimiter(idStart);
        if (!delimiter) {
            LogMissing('}', idStart);
            m_output += ERROR_STR;
            return;
        }
        const bool isWellEnded = delimiter == '}' || delimiter == '<';
        const auto reference = Check(idStart, isWellEnded ? Between(idStart, m_index - 1) : "");
        if (!reference) {
            m_output += ERROR_STR;
            if (delimiter != '}') PassClosingBrace(m_index);
        } else if (delimiter == '}') {
            m_output += reference->Text;
        } else {
            ReadWithArguments(*reference);
        }
    }

    void ReadWithArguments(const Reference& reference) {
        std::vector<FormatArgument> arguments;
        Outcome outcome = Outcome::Complete;
        for (std::size_t total = 0; outcome == Outcome::Complete;) {
            std::string argument;
            outcome = ReadArgument(argument);
            if (outcome != Outcome::Complete) break;
            if ((total += argument.size()) > kLongestText) ThrowTooLong();
            arguments.emplace_back(argument);
            outcome = ReadBehindArgument();
        }
        if (arguments.empty()) {
            m_output += reference.Text;
        } else if (outcome == Outcome::Broken) {
            m_output += ERROR_STR;
        } else {
            AppendFormatted(reference, arguments);
        }
    }

    Outcome ReadArgument(std::string& argument) {
        while (m_index < m_value.size()) {
            const std::size_t start = m_index;
            const char delimiter = PassDelimiter(start);
            if (!delimiter) {
                LogMissing('>', start);
                return Outcome::Broken;
            }
            if (delimiter == '>') {
                argument += LastPiece(start);
                return Outcome::Complete;
            }
            if (delimiter != '{' || m_value.find(kReferenceStart, m_index - 1) == kNowhere) {
                LogUnexpected(delimiter, '>', start);
                if (delimiter == '{') Stop();
                return Outcome::Broken;
            }
            argument += Between(start, m_index - 1);
            if (!ReadNestedReference(argument)) break;
            ThrowIfTooLong(argument);
        }
        return Outcome::ListEnded;
    }

    /// False where it has no end.
    bool ReadNestedReference(std::string& argument) {
        const std::size_t idStart = m_value.find(kReferenceStart, m_index - 1) + kReferenceStart.size();
        const std::size_t end = m_value.find('}', idStart);
        if (end == kNowhere) {
            LogMissing('}', idStart);
            m_output += ERROR_STR;
            return false;
        }
        m_index = end + 1;
        if (const auto reference = Check(idStart, Between(idStart, end))) {
            argument += reference->Text;
        } else {
            m_output += ERROR_STR;
        }
        return true;
    }

    std::string_view LastPiece(std::size_t start) {
        const std::string_view piece = Between(start, m_index - 1);
        m_lastPiece = piece.starts_with('#') ? start + 1 : start;
        if (!piece.starts_with('#')) return piece;

        const std::optional<int> id = ParseId(piece.substr(1));
        if (!id) {
            Log("Error parsing string id in argument of static substitution string", m_lastPiece);
        } else if (!ClosesLoop(*id, m_lastPiece)) {
            if (const std::string* text = m_parser.Resolve(*id)) return *text;
            Log("Error static substitution string. String id in argument refers to a nonexistent string",
                m_lastPiece, {{CEParamNameI::RefStringId, *id}});
        }
        return kArgumentError;
    }

    /// Complete where another argument follows.
    Outcome ReadBehindArgument() {
        const std::size_t start = m_index;
        const char delimiter = PassDelimiter(start);
        if (delimiter == '<') return Outcome::Complete;
        if (delimiter == '}') return Outcome::ListEnded;
        if (!delimiter) {
            LogMissing('}', start);
            return Outcome::Broken;
        }
        LogUnexpected(delimiter, '}', m_index - 1);
        if (delimiter == '>') {
            PassClosingBrace(m_lastPiece);
        } else {
            Stop();
        }
        return Outcome::Broken;
    }

    void AppendFormatted(const Reference& reference, FormatArguments arguments) {
        try {
            m_output += FormatComposite(reference.Text, arguments);
        } catch (...) {
            HVLogger::Exception(kParsingError,
                                {{CEParamNameS::Error, "Error formatting static substitution string"},
                                 {CEParamNameI::StringId, m_id},
                                 {CEParamNameI::RefStringId, reference.Id},
                                 {CEParamNameS::Text, reference.Text}},
                                std::current_exception());
        }
    }

    std::optional<Reference> Check(std::size_t position, std::string_view idText) {
        const std::optional<int> id = ParseId(idText);
        if (id && !ClosesLoop(*id, position)) {
            if (const std::string* text = m_parser.Resolve(*id)) return Reference{*id, *text};
            Log("Error static substitution string. String id refers to a nonexistent string", position,
                {{CEParamNameI::RefStringId, *id}});
        }
        Log("Error parsing string id", position);
        return std::nullopt;
    }

    bool ClosesLoop(int id, std::size_t position) const {
        const std::vector<int>& stack = m_parser.m_idStack;
        if (std::ranges::find(stack, id) == stack.end() && stack.size() < kDeepestReference) return false;
        Log("Infinite loop during static substitution string", position,
            {{CEParamNameS::IdStack, fmt::format("[{}]", fmt::join(stack.rbegin(), stack.rend(), ", "))}});
        return true;
    }

    /// Goes on behind the next delimiter and gives it; without one it gives 0, and the rest is dropped.
    char PassDelimiter(std::size_t from) {
        const std::size_t found = m_value.find_first_of(kDelimiters, from);
        m_index = found == kNowhere ? m_value.size() : found + 1;
        return found == kNowhere ? 0 : m_value[found];
    }
    void PassClosingBrace(std::size_t positionToReport) {
        const std::size_t found = m_value.find('}', m_index);
        if (found == kNowhere) LogMissing('}', positionToReport);
        m_index = found == kNowhere ? m_value.size() : found + 1;
    }
    void Stop() { m_index = m_value.size(); }
    std::string_view Between(std::size_t from, std::size_t to) const {
        return m_value.substr(from, to - from);
    }

    [[noreturn]] static void ThrowTooLong() { throw FormatException("The text grows too long"); }
    static void ThrowIfTooLong(const std::string& text) {
        if (text.size() > kLongestText) ThrowTooLong();
    }

    void LogMissing(char symbol, std::size_t position) const {
        Log(fmt::format("Error parsing static substitution string. Symbol '{}' not found", symbol), position);
    }
    void LogUnexpected(char found, char expected, std::size_t position) const {
        Log(fmt::format(
                "Error parsing static substitution string. Unexpected symbol '{}' was found, expected "
                "symbol '{}'",
                found, expected),
            position);
    }
    void Log(std::string_view error, std::size_t position, const ParamsPairList& details = {}) const {
        ParamsPairList parameters{{CEParamNameI::Position, Utf16Length(Between(0, position))}};
        parameters.insert(parameters.end(), details.begin(), details.end());
        parameters.Add(CEParamNameS::Error, error);
        parameters.Add(CEParamNameI::StringId, m_id);
        parameters.Add(CEParamNameS::Text, m_value);
        HVLogger::Error(kParsingError, parameters);
    }

    LocalizationStringsParser& m_parser;
    const int m_id;
    const std::string_view m_value;
    std::size_t m_index = 0, m_lastPiece = 0;
    std::string m_output;
};

LocalizationStringsParser::LocalizationStringsParser(const Map<int, Text>& rawLocalizationStrings)
    : m_rawLocalizationStrings(&rawLocalizationStrings) {
    m_localizationStrings.reserve(rawLocalizationStrings.size());
    for (const auto& [id, text] : rawLocalizationStrings) {
        try {
            Resolve(id);
        } catch (...) {
            m_idStack.clear();
            HVLogger::Exception(kParsingError, {{CEParamNameS::Error, "AddLocalizationStrings exception"}},
                                std::current_exception());
        }
    }
    m_rawLocalizationStrings = nullptr;
}

const std::string* LocalizationStringsParser::Resolve(int id) {
    const auto parsed = m_localizationStrings.find(id);
    if (parsed != m_localizationStrings.end()) return &parsed->second;
    const Text* raw = m_rawLocalizationStrings ? m_rawLocalizationStrings->Find(id) : nullptr;
    if (!raw) return nullptr;

    m_idStack.push_back(id);
    std::string text = TextReader(*this, id, *raw).Read();
    m_idStack.pop_back();
    return &(m_localizationStrings[id] = std::move(text));
}

std::string LocalizationStringsParser::ParseLocalizationString(std::string_view value) {
    try {
        return TextReader(*this, UNDEF_ID, value).Read();
    } catch (...) {
        HVLogger::Exception(kParsingError, {{CEParamNameS::Error, "ParseLocalizationString exception"}},
                            std::current_exception());
        return std::string(value);
    }
}

void LocalizationStringsParser::Print() const {
    std::string lines;
    for (const auto& [id, text] : std::map(m_localizationStrings.begin(), m_localizationStrings.end())) {
        lines += fmt::format("[{:5}]={}\n", id, text);
    }
    HVLogger::Debug(lines);
}

}  // namespace zarn
