/*
 * Turns a locale's language and country codes into a SystemLanguage by exact comparison, so "EN"
 * in capitals gives Unknown, as does a code that is not listed.
 */
#include "platform/device/SystemLanguage.h"

#include <utility>

namespace zarn {

SystemLanguage SystemLanguageOf(std::string_view language, std::string_view country) {
    using enum SystemLanguage;
    static constexpr std::pair<std::string_view, SystemLanguage> kCodes[] = {
        {"ar", Arabic},    {"be", Belarusian}, {"de", German},  {"en", English},  {"es", Spanish},
        {"fr", French},    {"id", Indonesian}, {"it", Italian}, {"ja", Japanese}, {"ko", Korean},
        {"pl", Polish},    {"pt", Portuguese}, {"ru", Russian}, {"th", Thai},     {"tr", Turkish},
        {"uk", Ukrainian}, {"vi", Vietnamese}};
    if (language == "zh") {
        // Only Chinese needs the country: "zh" with "HK" is traditional, while "CN" or an empty
        // country gives simplified.
        const bool isTraditional = country == "TW" || country == "HK" || country == "MO";
        return isTraditional ? ChineseTraditional : ChineseSimplified;
    }
    for (const auto& [code, member] : kCodes) {
        if (code == language) return member;
    }
    return Unknown;
}

}  // namespace zarn
