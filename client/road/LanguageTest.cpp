#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationSystem.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/session/Locale.h"

#include <set>

namespace zarn {
namespace {

using Words = std::set<std::string>;

/// What stands between blanks, digits and signs.
Words WordsOf(std::string_view text) {
    Words words;
    std::string word;
    for (const char letter : text) {
        if (std::isalpha(static_cast<unsigned char>(letter)) || static_cast<signed char>(letter) < 0) {
            word += letter;
        } else if (!word.empty()) {
            words.insert(std::exchange(word, {}));
        }
    }
    if (!word.empty()) words.insert(word);
    return words;
}

class LanguageTest : public TestMainScene {
 protected:
    static Words WordsOfDictionary() {
        Words words;
        for (const auto& [id, text] : Localization::Instance().CurrentStrings()) words.merge(WordsOf(text));
        return words;
    }

    /// As the player does in the settings.
    void Choose(LocaleEngineEnum language) {
        auto& localization = Get<PersistentLocalizationRepository>();
        const Words before = WordsOfDictionary();
        const auto& enabled = localization.EnabledLocales();
        const auto locale = std::ranges::find(enabled, language, &HolmvikLocale::Language);
        bool isDone = false;
        Get<ILocalizationUpdater>().UpdateLocalization(
            localization.GetResourceDescriptionForLocale(**locale), [&] { isDone = true; },
            [](ConnectorStateErrors error) { ADD_FAILURE() << EnumText(error); }, *locale);
        Expect("language", [&] { return isDone; });
        m_old.clear();
        std::ranges::set_difference(before, WordsOfDictionary(), std::inserter(m_old, m_old.end()));
        Settle();
    }

    /// The texts on the screen that still speak the language before.
    std::vector<std::string> OldTexts() const {
        std::vector<std::string> old;
        for (const TextLabel* label : Scenes::Current().Active().GetComponents<TextLabel>()) {
            if (!label->IsActiveAndEnabled()) continue;
            for (const std::string& word : WordsOf(label->ParsedText())) {
                if (!m_old.contains(word)) continue;
                old.push_back(fmt::format("{}: {}", label->Object().Name, label->ParsedText()));
                break;
            }
        }
        return old;
    }

    /// What a place cannot be opened without; null for nothing.
    std::shared_ptr<const IDataToGo> DataFor(LocationType place) {
        using enum LocationType;
        const ModeInfo duel{MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C1x1};
        const auto competition = [this] {
            return Get<PersistentCompetitionsRepository>().ActiveCompetitions().at(0)->CompetitionId;
        };
        switch (place) {
            case EntityInfo:
                return std::make_shared<EntityInfoDataToGo>(Get<BattleDictionaryDataSource>().UnitTypes()[0]);
            case Chat:
                return std::make_shared<ChatDataToGo>(ChatTypeEnum::Common);
            case Competition:
                return std::make_shared<CompetitionDataToGo>(competition());
            case CompetitionRating:
                return std::make_shared<CompetitionRatingDataToGo>(competition(), 0);
            case MatchingNotifyWindow:
                return std::make_shared<MatchingNotifyDataToGo>(duel);
            case MatchingSubscribeWindow:
                return std::make_shared<MatchingSubscribeDataToGo>(duel);
            case OfferGoodsPreview:
                return std::make_shared<OfferGoodsPreviewDataToGo>(
                    Get<shop::ShopContentRepository>().ShopGoods().at(0).ClientGoods);
            case RateUsWindow:
                return std::make_shared<RateUsWindowDataToGo>("", /*showNativeWindow=*/false);
            default:
                return nullptr;
        }
    }

 private:
    Words m_old;
};

TEST_F(LanguageTest, WhateverIsOpenFollowsTheLanguage) {
    StartAtMainScreen();
    OpenDarkArmy();
    auto& screens = Get<ScreenDispatcher>();
    bool isGerman = false;
    for (const auto& [name, number] : EnumNames(LocationType{}).Members()) {
        const LocationType place{number};
        if (place == LocationType::Url || !screens.HasLocation(place)) continue;
        SCOPED_TRACE(name);
        screens.GoTo({place, DataFor(place)});
        Settle();
        if (!screens.IsLocationActive(place)) {
            ADD_FAILURE() << "not open";
            continue;
        }
        isGerman = !isGerman;
        Choose(isGerman ? LocaleEngineEnum::Deutsch : LocaleEngineEnum::English);
        LookAt(fmt::format("language-{}", name));
        EXPECT_THAT(OldTexts(), testing::IsEmpty());
        if (static_cast<int>(place) < 100) screens.CloseWindow(place);
        Settle();
    }
}

}  // namespace
}  // namespace zarn
