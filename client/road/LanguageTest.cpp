#include "client/data/ScreenLocationData.h"
#include "client/data/locations/LocationConverter.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "server/content/DictionaryFiles.h"
#include "shared/protocol/dictionaries/Localization.h"

namespace zarn {
namespace {

using enum LocaleEngineEnum;

class LanguageTest : public TestMainScene {
 protected:
    using Words = std::set<std::string>;

    static Words WordsOf(LocaleEngineEnum language) {
        Words words;
        for (const auto& [id, text] : server::MakeTexts(language, EnumNames(LocalizationStringIds{}))->Text)
            words.insert(text.Str());
        return words;
    }
    /// As the settings do, once the texts have come.
    void Speak(LocaleEngineEnum language) {
        auto& locales = Get<PersistentLocalizationRepository>();
        const auto& enabled = locales.EnabledLocales();
        const auto locale = std::ranges::find(enabled, language, &HolmvikLocale::Language);
        ASSERT_NE(locale, enabled.end());
        locales.SetCurrentLocale(*locale,
                                 server::MakeTexts(language, EnumNames(LocalizationStringIds{}))->Text);
        RunFor(Seconds(1));
    }
    /// All that fill the screen.
    std::vector<ScreenLocationData> Sections() {
        std::vector<ScreenLocationData> sections;
        for (const auto& [name, value] : EnumNames(LocationType{}).Members()) {
            const auto place = static_cast<LocationType>(value);
            const bool needsData = place == LocationType::Competition || place == LocationType::EntityInfo ||
                                   place == LocationType::Lobby;
            if (needsData || place == LocationType::Url || !Get<ScreenDispatcher>().HasLocation(place))
                continue;
            if (std::dynamic_pointer_cast<SectionUILayer>(Get<UILayerStorage>().GetUILayer(place)))
                sections.push_back({place});
        }
        const std::vector<Text> footman{"EntityInfo", "Unit", "10"};
        sections.push_back(Get<LocationConverter>().GetScreenLocationData(footman));
        return sections;
    }
};

TEST_F(LanguageTest, NoScreenKeepsAWordOfTheOldLanguage) {
    StartAtMainScreen();
    const Words german = WordsOf(Deutsch);
    Words english = WordsOf(English);
    std::erase_if(english, [&](const std::string& word) { return german.contains(word); });
    for (const ScreenLocationData& section : Sections()) {
        Get<ScreenDispatcher>().GoTo(section);
        RunFor(Seconds(2));
        Speak(Deutsch);
        Words left;
        for (const std::string& text : ShownTexts()) {
            if (english.contains(text)) left.insert(text);
        }
        EXPECT_THAT(left, testing::IsEmpty()) << EnumText(section.LocationType);
        Speak(English);
    }
}

}  // namespace
}  // namespace zarn
