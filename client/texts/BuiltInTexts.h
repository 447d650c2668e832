#pragma once
#include <string_view>

#include "platform/device/Files.h"
#include "platform/values/Containers.h"
#include "platform/values/Text.h"

// What the client can say before it has spoken to a server.
namespace zarn {

enum class SystemLanguage : int;

struct XmlLocalizationEntry {
    Text Name, NameIso639;
    int LanguageId = 0;
    Text Language;
    List<Text> Countries;
    Text FontName;

    void XmlParts(auto& xml) {
        xml.Element("name", Name);
        xml.Element("nameISO639", NameIso639);
        xml.Element("languageId", LanguageId);
        xml.Element("language", Language);
        xml.Items("countries", "country", Countries);
        xml.Element("fontName", FontName);
    }
};

/// The languages that come with the application.
struct XmlLocalizationConfiguration {
    static constexpr const char* RESOURCE_NAME = "Config/Locales";
    static constexpr const char* XmlName = "mapping";

    List<XmlLocalizationEntry> Entries;

    void XmlParts(auto& xml) { xml.Items("entries", "entry", Entries); }
};

/// The texts of `content/texts/<language>.json`, where each stands under the name of its id, or under the id
/// itself if that has none. What a translation lacks is English, as in the texts that servers hand out.
/// Absent where there is no such file; throws FormatException for a damaged one.
Map<int, Text> ReadBuiltInTexts(SystemLanguage language,
                                const std::filesystem::path& installation = InstallationFolder());

}  // namespace zarn
