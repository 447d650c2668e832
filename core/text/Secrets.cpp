#include "core/text/Secrets.h"

#include <algorithm>

#include "core/text/Letters.h"

namespace zarn {
namespace {

constexpr std::string_view kSecretEndings[] = {"token",     "password",   "passwd",
                                               "secret",    "apikey",     "accesskey",
                                               "secretkey", "privatekey", "encryptionkey"};

bool IsNamePart(char character) {
    const char lower = ToLower(character);
    return (lower >= 'a' && lower <= 'z') || (lower >= '0' && lower <= '9') || lower == '_' || lower == '-';
}

/// Masks the value that begins at `start` if the name that ends before `end` is secret; gives the place after
/// it.
std::size_t MaskValue(std::string& text, std::size_t end, std::size_t start) {
    std::size_t begin = end;
    while (begin > 0 && IsNamePart(text[begin - 1])) --begin;
    if (!IsSecretName(std::string_view(text).substr(begin, end - begin))) return start;
    if (start < text.size() && (text[start] == '"' || text[start] == '\'')) ++start;
    const std::size_t valueEnd = std::min(text.find_first_of("&,;)]}\"' \n", start), text.size());
    if (valueEnd == start) return start;
    text.replace(start, valueEnd - start, "***");
    return start;
}

}  // namespace

bool IsSecretName(std::string_view name) {
    return !EqualsIgnoringCase(name, "devicetoken") &&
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
        at = MaskValue(text, at, at + kMember.size());
    }
}

}  // namespace zarn
