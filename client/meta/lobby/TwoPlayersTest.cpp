/*
 * Plays lobbies from two sides at once. The test taps through the screens of the player's client,
 * while `Other` sends bare protocol messages to the same servers and leads each lobby but one. A
 * test opens a lobby or team through `Other`, brings the player in, and waits with Expect for what
 * the server's news changes on the screen before it taps again. For a battle the order is Start,
 * Fight, ExpectBattle: Fight enters for `Other` and then plays its side on a second thread, whose
 * future is collected at the end of the test.
 */
#include <future>

#include "client/app/config/ClientContext.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/lobby/choice/SelectionWindow.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/invite/InvitePlayers.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/screen/LobbySeats.h"
#include "client/meta/testing/TestHours.h"
#include "core/tasks/TaskUtils.h"
#include "server/game/Lobbies.h"
#include "server/testing/PlainClient.h"
#include "shared/battle/commands/BattleFlowCommands.h"
#include "shared/protocol/battle/BattleFlowMessages.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/lobby/LobbyNotifications.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::lobby {
namespace {

using testing::AnyOf;
using testing::HasSubstr;

/// The player's own client, and another player who leads the lobbies.
class TwoPlayersTest : public TestHours {
 protected:
    TwoPlayersTest() {
        EXPECT_EQ(Other.LogIn(), 0);
        Other.Main.Ask<ReadyToActAnswer>(New<ReadyToActRequest>());  // from then on it hears news
    }

    // The leader begins as LIGHT, so a later change to DARK is one that the player can see. The id
    // returned is the server's, and the later requests name the lobby by it.
    int Open(LobbyTypeEnum type, MissionPlayersConfigEnum players) {
        const auto request = New<CreateLobbyRequest>();
        request->LobbyType = type;
        request->SelectedFaction = FactionEnum::LIGHT;
        request->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
        request->PlayersConfig = players;
        const int id = Other.Main.Ask<CreateLobbyAnswer>(request)->Lobby->LobbyId;
        // Residents leave the place to the player, however long he takes.
        Servers->Within([id](server::GameServer& server) {
            // The stamp lies ahead: at 12:00 by the server's calendar the seats count as changed
            // at 13:00.
            server.Kept.Edit<server::KeptLobby>(id).SeatsChanged =
                server.Calendar.Now() + std::chrono::hours(1);
        });
        return id;
    }
    int OpenDuel() { return Open(LobbyTypeEnum::LOBBY, MissionPlayersConfigEnum::C1x1); }
    // `describe` fills in what the request needs beyond the lobby's id and may be left out. A
    // refusal fails the test but does not stop it, as this is EXPECT and not ASSERT.
    template <class Request>
    void Do(int lobbyId, const std::function<void(Request&)>& describe = nullptr) {
        const auto request = New<Request>();
        request->LobbyId = lobbyId;
        if (describe) describe(*request);
        EXPECT_TRUE(Other.Main.Ask<typename Request::Answer>(request)->Confirm());
    }
    /// Once the player has come, the other takes all into battle.
    void Start(int lobbyId, const Ref<ChangeLobbySlotsNotification>& seats) {
        // Sent without waiting for an answer, since what follows is the notification that Fight
        // awaits. The slots go back as the server announced them, so `seats` must date from after
        // the player has joined: the answer has a code of its own for slots that do not agree.
        const auto request = New<LobbyJoinToBattleRequest>();
        request->LobbyId = lobbyId;
        request->LobbySlots = seats->LobbySlots;
        Other.Main.Send(request);
    }
    /// The other player does nothing there but to give up at that tick. So a test that fails ends as well.
    std::future<void> Fight(int lastTick = 20'000) {
        // Entered on the caller's thread, so `Other` is in the battle when Fight returns; loading
        // and playing are left to the second thread.
        EXPECT_EQ(Other.Enter(*Other.Main.Await<GoToBattleNotification>()), 0);
        // With std::launch::async the other side plays while the test goes on; a deferred task
        // would not start before get(). Keep the future: the destructor of one from std::async
        // waits for its task, so dropping it would hold the test here until the battle is over.
        return std::async(std::launch::async, [this, lastTick] {
            bool hasGivenUp = false;
            Other.Load();
            while (!boost::dynamic_pointer_cast<BattleFinishNotification>(Other.PlayNext())) {
                // The exchange is reached only once the tick is due, so the surrender is sent a
                // single time. With lastTick 100 nothing happens at tick 99, tick 100 sends it,
                // and at 101 the flag is already set. The loop still plays on until the finish is
                // announced.
                if (Other.Playing->Tick() >= lastTick && !std::exchange(hasGivenUp, true))
                    Other.InBattle->Send(New<AICommSurrender>(0, Other.SideId));
            }
        });
    }

    // `what` names both the wait and the look at the screen. The dialog is closed by its button
    // before this returns, so the caller can go on with the screen beneath.
    void ExpectDialog(const char* what) {
        Expect(what, [] { return Find("button_action") != nullptr; });
        Settle();
        LookAtScreen(*Client, what);
        Tap("button_action");
        Settle();
    }
    /// Until then a team has no button to get ready.
    void WaitForOpenMode() {
        // The mode asked for is the one that JoinTeam opens; the two must stay the same.
        MoveOnUntilJust("open mode", [this] {
            return Get<MatchingIntervalsRepository>().IsMatchingQueueAvailable(
                {MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2});
        });
    }
    /// The player has accepted the other's invitation.
    int JoinTeam() {
        // The player has to be at the main screen and the mode open before this is called.
        const int id = Open(LobbyTypeEnum::TEAM, MissionPlayersConfigEnum::C2x2);
        Do<InviteToLobbyRequest>(
            id, [](InviteToLobbyRequest& request) { request.AccountId = ClientContext::AccountId(); });
        Expect("invitation", [] { return Find("Decline") != nullptr; });
        Settle();
        Tap("Accept");
        ExpectToBeIn(id);
        return id;
    }
    void ExpectToBeIn(int lobbyId) {
        // Asks for the id and not just for a lobby screen, so landing in the wrong lobby does not
        // pass.
        Expect("lobby", [&] { return Get<LobbyRepository>().CurrentLobbyId == lobbyId; });
        Settle();
    }
    // `option` is the position in the window, counted from 0.
    void ChooseMode(int option) {
        Tap("ModeFilter");
        Settle();
        // Taken from the view by position, because the options are made from one template. `at`
        // throws if the window has fewer.
        Tap(&Get<ViewLoader<SelectionWindowView>>().WindowView()->Items.at(option)->Button->Object());
        Tap("Confirm");
        Settle();
        // Without this wait a missing "Join" could merely mean that the list is still loading.
        Expect("list of that mode", [] { return Find("Loading") == nullptr; });
    }

    // Constructed after the TestHours base and before the constructor's body, which logs it in.
    server::PlainClient Other{*Servers};
};

TEST_F(TwoPlayersTest, TheListIsFilteredAndAsOldAsItsLastPage) {
    const int gone = OpenDuel();
    StartAtMainScreen();
    Tap("Training");
    Expect("open lobby", [] { return Find("Join") != nullptr; });
    // Option 2 hides the 1x1 duel, and option 0 brings it back.
    ChooseMode(2);
    EXPECT_FALSE(Find("Join")) << "only lobbies of that mode";
    ChooseMode(0);
    EXPECT_TRUE(Find("Join"));

    // The list on the screen still shows `gone`, so the first "Join" below asks for a lobby that
    // no longer exists. The second duel is opened before that tap, so the list that follows the
    // refusal has something to join.
    Do<LobbyQuitRequest>(gone);
    const int closing = OpenDuel();
    Tap("Join");
    ExpectDialog("refusal");
    Expect("new list", [] { return Find("Join") != nullptr; });
    Tap("Join");
    ExpectToBeIn(closing);
    Do<LobbyQuitRequest>(closing);
    ExpectDialog("leader-has-gone");
    ExpectMainScreen();
}

TEST_F(TwoPlayersTest, BothSeeWhatChangesAndFight) {
    const int id = OpenDuel();
    StartAtMainScreen();
    Tap("Training");
    Expect("open lobby", [] { return Find("Join") != nullptr; });
    Tap("Join");
    ExpectToBeIn(id);
    // Slot 0 is the leader's and slot 1 the player's; the lines below rely on that order.
    const auto seats = Other.Main.Await<ChangeLobbySlotsNotification>();
    EXPECT_EQ(seats->LobbySlots[1]->LobbyPlayerSlotInfo->AccountId, ClientContext::AccountId());
    // The leader gets his dark army before he asks for that faction.
    GiveDarkArmy(seats->LobbySlots[0]->LobbyPlayerSlotInfo->AccountId);
    Do<SetFactionRequest>(id, [](SetFactionRequest& request) { request.Faction = FactionEnum::DARK; });
    // The server has already agreed; this waits until the news has reached the player's own
    // repository.
    Expect("dark army", [this] {
        return Get<LobbySlotsRepository>().LobbySlotsUnsorted()[0]->LobbyPlayerSlotInfo->SelectedFaction ==
               FactionEnum::DARK;
    });
    LookAtScreen(*Client, "lobby-of-another");

    Start(id, seats);
    auto course = Fight();
    ExpectBattle();
    EXPECT_FALSE(view::ClientBattleContext::Session.IsSpectator);
    LeaveBattle();
    ExpectMainScreen();
    EXPECT_FALSE(Get<LobbyRepository>().IsInLobbyNow().Value());
    // The player has left, but the other side may still be playing, at the longest until it gives
    // up at tick 20'000. get() also rethrows what the second thread has thrown.
    course.get();
}

TEST_F(TwoPlayersTest, ALobbyIsThereForAFriendWhoIsAway) {
    StartAtMainScreen();
    int friendId = 0;
    Servers->Within([&](server::GameServer& server) {
        friendId = server.Accounts.FindByToken(Other.Token);
        // The friend stays logged in and is only marked as being elsewhere, which is what the
        // refusal below is about.
        server.PlayerOf(friendId)->IsInMainScene = false;
    });
    // Not awaited, since the task itself waits for the taps that follow.
    TaskUtils::HVForget(Get<LobbyInvitePlayerService>().CreateIfNeededAndInviteToLobbyAsync(
        friendId, LobbyTypeEnum::LOBBY, {}));
    Expect("choice of a mode", [] { return Find("Confirm") != nullptr; });
    Settle();
    Tap("Confirm");
    Expect("refusal", [] { return Find("button_action") != nullptr; });
    Settle();
    EXPECT_THAT(ShownTexts(), testing::Contains("The player is away at the moment."));
    Tap("button_action");
    // The refused invitation does not undo the lobby that was made for it.
    EXPECT_TRUE(Get<LobbyRepository>().IsInLobbyNow().Value());
}

TEST_F(TwoPlayersTest, AMemberOfATeamQueuesAndFightsWithItsLeader) {
    StartAtMainScreen();
    WaitForOpenMode();
    const int id = JoinTeam();
    const auto isQueued = [this] {
        return Get<RankedScreenEnterBattleStateModel>().WaitingForBattleStart.Value();
    };
    // The notification is awaited before Start runs, so the slots sent already include the member.
    Start(id, Other.Main.Await<ChangeLobbySlotsNotification>());
    Expect("queue", isQueued);
    LookAtScreen(*Client, "queued-member");
    EXPECT_EQ(Find("Start")->GetComponent<Image>()->Sprite, Sprite::Named("RedButton"));
    EXPECT_FALSE(Find("Start")->GetComponent<UIButton>()->Interactive()) << "only its leader can call it off";
    MoveOnUntil("battle", [] { return !IsInMain(); });
    // The leader gives up at tick 100 and the player surrenders too, so the battle need not be
    // played out.
    auto course = Fight(/*lastTick=*/100);
    ExpectBattle();
    Surrender();
    course.get();
}

TEST_F(TwoPlayersTest, WhoseTeamWasNotReadyInTimeIsNotToldThatItsLeaderHasLeft) {
    StartAtMainScreen();
    // Both cases take the same steps, the leader leaving his team, and differ only in the time at
    // which he does. So the text shown must depend on that time.
    const auto expectReason = [this](int team, const std::string& reason) {
        Do<LobbyQuitRequest>(team);
        Expect("notice", [] { return Find("button_action") != nullptr; });
        EXPECT_THAT(ShownTexts(), testing::Contains(reason));
        Settle();
        Tap("button_action");
        ExpectMainScreen();
    };
    WaitForOpenMode();
    expectReason(JoinTeam(), "The leader has left.");
    const int late = JoinTeam();
    // Stops 900 ms before the teams meet. If they meet at 12:00:00.0 and it is 11:58:30.0, the
    // clock moves on by 89.1 s to 11:59:59.1.
    MoveOn(*Get<LobbyRepository>().TeamsMeet - TimeUtils::ServerDateTimeNow() -
           std::chrono::milliseconds(900));
    expectReason(late, "The team was disbanded: it was not ready in time.");
}

}  // namespace
}  // namespace zarn::lobby
