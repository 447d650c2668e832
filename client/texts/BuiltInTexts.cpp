#include "client/texts/BuiltInTexts.h"

#include <nlohmann/json.hpp>

#include "client/texts/LocalizationStringIds.h"
#include "platform/device/Files.h"
#include "platform/device/SystemLanguage.h"
#include "platform/scene/DataFields.h"
#include "platform/values/ParseNumber.h"

namespace zarn {

Map<int, Text> ReadBuiltInTexts(SystemLanguage language) {
    const std::string name = fmt::format("content/texts/{}.json", language);
    const std::optional<std::string> file = ReadFile(InstallationFolder() / name);
    if (!file) return {};

    Map<int, Text> texts{Present};
    DataFields::Within(name, [&] {
        for (const auto& [idName, text] :
             nlohmann::json::parse(*file).get<std::map<std::string, std::string>>()) {
            const std::optional<LocalizationStringIds> id = EnumFromName<LocalizationStringIds>(idName);
            const std::optional<int> number = id ? static_cast<int>(*id) : ParseNumber<int>(idName);
            if (!number) throw FormatException("There is no text '" + idName + "'");
            texts.Set(*number, text);
        }
    });
    return texts;
}

}  // namespace zarn
