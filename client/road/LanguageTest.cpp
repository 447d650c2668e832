#include "client/app/config/ClientContext.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/testing/Pressable.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationSystem.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/text/TextLabel.h"
#include "server/content/Content.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"
#include "server/game/Residents.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/lobby/Lobby.h"
#include "shared/protocol/session/Locale.h"
#include "shared/protocol/talents/Talents.h"

#include <set>

namespace zarn {
namespace {

using enum LocationType;
using Words = std::set<std::string>;

/// Nobody can go there: they come with something that has just happened, or ask about it.
const std::set<LocationType> kMoments{BattlePassCollectAll,
                                      BattlePassRewardSelection,
                                      CaptchaConfirmWindow,
                                      ChestOpen,
                                      ChestPreview,
                                      CommonReward,
                                      EntityOpen,
                                      LeaguesScrollPreview,
                                      LeaguesTransfer,
                                      LobbyInvite,
                                      LobbyKick,
                                      LobbyMapSelection,
                                      LobbyModeSelection,
                                      PaymentMethodWindow,
                                      PostCombat,
                                      ProfileBattleModeFilter,
                                      Replay,
                                      UniversalReward,
                                      Url};

const std::set<LocationType> kOfOwnClan{PlayerClanInfo, PlayerClanParticipants, PlayerClanCalls};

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
    /// On the second day, when there are offers, and with quests.
    void StartWithMuchToSee() {
        StartAtMainScreen();
        OpenDarkArmy();
        Servers->Within([this](server::GameServer& server) {
            const server::Player& player = *server.PlayerOf(ClientContext::AccountId());
            server.TakeOutcome(server::MakeOutcomeOfMission(player, "siege", 0));
            server.Calendar.MoveOn(std::chrono::hours(24));
            for (const server::Clan& clan : server::Clan::All(server)) {
                m_names.insert(clan.Name().Str());
                m_names.insert(clan.Kept().Info->Description.Str());
            }
            for (const int id : server::Residents(server)) m_names.insert(server.Accounts.Get(id).Name.Str());
            m_somebody = server::Residents(server).front();
            m_someClan = server::Clan::All(server).front().Id();
        });
        StartClient(&InstallMainScene);
        Expect("offer", [this] {
            if (!IsInMain()) return false;
            if (Find("CloseOffer")) return true;
            if (SceneObject* const letter = Find("Close")) Tap(letter);
            return false;
        });
        Tap("CloseOffer");
        ExpectMainScreen();
    }
    void FoundClan() {
        Servers->Within([](server::GameServer& server) {
            const auto info = New<PublicClanDetailedInfo>();
            info->PublicClanInfo = New<PublicClanSettingsInfo>();
            info->PublicClanInfo->Language = LocaleEngineEnum::English;
            info->PublicClanInfo->MinJoinDivision = 1;
            info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
            info->PublicClanInfo->PublicClanInfo->Name = "Xyz";
            info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>();
            server::Clan::Found(server, ClientContext::AccountId(), info);
        });
        Settle();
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
        for (const Pressable& tab : AllPressable()) {
            if (!tab.Name.ends_with("Tab") || !tab.IsReachable()) continue;
            Tap(tab.Object);
            Settle();
            EXPECT_THAT(OldTexts(), testing::IsEmpty()) << tab.Name;
        }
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
            if (!label->IsActiveAndEnabled() || label->Object().Name == "Message" || m_names.contains(text))
                continue;
            const auto isOld = [this](const std::string& word) { return m_old.contains(word); };
            if (std::ranges::any_of(WordsOf(text), isOld))
                old.push_back(fmt::format("{}: {}", label->Object().Name, text));
        }
        return old;
    }

    template <class T>
    static int IdOf(std::string_view name) {
        return server::Content::Standard().IdOf<T>(name);
    }
    /// Of those in the part of that name.
    void TapFirst(std::string_view part) {
        for (const Pressable& one : AllPressable()) {
            if (one.Name.contains(part) && one.IsReachable()) return Tap(one.Object);
        }
        for (const Pressable& one : AllPressable()) fmt::print("{}\n", one.Name);
        ADD_FAILURE() << part;
    }

    void Open(LocationType place) {
        const auto competition = [this] {
            return Get<PersistentCompetitionsRepository>().ActiveCompetitions().at(0)->CompetitionId;
        };
        const auto with = [this, place]<class T>(std::shared_ptr<T> data) {
            Get<ScreenDispatcher>().GoTo({place, std::move(data)});
        };
        switch (place) {
            case EntityInfo:
                return with(
                    std::make_shared<EntityInfoDataToGo>(Get<BattleDictionaryDataSource>().UnitTypes()[0]));
            case Chat:
                return with(std::make_shared<ChatDataToGo>(ChatTypeEnum::Common));
            case Competition:
                return with(std::make_shared<CompetitionDataToGo>(competition()));
            case CompetitionRating:
                return with(std::make_shared<CompetitionRatingDataToGo>(competition(), 0));
            case MatchingNotifyWindow:
                return with(std::make_shared<MatchingNotifyDataToGo>(competition()));
            case MatchingSubscribeWindow:
                return with(std::make_shared<MatchingSubscribeDataToGo>(competition()));
            case OfferGoodsPreview:
                return with(std::make_shared<OfferGoodsPreviewDataToGo>(
                    Get<shop::ShopContentRepository>().ShopGoods().at(0).ClientGoods));
            case RateUsWindow:
                return with(std::make_shared<RateUsWindowDataToGo>("", /*showNativeWindow=*/false));
            case Offer:
                return with(std::make_shared<OfferDataToGo>(
                    Get<offers::IActiveOffersSource>().CurrentOffers().at(0)));
            case LocationType::Profile:
                return Get<IProfileShowDataService>().ShowProfile(m_somebody);
            case TalentWindow:
                return with(std::make_shared<TalentsDataToGo>(IdOf<MilestoneElement>("DeepPockets1")));
            case ClanInfoWindow:
                return TaskUtils::HVForget(
                    Get<clans::ClanInfoUIService>().TryShowClanInfoWindowAsync(m_someClan));
            case Lobby:
                return TaskUtils::HVForget(Get<lobby::LobbyCreationService>().CreateLobbyAsync(
                    LobbyTypeEnum::LOBBY, MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C1x1,
                    {}));
            case MainScreenQuest:
                return TapFirst("SideIcons");
            case InboxLetter:
                Open(InboxList);
                Settle();
                return TapFirst("Letters");
            default:
                return with(std::shared_ptr<const IDataToGo>());
        }
    }

 private:
    static Words WordsOfDictionary() {
        Words words;
        for (const auto& [id, text] : Localization::Instance().CurrentStrings()) words.merge(WordsOf(text));
        return words;
    }

    std::set<std::string> m_names;
    int m_somebody = 0, m_someClan = 0;
    bool m_isGerman = false;
    Words m_old;
};

TEST_F(LanguageTest, WhateverIsOpenFollowsTheLanguage) {
    StartWithMuchToSee();
    for (const auto& [name, number] : EnumNames(LocationType{}).Members()) {
        const LocationType place{number};
        if (Get<ScreenDispatcher>().HasLocation(place) && !kMoments.contains(place) &&
            !kOfOwnClan.contains(place))
            Visit(place);
    }
    FoundClan();
    for (const LocationType place : kOfOwnClan) Visit(place);
}

}  // namespace
}  // namespace zarn
