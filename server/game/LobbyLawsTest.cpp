/*
 * Runs a random but repeatable life of four players against a game server with a real battle
 * server behind it, and looks for moments when what a client believes differs from what the server
 * keeps. Live either lets time pass or has one Friend act on what his own screen offers. Friend
 * builds his picture of the lobby solely from answers and notifications, as a client would. After
 * each step Check compares that picture with the kept lobby and looks for members who hold up the
 * others. At the first failure the run stops and the last part of its story is printed.
 */
#include <gtest/gtest.h>

#include "platform/testing/SettingOr.h"
#include "platform/testing/TestFolder.h"
#include "server/battle/BattleServer.h"
#include "server/game/Lobbies.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::server {
namespace {

using std::chrono::seconds;
using enum MissionPlayersConfigEnum;

// An empty place gives 0, so looking for account 0 with FindIn finds the first free seat.
int PlayerAt(const auto& place) {
    return place->LobbyPlayerSlotInfo ? place->LobbyPlayerSlotInfo->AccountId : 0;
}
// Gives a reference to the place itself and not a copy of its contents, so a change made through
// it shows in the lobby. Null when nobody matches.
auto FindIn(const auto& places, int accountId) {
    const auto found =
        std::ranges::find(places, accountId, [](const auto& place) { return PlayerAt(place); });
    return found == places.end() ? nullptr : *found;
}

/// All that members see of it.
std::string Describe(const Lobby& lobby, bool isReady) {
    const auto army = [](const auto& place) {
        return place->LobbyPlayerSlotInfo ? place->LobbyPlayerSlotInfo->SelectedFaction : FactionEnum::NONE;
    };
    // Client and server are compared by this text, so a failure shows both sides in full. Whatever
    // is left out here may differ unnoticed.
    std::string text =
        fmt::format("{} {} {} of {}, {} on {}{}, seats", lobby.LobbyPrivacy, lobby.LobbyType, lobby.LobbyId,
                    lobby.LeaderAccountId, lobby.PlayersConfig,
                    lobby.MissionDescription ? lobby.MissionDescription->Id : 0, isReady ? ", ready" : "");
    for (const auto& seat : lobby.LobbySlots) text += fmt::format(" {} {}", PlayerAt(seat), army(seat));
    text += ", asked";
    for (const auto& guest : lobby.InviteSlots)
        text += fmt::format(" {} {} {}", PlayerAt(guest), army(guest), guest->PlayerInviteStatus);
    text += ", watching";
    for (const auto& watcher : lobby.SpectatorSlots) text += fmt::format(" {}", PlayerAt(watcher));
    return text;
}

/// A player's client as far as lobbies go: it knows what it has heard.
class Friend {
 public:
    explicit Friend(TestServer& servers) : m_servers(servers) { Start(servers.Enter()); }

    int Id() const { return m_id; }
    DirectPlayer& Player() const { return *m_player; }
    bool IsPlaying() const { return m_player != nullptr; }
    bool IsInBattle() const { return m_player && !m_player->IsInMainScene; }
    // A player who is in a battle or whose line is cut cannot follow his lobby, so he can neither
    // act in it nor be held to what he sees.
    bool IsThere() const { return m_player && !IsInBattle() && !m_player->IsCut(); }
    /// Windows come only to who waits for no battle.
    bool CanRead() const { return IsThere() && !IsReady && !m_servers.Game.Matching.IsWaiting(*m_player); }
    const Lobby* Room() const { return m_room.get(); }
    std::string Sight() const { return m_room ? Describe(*m_room, IsReady) : "no lobby"; }

    /// Behind a yes the client waits for all the news.
    template <class... News, class Request>
    Ref<typename Request::Answer> Ask(const Ref<Request>& request) {
        // Old messages must go first, or news from an earlier request would pass for the answer to
        // this one.
        m_heard.clear();
        m_servers.Game.Answer(*m_player, *request);
        const auto answer = Heard<typename Request::Answer>();
        // News lists what must arrive together with a yes. With none listed the second part is
        // true by itself, and a refusal needs no news.
        EXPECT_TRUE(!answer->Confirm() || (Heard<News>() && ...)) << "the client waits for the rest";
        return answer;
    }
    template <class Request>
    Ref<Request> ForRoom(int accountId = 0) const {
        const auto request = New<Request>();
        request->LobbyId = m_room->LobbyId;
        // Some requests speak of the lobby alone and have no AccountId, so the field is set only
        // where it exists.
        if constexpr (requires { request->AccountId; }) request->AccountId = accountId;
        return request;
    }

    // Leaves the answer to the caller and does not enter the lobby, since a player may ask for one
    // and then not look at the answer.
    Ref<CreateLobbyAnswer> AskForLobby(LobbyTypeEnum type, MissionPlayersConfigEnum players) {
        const auto request = New<CreateLobbyRequest>();
        request->LobbyType = type;
        request->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
        request->PlayersConfig = players;
        request->SelectedFaction = Army;
        return Ask(request);
    }
    void Create(LobbyTypeEnum type, MissionPlayersConfigEnum players) {
        Enter(AskForLobby(type, players)->Lobby);
    }
    void Join(int lobbyId) {
        const auto request = New<JoinToLobbyRequest>();
        request->LobbyId = lobbyId;
        request->SelectedFaction = Army;
        auto answer = Ask(request);
        // The client leaves its old lobby before it asks again. If the second request were refused
        // he would have lost his lobby and gained none, so that counts as a failure.
        if (answer->Status == JoinToLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY) {
            Quit();
            answer = Ask(request);
            EXPECT_TRUE(answer->Confirm()) << "he has left his lobby for nothing";
        }
        if (answer->Confirm()) Enter(answer->Lobby);
    }
    void Quit() {
        EXPECT_TRUE(Ask(ForRoom<LobbyQuitRequest>())->Confirm());
        LeaveRoom();
    }

    void LoseLine() { m_player->Detach(m_line); }
    // Messages sent while the line was cut are heard now in their old order, as later news
    // replaces earlier. They are taken out of m_missed first, so that the next cut starts with an
    // empty list.
    void Restore() {
        LoginAnswer welcome;
        m_player->Attach(m_line, LoginRequest(), welcome);
        for (const Ref<Message>& message : std::exchange(m_missed, {})) Hear(message);
    }
    // The account number stays, so that StartGame brings the same player back. The logout has to
    // be handled while m_player still exists.
    void EndGame() {
        m_servers.Game.Handle(*m_player, *New<LogoutRequest>());
        m_player = nullptr;
        Forget();
    }
    void StartGame() { Start(m_servers.Enter(m_id)); }
    // Forgetting comes before the line is restored. Otherwise missed news of the lobby from before
    // the battle would be heard afterwards, and old invitations would seem open.
    void ComeBackFromBattle() {
        Forget();
        m_servers.Game.Battles().GiveUp(m_id);
        if (m_player->IsCut()) Restore();
        m_servers.Game.BeginMainScene(*m_player);
    }

    // Numbers of lobbies; a second invitation to the same one adds nothing.
    std::set<int> Invitations;
    bool IsReady = false, IsAway = false;
    FactionEnum Army = FactionEnum::LIGHT;

 private:
    void Start(std::shared_ptr<DirectPlayer> player) {
        m_player = std::move(player);
        m_id = m_player->AccountId;
        // The receiver is set before Restore attaches the line, so that nothing sent at the login
        // is lost. While the line is cut, messages are put aside instead of heard.
        m_player->OnMessage = [this](const Ref<Message>& message) {
            m_player && m_player->IsCut() ? m_missed.push_back(message) : Hear(message);
        };
        Restore();
    }
    // Clears what a newly started client would not know. The army is kept, because it is the
    // player's choice for his next lobby.
    void Forget() {
        LeaveRoom();
        m_missed.clear();
        Invitations.clear();
        IsAway = false;
    }
    // Whoever enters a lobby gives up a duel he may have asked for. The lobby is set before that
    // request, so that news arriving with the answer is applied to it.
    void Enter(const Ref<Lobby>& room) {
        m_room = room;
        Ask(New<CancelJoinToPvpRequest>());
    }
    void LeaveRoom() {
        m_room = nullptr;
        IsReady = false;
    }

    template <class T>
    Ref<T> Heard() const {
        for (const Ref<Message>& message : m_heard) {
            if (const auto found = boost::dynamic_pointer_cast<T>(message)) return found;
        }
        return nullptr;
    }
    // Each handler names its kind of news in its own parameter. The plus turns the lambda into a
    // plain function pointer, from which the type can be deduced; without it the call would not
    // compile.
    void Hear(const Ref<Message>& message) {
        m_heard.push_back(message);
        const auto on = [&]<class News>(void (*change)(Friend&, News&)) {
            if (auto* const news = dynamic_cast<News*>(message.get())) change(*this, *news);
        };
        // An invitation reaches a player who has no lobby, so it must be handled before the return
        // below.
        on(+[](Friend& self, InviteToLobbyNotification& news) {
            self.Invitations.insert(news.LobbyInfo->LobbyId);
        });
        // Late news about a lobby he has left has nothing to change, and the handlers below would
        // follow a null reference.
        if (!m_room) return;
        on(+[](Friend& self, ChangeLobbySlotsNotification& news) {
            self.m_room->LobbySlots = news.LobbySlots;
        });
        on(+[](Friend& self, ChangeLobbyInviteSlotsNotification& news) {
            self.m_room->InviteSlots = news.InviteSlots;
        });
        on(+[](Friend& self, ChangeLobbySpectatorSlotsNotification& news) {
            self.m_room->SpectatorSlots = news.SpectatorSlots;
        });
        // A player can stand both among the seats and among the invited, and Describe prints the
        // army from both lists, so both are changed.
        on(+[](Friend& self, ChangeLobbyPlayerFactionNotification& news) {
            if (const auto seat = FindIn(self.m_room->LobbySlots, news.AccountId))
                seat->LobbyPlayerSlotInfo->SelectedFaction = news.Faction;
            if (const auto place = FindIn(self.m_room->InviteSlots, news.AccountId))
                place->LobbyPlayerSlotInfo->SelectedFaction = news.Faction;
        });
        on(+[](Friend& self, ChangeLobbyMissionNotification& news) {
            self.m_room->MissionDescription = news.MissionDescription;
        });
        on(+[](Friend& self, ChangeLobbyPrivacyNotification& news) {
            self.m_room->LobbyPrivacy = news.LobbyPrivacy;
        });
        on(+[](Friend& self, ChangeLobbyBattleTypeNotification& news) {
            self.m_room->PlayersConfig = news.PlayersConfig;
        });
        // Readiness follows only what the server tells. The request to start does not set it, so a
        // missing notification shows up in Check.
        on(+[](Friend& self, LobbyMatchingStartedNotification&) { self.IsReady = true; });
        on(+[](Friend& self, MatchingCancellationNotification&) { self.IsReady = false; });
        on(+[](Friend& self, LobbyDisposedNotification&) { self.LeaveRoom(); });
    }

    TestServer& m_servers;
    Connection m_line{net::Descriptor()};
    std::shared_ptr<DirectPlayer> m_player;
    int m_id = 0;
    Ref<Lobby> m_room;
    // The first holds what was heard since the last request, the second what came while the line
    // was cut.
    std::vector<Ref<Message>> m_heard, m_missed;
};

/// Four friends do whatever their screens offer, and things happen to them.
class LobbyLaws : public testing::Test {
 protected:
    void Live(int acts) {
        for (int i = 0; i < 4; ++i) {
            m_friends.push_back(std::make_unique<Friend>(m_servers));
            // The pack is granted at the start so that a friend can also choose the dark army when
            // he changes sides.
            const int banners = m_servers.Game.Rules.IdOf<FeaturePackType>("DarkArmy");
            const Products won(List{New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, banners, 1)});
            m_servers.Game.Step(
                [&] { m_servers.Game.PurseOf(m_friends.back()->Id()).Grant(won, "test/dark army"); });
        }
        std::string story;
        // Stops at the first failure, since whatever follows a broken state would only hide its
        // cause.
        for (int i = 0; i < acts && !HasFailure(); ++i) {
            Friend& one = Any();
            story += Below(4) == 0 ? PassTime() : fmt::format("{} {}\n", one.Id(), Act(one));
            Check();
        }
        constexpr std::size_t kShown = 1000;
        // The end of the story matters most, so only its last 1000 characters are shown. The
        // smaller of the two lengths keeps the start from falling below zero when the story is
        // shorter.
        if (HasFailure()) ADD_FAILURE() << story.substr(story.size() - std::min(story.size(), kShown));
    }

 private:
    // Gives 0 up to bound - 1, so the bound must be at least 1. The plain remainder makes a seed
    // give the same choices on all platforms.
    int Below(int bound) { return static_cast<int>(m_random() % bound); }
    Friend& Any() { return *m_friends[Below(static_cast<int>(m_friends.size()))]; }

    std::string PassTime() {
        // Two times in three it is a short step of 1 to 5 seconds, otherwise 1 to 100, which is
        // enough to pass the limits for absence and unanswered invitations.
        const seconds time(1 + Below(Below(3) ? 5 : 100));
        // Both clocks move by the same amount. If only one did, absence and the dates kept by the
        // calendar would drift apart.
        clockIsAhead = clockIsAhead.load() + time;
        m_servers.Game.Calendar.MoveOn(time);
        // Players with a line must be heard from before the server advances, or a jump of 100
        // seconds would make them all seem absent.
        for (const auto& one : m_friends) {
            if (one->IsPlaying() && !one->Player().IsCut())
                one->Player().Accept(Ping());  // or he has no line
        }
        m_servers.Game.Advance();
        return fmt::format("{} s pass\n", time.count());
    }

    // The order of the questions matters: each later one relies on the earlier states being ruled
    // out. Past the third, the player is in the main scene and has a line.
    std::string Act(Friend& who) {
        if (!who.IsPlaying()) return who.StartGame(), "starts the game";
        if (who.IsInBattle()) {
            // He may have pressed that when he was called, and his client does not wait for the answer.
            if (!who.Player().IsCut() && Below(2)) who.AskForLobby(LobbyTypeEnum::TEAM, C2x2);
            return who.ComeBackFromBattle(), "comes back from the battle";
        }
        if (!who.IsThere()) {
            if (Below(2)) return who.Restore(), "has a line again";
            return who.EndGame(), who.StartGame(), "starts the game anew";
        }
        // The exchange gives the old state and sets the new one. Who was away comes back at once
        // and returns here; who was not goes away one time in 30, gets false here and is caught by
        // the next condition.
        if (std::exchange(who.IsAway, who.IsAway ? false : Below(30) == 0)) {
            m_servers.Game.Answer(who.Player(), *New<ClientResumeNotification>());
            return "looks at the game again";
        }
        if (who.IsAway) {
            m_servers.Game.Answer(who.Player(), *New<ClientPausedNotification>());
            return "looks at something else";
        }
        if (Below(30) == 0) return who.LoseLine(), "loses the line";
        if (Below(30) == 0) return who.EndGame(), "ends the game";
        if (!who.Invitations.empty() && Below(2)) return AnswerInvitation(who);
        if (!who.Room()) return ActOutside(who);
        if (Below(8) == 0) return who.Quit(), "leaves the lobby";
        return who.Room()->LeaderAccountId == who.Id() && Below(4) ? Lead(who) : ChangePlace(who);
    }

    std::string AnswerInvitation(Friend& who) {
        // The invitation is taken out whatever he answers, so it is used once. The lobby may have
        // ended meanwhile, so a refusal to let him in is no failure.
        const int lobby = who.Invitations.extract(who.Invitations.begin()).value();
        if (Below(3)) return who.Join(lobby), fmt::format("accepts {}", lobby);
        const auto decline = New<LobbyInviteDeclineRequest>();
        decline->LobbyId = lobby;
        who.Ask(decline);
        return fmt::format("declines {}", lobby);
    }

    std::string ActOutside(Friend& who) {
        switch (Below(4)) {
            case 0:
                return who.Create(LobbyTypeEnum::TEAM, Below(2) ? C2x2 : C3x3), "gathers a team";
            case 1:
                return who.Create(LobbyTypeEnum::LOBBY, Below(2) ? C1x1 : C2x2), "opens a lobby";
            case 2: {
                const auto list = who.Ask(New<GetLobbyListRequest>())->Lobbies;
                // An empty list must return here, for Below(0) would divide by zero.
                if (list.IsEmpty()) return "finds no lobby";
                const int lobby = list[Below(list.Count())]->LobbyId;
                return who.Join(lobby), fmt::format("joins {} by the list", lobby);
            }
        }
        // Reached when the draw is 3. The request is left standing, so a later invitation, lobby
        // or battle may meet a player who is still waiting.
        const auto duel = New<JoinToPvpRequest>();
        duel->FactionId = FactionEnum::LIGHT;
        duel->MissionType = MultiplayerMissionTypeEnum::PVP;
        duel->Players = C1x1;
        who.Ask(duel);
        return "asks for a duel";
    }

    std::string Lead(Friend& who) {
        const Lobby& room = *who.Room();
        const Friend& other = Any();
        // Looks at the list as the leader sees it, which is what his screen would offer him.
        const auto guest = FindIn(room.InviteSlots, other.Id());
        const bool isMember = guest && guest->PlayerInviteStatus == LobbyPlayerInviteStatusEnum::ACCEPTED;
        if (who.IsReady) {
            if (Below(4)) return "waits for the battle";
            who.Ask(who.ForRoom<CancelLobbyJoinToBattleRequest>());
            return "is not ready after all";
        }
        if (Below(3) == 0) {
            const auto start = who.ForRoom<LobbyJoinToBattleRequest>();
            start->LobbySlots = room.LobbySlots;
            const auto answer = who.Ask(start);
            // The start may be refused for good reasons, such as a team that is not complete, but
            // it must not end in an exception.
            EXPECT_NE(answer->Status, ConfirmationMessage::STATUS_EXCEPTION) << who.Sight();
            return "starts: " + answer->StatusText();
        }
        if (room.LobbyType == LobbyTypeEnum::LOBBY && Below(4) == 0) {
            const auto mode = who.ForRoom<ChangeBattleTypeRequest>();
            mode->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
            mode->PlayersConfig = Below(2) ? C1x1 : C2x2;
            // A change from four seats to two can leave the leader without one, so the new seats
            // must be told along with the mode and the map. Residents have to give way before he
            // does.
            who.Ask<ChangeLobbyBattleTypeNotification, ChangeLobbyMissionNotification,
                    ChangeLobbySlotsNotification>(mode);
            EXPECT_FALSE(IsKeptOutByResidents(who)) << who.Sight();
            return "changes the mode";
        }
        if (room.LobbyType == LobbyTypeEnum::LOBBY && Below(6) == 0) return Arrange(who);
        if (&other == &who) return "waits";
        if (isMember && Below(2)) {
            ChangeSeatOf(other.Id(), who);
            return fmt::format("changes the seat of {}", other.Id());
        }
        if (isMember) {
            who.Ask<ChangeLobbyInviteSlotsNotification>(who.ForRoom<ExcludeFromLobbyRequest>(other.Id()));
            return fmt::format("excludes {}", other.Id());
        }
        const auto answer =
            who.Ask<ChangeLobbyInviteSlotsNotification>(who.ForRoom<InviteToLobbyRequest>(other.Id()));
        // A yes promises that the other can see the invitation now. If he is ready, waiting for a
        // duel, cut off or in a battle, the server has to refuse.
        EXPECT_TRUE(!answer->Confirm() || other.CanRead()) << "he would wait in vain for " << other.Id();
        return fmt::format("invites {}", other.Id());
    }

    std::string Arrange(Friend& who) {
        if (Below(2)) {
            const auto privacy = who.ForRoom<SetLobbyPrivacyRequest>();
            privacy->LobbyPrivacy = Below(2) ? LobbyPrivacyEnum::PRIVATE : LobbyPrivacyEnum::PUBLIC;
            who.Ask<ChangeLobbyPrivacyNotification>(privacy);
            return "opens or closes the lobby";
        }
        // The maps are taken for the present number of players, so that the one chosen fits the
        // mode.
        const auto missions =
            MissionsOf(m_servers.Game.Rules, MultiplayerMissionTypeEnum::PVP, who.Room()->PlayersConfig);
        const auto map = who.ForRoom<ChangeLobbyMissionRequest>();
        map->Description = missions[Below(static_cast<int>(missions.size()))];
        who.Ask<ChangeLobbyMissionNotification>(map);
        return "chooses a map";
    }

    /// To a free one, or to none.
    void ChangeSeatOf(int accountId, Friend& leader) {
        const auto free = FindIn(leader.Room()->LobbySlots, 0);
        // Half the time he moves to a free seat if there is one. Otherwise he loses the seat he
        // has, and if he has none nothing is asked.
        if (free && Below(2)) {
            const auto sit = leader.ForRoom<ChangeLobbySlotRequest>(accountId);
            sit->TeamIndex = free->TeamIndex;
            sit->SlotIndex = free->SlotIndex;
            leader.Ask<ChangeLobbySlotsNotification>(sit);
        } else if (FindIn(leader.Room()->LobbySlots, accountId)) {
            leader.Ask<ChangeLobbySlotsNotification, ChangeLobbyInviteSlotsNotification>(
                leader.ForRoom<RemoveFromLobbySlotRequest>(accountId));
        }
    }

    std::string ChangePlace(Friend& who) {
        const Lobby& room = *who.Room();
        if (who.IsReady) return "waits for the battle";
        if (Below(5) == 0) {
            const auto army = who.ForRoom<SetFactionRequest>();
            army->Faction = who.Army == FactionEnum::LIGHT ? FactionEnum::DARK : FactionEnum::LIGHT;
            // The army is remembered only after a yes, since it is sent again with the next lobby
            // he creates or joins.
            if (who.Ask<ChangeLobbyPlayerFactionNotification>(army)->Confirm()) who.Army = army->Faction;
            return fmt::format("leads {}", who.Army);
        }
        const bool doesWatch = FindIn(room.SpectatorSlots, who.Id()) != nullptr;
        if (room.LobbyType == LobbyTypeEnum::LOBBY && Below(3) == 0) {
            if (!doesWatch) {
                who.Ask<ChangeLobbySlotsNotification>(who.ForRoom<AddLobbySpectatorRequest>(who.Id()));
                return "wants to watch";
            }
            // Back from watching he may find no seat, but not because residents hold them all.
            who.Ask<ChangeLobbySlotsNotification>(who.ForRoom<RemoveLobbySpectatorRequest>(who.Id()));
            EXPECT_FALSE(IsKeptOutByResidents(who)) << who.Sight();
            return "does not want to watch";
        }
        const auto free = FindIn(room.LobbySlots, 0);
        // A watcher does not sit down directly; he has to stop watching first.
        if (free && !doesWatch && Below(2)) {
            const auto sit = who.ForRoom<ChangeLobbySlotRequest>(who.Id());
            sit->TeamIndex = free->TeamIndex;
            sit->SlotIndex = free->SlotIndex;
            who.Ask<ChangeLobbySlotsNotification>(sit);
            return "sits down";
        }
        // The leader does not give up his seat in this way, and who has none cannot leave it.
        if (room.LeaderAccountId == who.Id() || !FindIn(room.LobbySlots, who.Id())) return "waits";
        who.Ask<ChangeLobbySlotsNotification, ChangeLobbyInviteSlotsNotification>(
            who.ForRoom<RemoveFromLobbySlotRequest>(who.Id()));
        return "leaves his seat";
    }

    /// He wants to play, and has no seat because of them.
    bool IsKeptOutByResidents(const Friend& who) {
        // True only if he neither watches nor sits, no seat is free and at least one is held by a
        // resident. A lobby full of players is no failure.
        const Lobby& room = *who.Room();
        const auto isResident = [&](const Ref<LobbySlot>& seat) {
            return PlayerAt(seat) && m_servers.Game.Accounts.IsResident(PlayerAt(seat));
        };
        return !FindIn(room.SpectatorSlots, who.Id()) && !FindIn(room.LobbySlots, who.Id()) &&
               !FindIn(room.LobbySlots, 0) && std::ranges::any_of(room.LobbySlots, isResident);
    }

    void Check() {
        for (const auto& one : m_friends) {
            const int id = OpenLobby::Of(m_servers.Game, one->Id());
            const KeptLobby* const lobby = id ? m_servers.Kept.Find<KeptLobby>(id) : nullptr;
            // Who is cut off or in a battle is not compared. Once he has a line again he is, so
            // the missed messages must bring his picture up to date.
            if (one->IsThere()) {
                EXPECT_EQ(one->Sight(), lobby ? Describe(*lobby->Room, lobby->IsQueued) : "no lobby")
                    << "as " << one->Id() << " sees it, and as it is";
            }
            if (!lobby) continue;
            // These checks hold for absent members too. Whoever has ended the game or been silent
            // for 45 seconds must no longer belong to a lobby, or the rest would wait for him.
            EXPECT_TRUE(one->IsPlaying() && one->Player().Absence() < seconds(45))
                << "the others wait for " << one->Id();
            // A queued lobby whose date has passed should have gone into battle or left the queue
            // when the server last advanced.
            EXPECT_TRUE(!lobby->IsQueued || lobby->MatchingDate > m_servers.Game.Calendar.Now())
                << one->Id() << " waits for a battle that is overdue";
        }
    }

    // The order of these members matters: each server is given those above it, and the friends
    // refer to m_servers. They are destroyed from the last to the first, so nothing outlives what
    // it uses.
    TestFolder m_folder;
    WebHost m_web;
    ReplayShelf m_replays{m_folder.Path, m_web};
    BattleServer m_battles{Content::Standard(), m_web, m_replays, Milliseconds(100)};
    TestServer m_servers{&m_battles};
    // The same number repeats the same run, which is how a failure can be played again. Without
    // the setting it is 1.
    std::mt19937 m_random{static_cast<unsigned>(SettingOr("ZARN_FIRST", 1))};
    std::vector<std::unique_ptr<Friend>> m_friends;
    // PassTime moves clockIsAhead, which lies outside this object, so it has to be set back to
    // zero for other tests.
    const Subscription m_clock{[] { clockIsAhead = Milliseconds(0); }};
};

/// A longer hunt: ZARN_FIRST=2 ZARN_ACTS=10000.
TEST_F(LobbyLaws, AllSeeTheSameTeamAndNobodyWaitsForWhoIsNotThere) { Live(SettingOr("ZARN_ACTS", 200)); }

}  // namespace
}  // namespace zarn::server
