/*
 * Hides secret values in texts by replacing them with "***" in place. One pass looks for
 * "name=value", a second for the "\":" behind a quoted member name; both hand the position to the
 * same masking step, which reads the name backwards from there. The name alone decides whether a
 * value is masked, and the search resumes where the masking step left off.
 */
#include "core/text/Secrets.h"

#include <algorithm>

#include "platform/values/Letters.h"

namespace zarn {
namespace {

// Compared with the end of a name without regard to case, so "LoginToken" matches "token" while
// "Tokens" does not.
constexpr std::string_view kSecretEndings[] = {"token",         "password",  "passwd",    "secret",
                                               "apikey",        "accesskey", "secretkey", "privatekey",
                                               "encryptionkey", "sessionid", "sessionkey"};

bool IsNamePart(char character) { return IsLetterOrDigit(character) || character == '_' || character == '-'; }

/// Where the value ends that begins at `start`: at its closing quote, or else where the next thing begins.
std::size_t ValueEnd(std::string_view text, std::size_t start, bool isQuoted) {
    if (!isQuoted) return std::min(text.find_first_of("&,;)]}\"' \n", start), text.size());
    const char quote = text[start - 1];
    // A backslash takes the next character with it, so an escaped quote does not end the value. At
    // the end of the text this may step one too far, which the minimum below corrects.
    std::size_t end = start;
    while (end < text.size() && text[end] != quote) end += text[end] == '\\' ? 2 : 1;
    return std::min(end, text.size());
}

/// Masks the value that begins at `start` if the name that ends before `end` is secret; gives the place after
/// it.
std::size_t MaskValue(std::string& text, std::size_t end, std::size_t start) {
    std::size_t begin = end;
    while (begin > 0 && IsNamePart(text[begin - 1])) --begin;
    if (!IsSecretName(std::string_view(text).substr(begin, end - begin))) return start;
    const bool isQuoted = start < text.size() && (text[start] == '"' || text[start] == '\'');
    start += isQuoted;
    const std::size_t valueEnd = ValueEnd(text, start, isQuoted);
    // An empty value stays empty instead of turning into "***".
    if (valueEnd == start) return start;
    text.replace(start, valueEnd - start, "***");
    return start;
}

}  // namespace

bool IsSecretName(std::string_view name) {
    // Both names end like a secret one, so they have to be ruled out before the endings are
    // compared.
    return !EqualsIgnoringCase(name, "devicetoken") && !EqualsIgnoringCase(name, "gamesessionid") &&
           std::ranges::any_of(kSecretEndings, [&](std::string_view ending) {
               return name.size() >= ending.size() &&
                      EqualsIgnoringCase(name.substr(name.size() - ending.size()), ending);
           });
}

void MaskSecrets(std::string& text) {
    for (std::size_t at = text.find('='); at != text.npos; at = text.find('=', at)) {
        at = MaskValue(text, at, at + 1);
    }
    constexpr std::string_view kMember = "\":";
    for (std::size_t at = text.find(kMember); at != text.npos; at = text.find(kMember, at)) {
        // Where only spaces follow, the result is npos, and the minimum in the next line turns it
        // into an empty value at the end of the text.
        const std::size_t value = text.find_first_not_of(' ', at + kMember.size());
        at = MaskValue(text, at, std::min(value, text.size()));
    }
}

}  // namespace zarn
