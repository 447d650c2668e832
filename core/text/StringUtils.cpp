/*
 * Cuts, searches, filters and joins UTF-8 texts, and tells HTML pages from data. Work that counts
 * or compares characters converts to UTF-16 units and back, while searches for plain ASCII marks
 * run on the bytes directly. The HTML check goes from the raw bytes through a decoded sample to
 * each "<" in it, and reads the tag behind it piece by piece. The functions keep no state; the
 * Append ones change the text they are given and return it, so that calls can be nested.
 */
#include "core/text/StringUtils.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace zarn::StringUtils {
namespace {

constexpr char ToUpper(char character) {
    return character >= 'a' && character <= 'z' ? static_cast<char>(character + 'A' - 'a') : character;
}
constexpr bool IsWordCharacter(char character) { return IsLetterOrDigit(character) || character == '_'; }
/// In a form that is the same for large and small letters of any script.
icu::UnicodeString Folded(std::string_view text) {
    // Folding can change the length of a text, so positions in the result don't apply to the
    // original; the search here only asks whether there is a match.
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())})
        .foldCase(U_FOLD_CASE_DEFAULT);
}

/// Takes white space and then the word off the front of the text; says whether it was there.
bool Take(std::string_view& text, std::string_view word) {
    // White space is taken off even if the word then fails to match.
    text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
    if (!EqualsIgnoringCase(text.substr(0, word.size()), word)) return false;
    text.remove_prefix(word.size());
    return true;
}

/// Whether a page's tag goes on behind "<".
bool IsHtmlTag(std::string_view rest) {
    if (rest.starts_with('!')) {
        rest.remove_prefix(1);
        return Take(rest, "doctype") && Take(rest, "html");
    }
    if (rest.starts_with('/')) {
        rest.remove_prefix(1);
        return Take(rest, "html") && Take(rest, ">");
    }
    // The character behind the name must not continue it: "<html lang" and a text that ends in
    // "<html" count, "<htmlx>" does not.
    return Take(rest, "html") && (rest.empty() || !IsWordCharacter(rest.front()));
}

std::string Decoded(std::span<const std::uint8_t> bytes, std::size_t maxLength) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // The limit counts bytes and may split the last character, which then counts as damaged.
    return FromUtf16(ToUtf16(text.substr(0, maxLength)));  // damaged characters are replaced on the way
}

}  // namespace

std::string NormalizeStringLength(std::string_view str, int maxLength) {
    if (maxLength < 1) return "";
    // A text has at least as many bytes as units.
    if (str.size() <= static_cast<std::size_t>(maxLength) || Utf16Length(str) <= maxLength) {
        return std::string(str);
    }
    // With a limit of 7, "abcdefghij" keeps four units and becomes "abcd...". Limits from 1 to 3
    // give ".".
    return maxLength > 3 ? Utf16Substring(str, 0, maxLength - 3) + "..." : ".";
}

bool Contains(std::string_view str, std::string_view subString, bool ignoreCase) {
    if (!ignoreCase) return str.contains(subString);
    // ICU reports no match for an empty text, whereas the exact search above finds it in every
    // text; the first check keeps both modes alike.
    return subString.empty() || Folded(str).indexOf(Folded(subString)) >= 0;
}

bool IsBlank(std::string_view str) {
    while (!str.empty()) {
        const auto character = static_cast<UChar32>(TakeCodePoint(str));
        if (!u_isUWhiteSpace(character) && u_charType(character) != U_CONTROL_CHAR &&
            !u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
            return false;
    }
    return true;
}

std::string RemoveAll(std::string_view str, std::u16string_view anyOf) {
    std::u16string units = ToUtf16(str);
    // The second text is a set of single units, not a sequence to be found as a whole.
    std::erase_if(units, [anyOf](char16_t unit) { return anyOf.contains(unit); });
    return FromUtf16(units);
}

std::string FindIntersection(std::string_view source, std::string_view another) {
    const std::u16string units = ToUtf16(source), others = ToUtf16(another);
    std::size_t length = 0;
    for (const char16_t unit : others) {
        // One pass over `others`, moving on in `units` at each match: for "acb" and "abc" it
        // matches a, skips b and matches c, which gives "ac".
        if (length < units.size() && units[length] == unit) ++length;
    }
    return FromUtf16(std::u16string_view(units).substr(0, length));
}

std::string Xor(std::string_view str, int encryptionKey) {
    std::u16string units = ToUtf16(str);
    // Only the low 16 bits of the key count. The result may hold half of a surrogate pair: "a"
    // with 0xD811 becomes 0xD870, so giving the text back depends on the conversions carrying such
    // units through.
    for (char16_t& unit : units) unit ^= static_cast<char16_t>(encryptionKey);
    return FromUtf16(units);
}

std::string CheckStringFormat(std::string_view message, const std::function<bool(char16_t)>& hasGlyph) {
    std::u16string units = ToUtf16(message);
    // The glyph test sees single units, so a character beyond 16 bits is asked about in two
    // halves.
    std::erase_if(units, std::not_fn(hasGlyph));
    return FromUtf16(units);
}

std::string WithLineBreak(std::string_view str, std::string_view dividerStr, int maxLineLength) {
    std::string text(str);
    // An empty divider would match at every position, and the loop below would insert line breaks
    // without end.
    if (Utf16Length(str) <= maxLineLength || dividerStr.empty()) return text;
    // The increment steps over the line break just inserted, so the search goes on with the
    // original text. A divider at the very end gets a break as well.
    for (std::size_t i = 0; (i = text.find(dividerStr, i)) != text.npos; ++i) {
        i += dividerStr.size();
        text.insert(i, "\n");
    }
    return text;
}

bool IsHtml(std::string_view str) {
    for (std::size_t i = 0; (i = str.find('<', i)) != str.npos;) {
        // Moves past this "<" before testing, so a false start does not hide a tag further on.
        if (IsHtmlTag(str.substr(++i))) return true;
    }
    return false;
}

bool IsProviderHtml(std::span<const std::uint8_t> bytes, Text& text) {
    // Only the first 400 bytes are searched; a tag that starts later leaves the answer at data.
    // Empty input makes the text absent rather than empty.
    text = bytes.empty() ? Text() : Text(Decoded(bytes, 400));
    if (!IsHtml(text)) return false;
    text = Decoded(bytes, 8000);
    return true;
}

std::string& AppendDelimiter(std::string& text, std::string_view delimiter) {
    return text.empty() ? text : text.append(delimiter);
}

std::string& AppendLowerCamelCase(std::string& text, std::string_view name) {
    if (!name.empty()) text += ToLower(name.front());
    // substr throws for a position beyond the end, so an empty name has to start at 0.
    return text.append(name.substr(std::min<std::size_t>(1, name.size())));
}

std::string& AppendUpperCamelCase(std::string& text, std::string_view name) {
    if (!name.empty()) text += ToUpper(name.front());
    return text.append(name.substr(std::min<std::size_t>(1, name.size())));
}

}  // namespace zarn::StringUtils
