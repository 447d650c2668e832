/*
 * Opens windows and sections of the client, switches between English and German while each is
 * open, and checks that no words of the former language stay on the screen and that no unexpected
 * errors are logged. Start has to come first, because it collects the ids and the players' own
 * texts that the later steps use. ExpectToFollow is the check itself; Visit wraps it for places
 * that can be opened directly, while the lobby, battle and clan tests first bring about on the
 * server or in the client what their windows need.
 */
#include "client/app/config/ClientContext.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/testing/OldWords.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/road/testing/Places.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationSystem.h"
#include "core/tasks/TaskUtils.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"
#include "server/game/Lobbies.h"
#include "server/game/Residents.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

using enum LocationType;

// Shared by the lobbies, the reminders and the subscription, so that they all speak of the same
// mode.
constexpr ModeInfo kTeamsOfTwo{MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2};

class LanguageTest : public TestMainScene {
 protected:
    /// Teams meet each five minutes, and may gather again a minute later.
    void Start(std::chrono::seconds sinceTeamsMet = std::chrono::seconds(90)) {
        // The clock is moved before the main screen is opened, so the client finds the teams'
        // timetable already at the wanted point.
        Servers->Within([=](server::GameServer& server) {
            constexpr std::chrono::minutes kBetweenBattles{5};
            const TimeSpan since = server.Calendar.Now() - server.Calendar.Today();
            // Goes to the next five-minute mark and then on by the offset. At 12:03:00 the
            // remainder is 3 minutes, so the clock moves by 5 - 3 + 1.5 = 3.5 minutes, to
            // 12:06:30. Exactly on a mark it moves a full period more.
            server.Calendar.MoveOn(std::chrono::duration_cast<server::Milliseconds>(
                kBetweenBattles - since % kBetweenBattles + sinceTeamsMet));
        });
        StartAtMainScreen();
        OpenDarkArmy();
        Servers->Within([this](server::GameServer& server) {
            // What players have written is the same in both languages, so the check has to know it
            // and not take it for a leftover.
            m_written = WrittenByPlayers(server);
            m_somebody = server::Residents(server).front();
            m_unit = server.Rules.IdOf<UnitType>("Footman");
        });
    }

    /// Turns to the other language, as the player does in the settings.
    void ExpectToFollow(LocationType place) {
        SCOPED_TRACE(EnumText(place));
        // Waits until the place is open, so callers may come here right after they have set off
        // something that opens it later.
        Expect(EnumText(place).c_str(), [&] { return Ways().IsOpen(place); });
        Settle();
        // Has to be made before the switch, while the former language is still shown, and after
        // Settle, so that the window is complete.
        const OldWords old;
        // The direction alternates from one place to the next: the first goes to German, the
        // second back to English. A place is therefore checked in one direction per call.
        m_isGerman = !m_isGerman;
        Choose(m_isGerman ? LocaleEngineEnum::Deutsch : LocaleEngineEnum::English);
        LookAt(fmt::format("language-{}", EnumText(place)));
        EXPECT_THAT(old.OnScreen(m_written), testing::IsEmpty());
        EXPECT_THAT(Logged(DebugLevel::Error), ExpectedErrors);
        // Otherwise the errors of this place would be counted against the next one too.
        ForgetLog();
    }
    void Visit(LocationType place) {
        Ways().Open(place);
        ExpectToFollow(place);
        Close(place);
    }
    /// All of those that need nothing but the way there. For windows that come with something that has
    /// happened, the tests of their features change the language wherever they look (SessionGuiTest::LookAt).
    void VisitAll(const std::function<bool(LocationType)>& isMeant) {
        for (const LocationType place : Ways().All()) {
            // Visit closes the place again, so the next one doesn't start with this window still
            // open.
            if (isMeant(place)) Visit(place);
        }
    }
    void Go(LocationType place, std::shared_ptr<const IDataToGo> data = nullptr) {
        // The data is optional; a place that needs none gets a null pointer.
        Get<ScreenDispatcher>().GoTo({place, std::move(data)});
    }
    void Close(LocationType place) {
        Ways().Close(place);
        Settle();
    }

 private:
    Places Ways() const {
        // Built anew at each call from the container of the active scene, so it stays right after
        // a change of scene or a restart of the client. The unit and the player are zero until
        // Start has set them.
        return Places(*Client->Containers.Of(Client->Scenes.Active()), m_unit, m_somebody);
    }

    void Choose(LocaleEngineEnum language) {
        auto& localization = Get<PersistentLocalizationRepository>();
        const auto& enabled = localization.EnabledLocales();
        // The language has to be among the enabled ones, since the result of the search is used
        // directly.
        const auto locale = std::ranges::find(enabled, language, &HolmvikLocale::Language);
        bool isDone = false;
        Get<ILocalizationUpdater>().UpdateLocalization(
            localization.GetResourceDescriptionForLocale(**locale), [&] { isDone = true; },
            [](ConnectorStateErrors error) { ADD_FAILURE() << EnumText(error); }, *locale);
        // The update reports back through a callback that writes to a local variable, so the wait
        // belongs in this method. After an error isDone stays false, and the failure has already
        // been noted.
        Expect("language", [&] { return isDone; });
        Settle();
    }

    std::vector<std::string> m_written;
    int m_somebody = 0, m_unit = 0;
    // Has to agree with what the client shows. It starts as English and changes only in
    // ExpectToFollow.
    bool m_isGerman = false;
};

TEST_F(LanguageTest, WindowsFollow) {
    Start();
    // Together with SectionsFollow this covers every place of Ways().All() once: the enumeration
    // is split at Mission, which itself belongs to the sections.
    VisitAll([](LocationType place) { return place < Mission; });
}

TEST_F(LanguageTest, SectionsFollow) {
    Start();
    VisitAll([](LocationType place) { return place >= Mission; });
}

TEST_F(LanguageTest, LobbiesFollow) {
    Start();
    const int ownId = ClientContext::AccountId();
    int leader = 0, guest = 0;
    Servers->Within([&](server::GameServer& server) {
        const std::vector<int> residents = server::Residents(server);
        leader = residents.at(0);
        guest = residents.at(1);
        // The invitation comes from somebody else's lobby, as the player can't be invited to his
        // own.
        server::OpenLobby::Create(server, leader, LobbyTypeEnum::LOBBY, FactionEnum::DARK,
                                  kTeamsOfTwo.MultiplayerMissionType, kTeamsOfTwo.MissionPlayersConfig)
            .Invite(ownId);
    });
    ExpectToFollow(LobbyInvite);
    Tap("Decline");
    Settle();

    TaskUtils::HVForget(Get<lobby::LobbyCreationService>().CreateLobbyAsync(
        LobbyTypeEnum::LOBBY, kTeamsOfTwo.MultiplayerMissionType, kTeamsOfTwo.MissionPlayersConfig, {}));
    // The creation isn't awaited, so the repository tells when the lobby is there. Its id is read
    // only after that.
    Expect("lobby", [this] { return Get<lobby::LobbyRepository>().IsInLobbyNow().Value(); });
    Servers->Within([&](server::GameServer& server) {
        const int id = Get<lobby::LobbyRepository>().CurrentLobbyId;
        // Nobody else comes meanwhile.
        server.Kept.Edit<server::KeptLobby>(id).SeatsChanged = server.Calendar.Now() + std::chrono::hours(1);
        // Somebody has to sit in the second seat before there is anyone to kick.
        server::OpenLobby(server, id).Join(guest, FactionEnum::DARK);
    });
    Expect("guest", [] { return Find("Kick") != nullptr; });
    ExpectToFollow(Lobby);
    Tap("Kick");  // out of the seat, and then out of the lobby
    Expect("button", [] { return Find("Action") != nullptr; });
    Settle();  // the answer may come after the news
    Tap("Action");
    ExpectToFollow(LobbyKick);
    Close(LobbyKick);
    Tap("MapButton");
    ExpectToFollow(LobbyMapSelection);
    Close(LobbyMapSelection);
    TaskUtils::HVForget(
        Get<lobby::ModeSelectionWindowUIService>().GetModeInfo(LobbyTypeEnum::LOBBY, {}, true, {}));
    ExpectToFollow(LobbyModeSelection);
    Close(LobbyModeSelection);

    Go(MainScreen);
    ExpectMainScreen();
    TaskUtils::HVForget(Get<lobby::LobbyCreationService>().CreateLobbyAsync(
        LobbyTypeEnum::TEAM, kTeamsOfTwo.MultiplayerMissionType, kTeamsOfTwo.MissionPlayersConfig, {}));
    Expect("team", [this] { return Get<lobby::LobbyRepository>().IsInLobbyNow().Value(); });
    // The same place as before, but now for a team. Five switches have gone before, so this one
    // leads from German to English.
    ExpectToFollow(Lobby);
}

TEST_F(LanguageTest, BattlesFollow) {
    Start(std::chrono::seconds(5));  // until the next ones can gather a reminder is offered
    Go(MatchingNotifyWindow, std::make_shared<MatchingNotifyDataToGo>(kTeamsOfTwo));
    ExpectToFollow(MatchingNotifyWindow);
    Close(MatchingNotifyWindow);
    Go(MatchingSubscribeWindow, std::make_shared<MatchingSubscribeDataToGo>(kTeamsOfTwo));
    ExpectToFollow(MatchingSubscribeWindow);
    Close(MatchingSubscribeWindow);

    Servers->Within([](server::GameServer& server) {
        const server::Player& player = *server.PlayerOf(ClientContext::AccountId());
        const server::Outcome outcome = server::MakeOutcome<PvpBattleResult>(player, "team", /*hasWon=*/true);
        // The other side gets the account of a resident, so that the result names a player whom
        // the server knows.
        outcome.Result->BaseResult->SideStatistics[1]->AccountId = server::Residents(server).front();
        server.TakeOutcome(outcome);
    });
    ExpectToFollow(Replay);
    Tap("LeaveSheet");
    ExpectMainScreen();
    Tap("OpenAvatar");
    // Each tap waits for what the one before has brought up, because the profile and its battles
    // appear some frames later.
    Expect("profile", [] { return Find("BattlesTab") != nullptr; });
    Tap("BattlesTab");
    Expect("battle", [] { return Find("RightPlayers") != nullptr; });
    Settle();
    Tap("ModeFilter");
    ExpectToFollow(ProfileBattleModeFilter);
}

TEST_F(LanguageTest, ClansFollow) {
    Start();
    int clan = 0;
    Servers->Within([&](server::GameServer& server) {
        server::Clan joined = server::Clan::All(server).front();
        clan = joined.Id();
        joined.Add(ClientContext::AccountId());
    });
    // The player has joined on the server, behind the client's back. A new start lets the client
    // log on as a member, which the player's own clan places at the end need.
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    TaskUtils::HVForgetWithCancelling(Get<clans::ClanInfoUIService>().TryShowClanInfoWindowAsync(clan));
    ExpectToFollow(ClanInfoWindow);
    Close(ClanInfoWindow);
    for (const LocationType place : {PlayerClanInfo, PlayerClanParticipants}) Visit(place);
}

}  // namespace
}  // namespace zarn
