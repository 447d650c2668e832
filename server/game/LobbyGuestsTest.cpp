/*
 * Plays short scenes between a leader, his guests and residents, and checks who gets a seat and
 * when. A scene opens a lobby, sends requests, moves the calendar or lets the server beat, and
 * then reads either the kept lobby or the last notification the leader got. The times are chosen
 * around the limits of the lobby code: residents pause 8 seconds, or 30 after somebody has lost
 * his seat, and an invitation runs out after 75. Where nobody has come, WaitForGuest gives 0.
 */
#include "server/game/testing/LobbyTest.h"

namespace zarn::server {
namespace {

using namespace testing;
using enum MissionPlayersConfigEnum;
using Status = LobbyPlayerInviteStatusEnum;

class LobbyGuests : public LobbyTest {};

// In a lobby for two, one free seat and one pending invitation leave nothing for residents, who
// need more free seats than there are invitations. The decline opens the seat to them.
TEST_F(LobbyGuests, WhoWaitsAloneGetsAResidentAndAnotherSomeTimeAfterHeHasSentOneAway) {
    const auto sendAway = [&](const Lobby& lobby, int guest) {
        return Ask(Leader, For<ExcludeFromLobbyRequest>(lobby, guest))->Confirm();
    };
    const auto freeSeat = [&](const Lobby& lobby, int guest) {
        return Ask(Leader, For<RemoveFromLobbySlotRequest>(lobby, guest))->Confirm();
    };
    // Both ways to empty a seat are tried. The first leaves the resident excluded, the second
    // leaves him a member without a seat; either brings the long pause and keeps the same resident
    // from coming back.
    for (const std::function<bool(const Lobby&, int)>& wantAnother :
         {std::function<bool(const Lobby&, int)>(sendAway), {freeSeat}}) {
        const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
        Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId));
        EXPECT_EQ(WaitForGuest(), 0) << "the place is kept for the invited";
        EXPECT_TRUE(Ask(Guest, For<LobbyInviteDeclineRequest>(*lobby))->Confirm());
        const int guest = WaitForGuest();
        EXPECT_TRUE(Server.Game.Accounts.IsResident(guest));
        EXPECT_TRUE(wantAnother(*lobby, guest));
        Leader->Inbox.clear();
        EXPECT_EQ(WaitForGuest(), 0) << "a friend may want the seat";
        int next = 0;
        // One wait may be shorter than the 30 seconds, so up to three are allowed. The leader is
        // kept present meanwhile, or his lobby might not last.
        for (int i = 0; i < 3 && !next; ++i) {
            KeepLeader(*lobby);
            next = WaitForGuest();
        }
        EXPECT_TRUE(Server.Game.Accounts.IsResident(next));
        EXPECT_NE(next, guest);
        EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*lobby))->Confirm());
    }
}

TEST_F(LobbyGuests, OnlyTheNextResidentComesLaterAfterOneWasSentAway) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C3x3);
    const auto seatedAfter = [&](int seconds) {
        // The clock moves first, then the leader shows himself, then the server acts. In another
        // order the beat would see the old time or a leader who seems to have been away.
        Server.Game.Calendar.MoveOn(std::chrono::seconds(seconds));
        KeepLeader(*lobby);
        Beat();
        std::vector<int> accounts = Seated(Server.Kept.Find<KeptLobby>(lobby->LobbyId)->Room->LobbySlots);
        std::erase(accounts, 0);
        return accounts;
    };
    // 9 seconds are past the pause of 8, so one resident joins the leader. After he is sent away 9
    // are too few, but 9 + 22 = 31 are past 30 and the next one comes. From then on the pause is 8
    // again, and 9 seconds bring one more each time, up to five of the six seats.
    const std::vector<int> seated = seatedAfter(9);
    ASSERT_THAT(seated, SizeIs(2));
    EXPECT_TRUE(Ask(Leader, For<ExcludeFromLobbyRequest>(*lobby, seated.back()))->Confirm());
    EXPECT_THAT(seatedAfter(9), SizeIs(1)) << "a friend may want the seat";
    EXPECT_THAT(seatedAfter(22), SizeIs(2));
    for (const int players : {3, 4, 5}) EXPECT_THAT(seatedAfter(9), SizeIs(players));
}

// The invitation itself empties the seat of a resident who came by himself; the guest need not
// have answered. A resident whom the leader has invited is not moved in this way.
TEST_F(LobbyGuests, AResidentWhoCameUnaskedMakesRoomForTheInvited) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    int helper = WaitForGuest();
    const auto invite = [&](int guest) {
        return Ask(Leader, For<InviteToLobbyRequest>(*lobby, guest))->Status;
    };
    EXPECT_EQ(invite(Guest->AccountId), 0);
    EXPECT_THAT(Seated(Last<ChangeLobbySlotsNotification>(Leader)->LobbySlots),
                ElementsAre(Leader->AccountId, 0));
    EXPECT_TRUE(Ask(Guest, For<LobbyInviteDeclineRequest>(*lobby))->Confirm());
    helper = WaitForGuest();
    EXPECT_NE(helper, 0) << "he or another may come again";

    // Who was asked himself keeps his seat.
    EXPECT_TRUE(Ask(Leader, For<ExcludeFromLobbyRequest>(*lobby, helper))->Confirm());
    EXPECT_EQ(invite(helper), 0);
    // The beat lets the resident accept, so that he sits there as an invited guest before the
    // other is asked.
    Beat();
    EXPECT_EQ(invite(Guest->AccountId), 0);
    EXPECT_THAT(Seated(Join(Guest, *lobby)->Lobby->LobbySlots), ElementsAre(Leader->AccountId, helper))
        << "he can watch";
}

TEST_F(LobbyGuests, AResidentWhoCameUnaskedMakesRoomForWhoComesByTheList) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    const int helper = WaitForGuest();
    ASSERT_NE(helper, 0);
    const auto countPlayers = [&] {
        return Ask(Guest, New<GetLobbyListRequest>())->Lobbies[0]->PlayersCount;
    };
    // The resident holds the second seat but is not counted, so the list shows the leader alone.
    EXPECT_EQ(countPlayers(), 1);
    EXPECT_TRUE(Ask(Leader, For<RemoveFromLobbySlotRequest>(*lobby, helper))->Confirm());
    EXPECT_EQ(countPlayers(), 1) << "he has left only his seat";
    EXPECT_THAT(Seated(Join(Guest, *lobby)->Lobby->LobbySlots),
                ElementsAre(Leader->AccountId, Guest->AccountId));
}

// Three residents fill the four seats. Two guests need two seats, and the repeated invitation must
// not send a third resident away.
TEST_F(LobbyGuests, ResidentsMakeRoomForEachOfTheInvited) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
    for (int i = 0; i < 3; ++i) WaitForGuest();
    for (const PlayerPtr& guest : {Guest, Third, Guest})  // one of them twice
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, guest->AccountId))->Confirm());
    EXPECT_EQ(OpenSeats(*lobby), 2);
    for (const Ref<InviteSlot>& slot : Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots)
        EXPECT_NE(slot->PlayerInviteStatus, Status::DECLINED);
    for (const PlayerPtr& guest : {Guest, Third}) EXPECT_TRUE(Join(guest, *lobby)->Confirm());
}

TEST_F(LobbyGuests, AFriendSitsBesideTheLeaderHoweverManyResidentsHaveComeBefore) {
    // With one resident there are still free seats, with three the lobby is full and somebody has
    // to make room. In both cases the friend must get the second seat, next to the leader's.
    for (const int residents : {1, 3}) {
        const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
        for (int i = 0; i < residents; ++i) WaitForGuest();
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
        EXPECT_EQ(Seated(Join(Guest, *lobby)->Lobby->LobbySlots)[1], Guest->AccountId);
        EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*lobby))->Confirm());
    }
}

TEST_F(LobbyGuests, WhoStandsUpByAWrongPressFindsHisSeatFree) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    Join(Guest, *lobby);
    EXPECT_TRUE(Ask(Guest, For<RemoveFromLobbySlotRequest>(*lobby, Guest->AccountId))->Confirm());
    Leader->Inbox.clear();
    // He is still a member without a seat, so the 30 seconds apply and no resident has taken it.
    EXPECT_EQ(WaitForGuest(), 0);
    const auto sit = For<ChangeLobbySlotRequest>(*lobby, Guest->AccountId);
    // In a duel the second seat belongs to the second team, so both numbers are 2.
    sit->TeamIndex = sit->SlotIndex = 2;
    EXPECT_TRUE(Ask(Guest, sit)->Confirm());
}

TEST_F(LobbyGuests, WhoWatchesForAMomentGetsHisSeatBack) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    WaitForGuest();
    EXPECT_TRUE(Ask(Leader, For<AddLobbySpectatorRequest>(*lobby, Leader->AccountId))->Confirm());
    // Watching brings only the short pause, but it starts anew when the seat changes, and no time
    // has been added since.
    Beat();
    const auto sit = For<ChangeLobbySlotRequest>(*lobby, Leader->AccountId);
    sit->TeamIndex = sit->SlotIndex = 1;
    EXPECT_TRUE(Ask(Leader, sit)->Confirm());
}

TEST_F(LobbyGuests, TheSeatOfAFriendIsKeptUnlessHeWatches) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    Join(Guest, *lobby);
    EXPECT_TRUE(Ask(Guest, For<AddLobbySpectatorRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_TRUE(Ask(Guest, For<RemoveLobbySpectatorRequest>(*lobby, Guest->AccountId))->Confirm());
    // Having stopped watching he has no place at all, which holds the seat for 30 seconds. Once he
    // watches again he has one, and 8 seconds are enough for a resident.
    EXPECT_EQ(WaitForGuest(), 0);
    EXPECT_TRUE(Ask(Guest, For<AddLobbySpectatorRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_TRUE(Server.Game.Accounts.IsResident(WaitForGuest()));
}

TEST_F(LobbyGuests, AnInvitationEndsWithoutAnAnswerWhenTheGuestGoesToABattleOrAfterAWhile) {
    const auto goToBattle = [&](KeptLobby&) { Guest->IsInMainScene = false; };
    const auto wait = [&](KeptLobby& lobby) {
        Server.Game.Calendar.MoveOn(std::chrono::seconds(80));
        lobby.LeaderSeen = Server.Game.Calendar.Now();
    };
    // Waiting has to come first, for the other reason leaves the guest outside the main scene and
    // would end the later invitation by itself. The wait of 80 seconds is past the limit of 75,
    // and LeaderSeen is moved along so that the leader does not count as absent.
    const std::function<void(KeptLobby&)> reasons[] = {wait, goToBattle};
    for (const auto& reason : reasons) {
        Leader = Server.Enter();
        const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
        Beat();
        EXPECT_EQ(Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots[1]->PlayerInviteStatus,
                  Status::PENDING);
        Server.Game.Step([&] { reason(Server.Kept.Edit<KeptLobby>(lobby->LobbyId)); });
        Beat();
        const auto news = Last<ChangeLobbyInviteSlotsNotification>(Leader);
        ASSERT_TRUE(news);
        EXPECT_EQ(news->InviteSlots[1]->PlayerInviteStatus, Status::DECLINED);
    }
}

// A cut line leaves the player known and in the main scene, so he does not count as gone and his
// pending invitation stays. A new one is refused, as he could not see it.
TEST_F(LobbyGuests, WhoseLineIsCutKeepsHisInvitationAndGetsNoNewOne) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
    const auto invite = [&](const PlayerPtr& guest) {
        return Ask(Leader, For<InviteToLobbyRequest>(*lobby, guest->AccountId))->Status;
    };
    EXPECT_EQ(invite(Guest), 0);
    for (const PlayerPtr& guest : {Guest, Third}) guest->LoseLine();
    EXPECT_EQ(invite(Third), InviteToLobbyAnswer::INVITE_OFFLINE) << "he may watch a replay";
    Beat();
    const auto& guests = Server.Kept.Find<KeptLobby>(lobby->LobbyId)->Room->InviteSlots;
    EXPECT_EQ(guests[1]->PlayerInviteStatus, Status::PENDING);
}

// At the beat 80 seconds have passed since the first invitation and 40 since the second. Only the
// first is past 75, so a time shared by the lobby would fail here.
TEST_F(LobbyGuests, EachGuestHasHisOwnTimeToAnswer) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
    for (const PlayerPtr& guest : {Guest, Third}) {
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, guest->AccountId))->Confirm());
        Server.Game.Calendar.MoveOn(std::chrono::seconds(40));
        KeepLeader(*lobby);
    }
    Beat();
    const auto& guests = Server.Kept.Find<KeptLobby>(lobby->LobbyId)->Room->InviteSlots;
    EXPECT_EQ(guests[1]->PlayerInviteStatus, Status::DECLINED);
    EXPECT_EQ(guests[2]->PlayerInviteStatus, Status::PENDING);
}

}  // namespace
}  // namespace zarn::server
