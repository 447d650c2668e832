#include "client/texts/BuiltInTexts.h"

#include <nlohmann/json.hpp>

#include "client/texts/LocalizationStringIds.h"
#include "platform/device/SystemLanguage.h"
#include "platform/scene/DataFields.h"
#include "platform/values/ParseNumber.h"

namespace zarn {
namespace {

/// There are too many names, and too many texts, to go through all names for each text.
std::optional<int> IdOf(std::string_view name) {
    static const auto ids = [] {
        std::unordered_map<std::string_view, int> numbers;
        for (const auto& member : EnumNames(LocalizationStringIds{}).Members())
            numbers.emplace(member.Name, member.Value);
        return numbers;
    }();
    const auto known = ids.find(name);
    return known == ids.end() ? ParseNumber<int>(name) : known->second;
}

}  // namespace

Map<int, Text> ReadBuiltInTexts(SystemLanguage language, const std::filesystem::path& installation) {
    const std::string name = fmt::format("content/texts/{}.json", language);
    const std::optional<std::string> file = ReadFile(installation / name);
    if (!file) return {};

    Map<int, Text> texts{Present};
    if (language != SystemLanguage::English) texts = ReadBuiltInTexts(SystemLanguage::English, installation);
    DataFields::Within(name, [&] {
        const nlohmann::json written = nlohmann::json::parse(*file);
        for (const auto& [idName, text] : written.get_ref<const nlohmann::json::object_t&>()) {
            const std::optional<int> number = IdOf(idName);
            if (!number) throw FormatException("LocalizationStringIds.h has no '" + idName + "'");
            if (const auto& words = text.get_ref<const std::string&>(); !words.empty())
                texts.Set(*number, words);
        }
    });
    return texts;
}

}  // namespace zarn
