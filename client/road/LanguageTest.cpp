#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationSystem.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"
#include "server/game/Residents.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/session/Locale.h"

#include <set>

namespace zarn {
namespace {

using enum LocationType;
using Words = std::set<std::string>;

/// Nobody can go there by himself: they come with something that has happened, or need something that the
/// player of this test does not have.
const std::set<LocationType> kLeftOut{BattlePassCollectAll,
                                      BattlePassRewardSelection,
                                      CaptchaConfirmWindow,
                                      ChestOpen,
                                      ChestPreview,
                                      ClanEditEmblemWindow,
                                      ClanInfoWindow,
                                      ClanList,
                                      CommonReward,
                                      EntityInfo,
                                      EntityOpen,
                                      InboxLetter,
                                      LeaguesScrollPreview,
                                      LeaguesTransfer,
                                      Lobby,
                                      LobbyInvite,
                                      LobbyKick,
                                      LobbyMapSelection,
                                      LobbyModeSelection,
                                      MainScreenQuest,
                                      MatchingNotifyWindow,
                                      MatchingSubscribeWindow,
                                      Offer,
                                      PaymentMethodWindow,
                                      PlayerClanCalls,
                                      PlayerClanInfo,
                                      PlayerClanParticipants,
                                      PostCombat,
                                      ProfileBattleModeFilter,
                                      Replay,
                                      TalentWindow,
                                      UniversalReward,
                                      Url};

/// What stands between blanks, digits and signs. A single letter says nothing.
Words WordsOf(std::string_view text) {
    Words words;
    std::string word;
    for (const char letter : std::string(text) + ' ') {
        if (std::isalpha(static_cast<unsigned char>(letter)) || static_cast<signed char>(letter) < 0) {
            word += letter;
        } else {
            if (word.size() > 1) words.insert(word);
            word.clear();
        }
    }
    return words;
}

class LanguageTest : public TestMainScene {
 protected:
    /// Nobody translates them.
    void LearnNames() {
        Servers->Within([this](server::GameServer& server) {
            for (const server::Clan& clan : server::Clan::All(server)) m_names.insert(clan.Name().Str());
            for (const int id : server::Residents(server)) m_names.insert(server.Accounts.Get(id).Name.Str());
            m_somebody = server::Residents(server).front();
        });
    }

    void Visit(LocationType place) {
        SCOPED_TRACE(EnumText(place));
        auto& screens = Get<ScreenDispatcher>();
        Open(place);
        if (!RunUntil([&] { return screens.IsLocationActive(place); }, Seconds(5))) {
            ADD_FAILURE() << "It does not open";
            return;
        }
        Settle();
        m_isGerman = !m_isGerman;
        Choose(m_isGerman ? LocaleEngineEnum::Deutsch : LocaleEngineEnum::English);
        LookAt(fmt::format("language-{}", EnumText(place)));
        EXPECT_THAT(OldTexts(), testing::IsEmpty());
        if (dynamic_cast<WindowUILayer*>(Get<UILayerStorage>().GetUILayer(place).get()))
            screens.CloseWindow(place);
        Settle();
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

    /// What still speaks the language before, but for names and for what players have written.
    std::vector<std::string> OldTexts() const {
        std::vector<std::string> old;
        for (const TextLabel* label : Scenes::Current().Active().GetComponents<TextLabel>()) {
            const std::string text = label->ParsedText();
            if (!label->IsActiveAndEnabled() || label->Object().Name == "Message" || m_names.contains(text) ||
                IsTechnical(*label))
                continue;
            const auto isOld = [this](const std::string& word) { return m_old.contains(word); };
            if (std::ranges::any_of(WordsOf(text), isOld))
                old.push_back(fmt::format("{}: {}", label->Object().Name, text));
        }
        return old;
    }

    void Open(LocationType place) {
        const auto competition = [this] {
            return Get<PersistentCompetitionsRepository>().ActiveCompetitions().at(0)->CompetitionId;
        };
        const auto with = [this, place]<class T>(std::shared_ptr<T> data) {
            Get<ScreenDispatcher>().GoTo({place, std::move(data)});
        };
        switch (place) {
            case Chat:
                return with(std::make_shared<ChatDataToGo>(ChatTypeEnum::Common));
            case Competition:
                return with(std::make_shared<CompetitionDataToGo>(competition()));
            case CompetitionRating:
                return with(std::make_shared<CompetitionRatingDataToGo>(competition(), 0));
            case OfferGoodsPreview:
                return with(std::make_shared<OfferGoodsPreviewDataToGo>(
                    Get<shop::ShopContentRepository>().ShopGoods().at(0).ClientGoods));
            case RateUsWindow:
                return with(std::make_shared<RateUsWindowDataToGo>("", /*showNativeWindow=*/false));
            case LocationType::Profile:
                return Get<IProfileShowDataService>().ShowProfile(m_somebody);
            default:
                return with(std::shared_ptr<const IDataToGo>());
        }
    }

 private:
    /// The line with build and session: a checksum can end like a word.
    static bool IsTechnical(const TextLabel& label) {
        const Transform* above = label.Object().GetTransform().Parent();
        return above && above->Object().GetComponent<UIMenuDevelopmentLabel>();
    }

    static Words WordsOfDictionary() {
        Words words;
        for (const auto& [id, text] : Localization::Instance().CurrentStrings()) words.merge(WordsOf(text));
        return words;
    }

    std::set<std::string> m_names;
    int m_somebody = 0;
    bool m_isGerman = false;
    Words m_old;
};

TEST_F(LanguageTest, WhateverIsOpenFollowsTheLanguage) {
    ExpectedErrors = testing::_;  // some places miss what the game would have brought the player there with
    StartAtMainScreen();
    OpenDarkArmy();
    LearnNames();
    for (const auto& [name, number] : EnumNames(LocationType{}).Members()) {
        const LocationType place{number};
        if (Get<ScreenDispatcher>().HasLocation(place) && !kLeftOut.contains(place)) Visit(place);
    }
}

}  // namespace
}  // namespace zarn
