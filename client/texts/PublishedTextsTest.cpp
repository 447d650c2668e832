#include <gmock/gmock.h>

#include <regex>

#include "client/texts/BuiltInTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/device/SystemLanguage.h"
#include "platform/testing/TestFolder.h"
#include "server/content/Balance.h"
#include "server/content/DictionaryFiles.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn {
namespace {

TEST(PublishedTexts, AreThoseOfTheClientAndThoseOfTheContent) {
    HolmvikByteBuffer file(server::FileOf(*server::MakeEnglishTexts(EnumNames(LocalizationStringIds{}))));
    Input input(file);
    SerializationContext context;
    const auto english =
        boost::static_pointer_cast<LocalizationDictionary>(SerializerManager(context).readObject(input));
    EXPECT_EQ(english->Text[static_cast<int>(LocalizationStringIds::OK)], "OK");
    EXPECT_EQ(english->Text[server::Content::Standard().Get<UnitType>("ShieldOrc").Name], "Shield Orc");
}

TEST(PublishedTexts, WhatATranslationLacksStaysEnglishAlsoBeforeTheLogon) {
    const TestFolder folder;
    const std::filesystem::path content = folder.Path / "content";
    std::filesystem::copy(server::Content::Standard().Folder(), content,
                          std::filesystem::copy_options::recursive);
    WriteFile(content / "texts/French.json", R"({"OK": "D'accord", "CANCEL": ""})");
    WriteFile(content / "texts/FrenchContent.json", R"({"Footman": ""})");
    const server::Content rules(content.string());

    const Map<int, Text> published =
        server::MakeTexts(LocaleEngineEnum::Français, EnumNames(LocalizationStringIds{}), rules)->Text;
    EXPECT_EQ(published[rules.Get<UnitType>("Footman").Name], "Footman");
    const Map<int, Text> builtIn = ReadBuiltInTexts(SystemLanguage::French, folder.Path);
    for (const auto& [id, text] : builtIn) EXPECT_EQ(text, published[id]) << id;
    EXPECT_EQ(builtIn[static_cast<int>(LocalizationStringIds::OK)], "D'accord");
    EXPECT_EQ(builtIn[static_cast<int>(LocalizationStringIds::CANCEL)], "Cancel");
}

TEST(PublishedTexts, TellTheRulesOfTheTournamentThatTheServersHave) {
    using enum LocalizationStringIds;
    const auto& rules = server::Content::Standard().Balance().Competition;
    const std::vector<int> wanted{static_cast<int>(rules.BattlesEvery / std::chrono::minutes(1)),
                                  rules.MostBattles,
                                  rules.PointsOfVictory,
                                  rules.PointsOfDefeat,
                                  rules.CrownsOfFirst,
                                  rules.CrownsOfFirstTen,
                                  rules.CrownsOfOthers};
    for (const auto language : {LocaleEngineEnum::English, LocaleEngineEnum::Deutsch}) {
        const auto texts = server::MakeTexts(language, EnumNames(LocalizationStringIds{}));
        std::vector<int> numbers;
        for (const LocalizationStringIds id : {STAGES_HINT_1, STAGES_HINT_2, STAGES_HINT_3}) {
            const std::string text = texts->Text[static_cast<int>(id)].Str();
            static const std::regex kNumber("[0-9]+");
            for (std::sregex_iterator i(text.begin(), text.end(), kNumber), end; i != end; ++i)
                numbers.push_back(std::stoi(i->str()));
        }
        EXPECT_EQ(numbers, wanted) << language;
    }
}

}  // namespace
}  // namespace zarn
