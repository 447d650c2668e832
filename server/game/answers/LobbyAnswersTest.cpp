/*
 * Plays through the life of a lobby as its players see it: a request is sent, the status of its
 * answer is checked, and then what the others were told. A lobby of type LOBBY shows the seats of
 * both sides, and a TEAM only its own. Whoever starts must send back the seats as they now stand,
 * so the tests carry LobbySlots from the latest answer or notification into the start request.
 * Residents and queued teams move on a Beat, after a test has changed the clock, a line or a kept
 * date. These servers cannot hold a battle, so an attempt at one is recognised by the way it
 * fails.
 */
#include "server/game/Attendance.h"
#include "server/game/Ladder.h"
#include "server/game/Residents.h"
#include "server/game/testing/LobbyTest.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::server {
namespace {

using namespace testing;
using enum MissionPlayersConfigEnum;
using Status = LobbyPlayerInviteStatusEnum;

class LobbyAnswers : public LobbyTest {};

TEST_F(LobbyAnswers, WhoJoinsByTheListIsSeenByTheOthersAndCanBeExcluded) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    EXPECT_FALSE(Create(Leader, LobbyTypeEnum::LOBBY, C1x1)) << "one lobby at a time";
    const auto list = Ask(Guest, New<GetLobbyListRequest>());
    // The next line indexes the list, so a wrong count has to end the test here.
    ASSERT_EQ(list->Lobbies.Count(), 1);
    // C1x1 is one seat for each of two sides, 1 + 1 = 2.
    EXPECT_EQ(list->Lobbies[0]->PlayersCountMax, 2);

    const auto joined = Join(Guest, *lobby);
    EXPECT_THAT(Seated(joined->Lobby->LobbySlots), ElementsAre(Leader->AccountId, Guest->AccountId));
    EXPECT_THAT(Seated(Last<ChangeLobbySlotsNotification>(Leader)->LobbySlots),
                ElementsAre(Leader->AccountId, Guest->AccountId));
    // Both seats are taken, by the leader and the guest, so a third finds none.
    EXPECT_EQ(Join(Third, *lobby)->Status, JoinToLobbyAnswer::LOBBY_IS_FULL);

    // The handler of this request only throws or returns kDone, so this status has to come from
    // ChangeByLeader, before the handler runs.
    EXPECT_EQ(Ask(Guest, For<ExcludeFromLobbyRequest>(*lobby, Leader->AccountId))->Status,
              ExcludeFromLobbyAnswer::NOT_ENOUGH_RIGHTS);
    EXPECT_TRUE(Ask(Leader, For<ExcludeFromLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_EQ(Last<LobbyDisposedNotification>(Guest)->Reason, LobbyDisposeReasonEnum::EXCLUDED);
    EXPECT_EQ(Ask(Guest, New<GetLobbyListRequest>())->Lobbies.Count(), 0);
    // He is told the same as if the lobby did not exist, and the list hides it from him as well.
    EXPECT_EQ(Join(Guest, *lobby)->Status, JoinToLobbyAnswer::LOBBY_NOT_FOUND) << "until he is asked";
    EXPECT_THAT(Seated(Last<ChangeLobbySlotsNotification>(Leader)->LobbySlots),
                ElementsAre(Leader->AccountId, 0));
}

// An open invitation holds a seat in a LOBBY. Of the two seats one is the leader's and one is kept
// for the guest, so the stranger reads LOBBY_IS_FULL although only one person is seated. The guest
// himself can still take the kept seat.
TEST_F(LobbyAnswers, AStrangerDoesNotGetTheSeatOfWhoIsStillReadingHisInvitation) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_EQ(Join(Third, *lobby)->Status, JoinToLobbyAnswer::LOBBY_IS_FULL);
    EXPECT_THAT(Seated(Join(Guest, *lobby)->Lobby->LobbySlots),
                ElementsAre(Leader->AccountId, Guest->AccountId));
}

TEST_F(LobbyAnswers, NobodyIsInvitedToWhatIsNotYetOpenToHim) {
    Server.Game.HasNewLeagues = true;
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    // The same request is sent twice, so only the change of rating in between can account for the
    // different answers.
    const auto invite = For<InviteToLobbyRequest>(*team, Guest->AccountId);
    EXPECT_EQ(Ask(Leader, invite)->Status, InviteToLobbyAnswer::NOT_AVAILABLE_BY_PROGRESS);
    // HasOpened asks for just one of the two team packs, light or dark, so a rating with one army
    // is enough. A LOBBY would be measured by another pack.
    Server.Game.Step([&] { ChangeRating(Server.Game, Guest->AccountId, FactionEnum::DARK, 400); });
    EXPECT_TRUE(Ask(Leader, invite)->Confirm());
    EXPECT_TRUE(Last<InviteToLobbyNotification>(Guest));
}

TEST_F(LobbyAnswers, WhoComesTooLateForATeamCanBeAskedAgain) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    // A team may ask more guests than it has seats: with the leader there are three people for two
    // seats, and both invitations are confirmed.
    for (const PlayerPtr& guest : {Guest, Third})
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, guest->AccountId))->Confirm());
    const auto statusOfThird = [&] {
        // The leader has entry 0 in the invite slots and the guests follow in the order they were
        // asked, so Third is entry 2.
        return Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots[2]->PlayerInviteStatus;
    };
    const auto start = For<LobbyJoinToBattleRequest>(*team);
    // Nobody has joined yet, so the seats from the creation still match. One seated player is
    // enough for a team to queue.
    start->LobbySlots = team->LobbySlots;
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    // A queued team takes nobody in, not even the invited. The attempt also closes his invitation,
    // so the leader sees DECLINED and can ask him again once the queue is left.
    EXPECT_EQ(Join(Third, *team)->Status, JoinToLobbyAnswer::MATCHING_STARTED);
    EXPECT_EQ(statusOfThird(), Status::DECLINED);
    EXPECT_TRUE(Ask(Leader, For<CancelLobbyJoinToBattleRequest>(*team))->Confirm());
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, Third->AccountId))->Confirm());

    EXPECT_TRUE(Join(Guest, *team)->Confirm());
    // An earlier DECLINED of the same guest must not be taken for the one that the next attempt
    // brings.
    Leader->Inbox.clear();
    Create(Third, LobbyTypeEnum::TEAM, C2x2);  // which he would leave only for one that takes him
    // The guest now has the second of two seats. The full team is reported before his own team is,
    // so he is not sent out of his own for nothing.
    EXPECT_EQ(Join(Third, *team)->Status, JoinToLobbyAnswer::LOBBY_IS_FULL);
    EXPECT_EQ(statusOfThird(), Status::DECLINED);
}

/// Each leaves his own team once the servers have said that nothing else is in his way.
TEST_F(LobbyAnswers, TwoFriendsWhoAcceptEachOthersInvitationsAtOnceFindOneTeam) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    const Ref<Lobby> other = Create(Guest, LobbyTypeEnum::TEAM, C2x2);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, Guest->AccountId))->Confirm());
    EXPECT_TRUE(Ask(Guest, For<InviteToLobbyRequest>(*other, Leader->AccountId))->Confirm());
    // He is invited and there is a seat, so only his own team is in his way. The answer tells him
    // to leave it, but does not yet take him out of it.
    EXPECT_EQ(Join(Leader, *other)->Status, JoinToLobbyAnswer::PARTICIPATES_IN_OTHER_LOBBY);
    // The leader's team still exists, as his confirmed quit below shows. Were both told to leave
    // their own teams, both teams would end with their leaders and neither friend would find the
    // other, so the second to accept is turned away and his team stays.
    EXPECT_EQ(Join(Guest, *team)->Status, JoinToLobbyAnswer::LOBBY_NOT_FOUND);
    EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*team))->Confirm());
    EXPECT_TRUE(Join(Leader, *other)->Confirm());
}

TEST_F(LobbyAnswers, WhomABattleHasCalledJoinsNoOtherLobby) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, Guest->AccountId))->Confirm());
    Guest->IsInMainScene = false;  // of which his client has not heard yet
    // The team itself is not queued. It is the guest who is no longer free, although he was when
    // he was asked, so the check has to be made again at the moment he joins.
    EXPECT_EQ(Join(Guest, *team)->Status, JoinToLobbyAnswer::MATCHING_STARTED);
    EXPECT_EQ(Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots[1]->PlayerInviteStatus,
              Status::DECLINED);
}

// A player can have only one lobby at a time, so the second Create would fail if his old
// membership outlived the new login.
TEST_F(LobbyAnswers, WhoLogsInAgainHasLeftIt) {
    ASSERT_TRUE(Create(Leader, LobbyTypeEnum::TEAM, C2x2));
    // As after a restart of the servers: nobody has told them that he left.
    EXPECT_TRUE(Create(Server.Enter(Leader->AccountId), LobbyTypeEnum::TEAM, C3x3));
}

TEST_F(LobbyAnswers, WhoStartsTheGameAnewCanBeAskedAgainAsIfHeHadNotBeenThere) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C3x3);
    for (const PlayerPtr& guest : {Guest, Third}) {
        Ask(Leader, For<InviteToLobbyRequest>(*team, guest->AccountId));
        EXPECT_TRUE(Join(guest, *team)->Confirm());
    }
    // From here the two guests differ only in this: Third was sent away, while Guest merely logs
    // in again.
    Ask(Leader, For<ExcludeFromLobbyRequest>(*team, Third->AccountId));
    for (const PlayerPtr& guest : {Guest, Third}) Server.Enter(guest->AccountId);
    std::vector<int> asked;
    for (const Ref<InviteSlot>& slot : Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots)
        asked.push_back(slot->LobbyPlayerSlotInfo->AccountId);
    // The entry of Guest is gone altogether, so he can be asked like a newcomer. That of Third
    // stays, since a new login must not undo an exclusion.
    EXPECT_THAT(asked, ElementsAre(Leader->AccountId, Third->AccountId)) << "he was sent away";
}

TEST_F(LobbyAnswers, APrivateLobbyTakesOnlyTheInvited) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
    const auto privacy = For<SetLobbyPrivacyRequest>(*lobby);
    privacy->LobbyPrivacy = LobbyPrivacyEnum::PRIVATE;
    EXPECT_TRUE(Ask(Leader, privacy)->Confirm());
    EXPECT_EQ(Ask(Guest, New<GetLobbyListRequest>())->Lobbies.Count(), 0);
    // Knowing the number of a private lobby does not help: the answer is the same as for one that
    // does not exist.
    EXPECT_EQ(Join(Guest, *lobby)->Status, JoinToLobbyAnswer::LOBBY_NOT_FOUND);

    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_EQ(Last<InviteToLobbyNotification>(Guest)->LobbyInfo->LobbyId, lobby->LobbyId);
    EXPECT_TRUE(Join(Guest, *lobby)->Confirm());

    // Who wants no more invitations of that leader is not asked again.
    Ask(Leader, For<InviteToLobbyRequest>(*lobby, Third->AccountId));
    const auto decline = For<LobbyInviteDeclineRequest>(*lobby);
    // The handler notes the leader among the unwanted invitations of this player before it
    // declines, so the refusal outlasts this one invitation.
    decline->IgnoreInvites = true;
    EXPECT_TRUE(Ask(Third, decline)->Confirm());
    Ask(Leader, For<InviteToLobbyRequest>(*lobby, Third->AccountId));
    EXPECT_FALSE(Last<InviteToLobbyNotification>(Third));
    // The leader is not left waiting for an answer: the new invitation counts as declined at once.
    // Entries 0 and 1 are the leader and Guest.
    EXPECT_EQ(Last<ChangeLobbyInviteSlotsNotification>(Leader)->InviteSlots[2]->PlayerInviteStatus,
              Status::DECLINED);
    // Who has come already is no new guest, but the leader's client waits for the list.
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
    EXPECT_TRUE(Last<ChangeLobbyInviteSlotsNotification>(Leader));

    EXPECT_TRUE(Ask(Leader, For<ExcludeFromLobbyRequest>(*lobby, Guest->AccountId))->Confirm());
    // He was invited and had even joined, but exclusion ends the invitation too. In a private
    // lobby he would need a new one.
    EXPECT_EQ(Join(Guest, *lobby)->Status, JoinToLobbyAnswer::LOBBY_NOT_FOUND) << "sent away";

    // Until he asks that leader himself.
    const Ref<Lobby> ofThird = Create(Third, LobbyTypeEnum::LOBBY, C1x1);
    // The leader can be asked although he has a lobby of his own, because CanBeAsked refuses a
    // member only while his lobby is queued. Asking him is also what lifts the refusal noted
    // earlier.
    EXPECT_TRUE(Ask(Third, For<InviteToLobbyRequest>(*ofThird, Leader->AccountId))->Confirm());
    EXPECT_TRUE(Ask(Third, For<LobbyQuitRequest>(*ofThird))->Confirm());
    Ask(Leader, For<InviteToLobbyRequest>(*lobby, Third->AccountId));
    // The refusal stays lifted although the lobby from which Third asked has ended meanwhile.
    EXPECT_TRUE(Last<InviteToLobbyNotification>(Third));
}

TEST_F(LobbyAnswers, TheLobbyEndsWithItsLeaderAndAlsoWhenHeStaysAway) {
    // The second round also shows that the first lobby is really gone, since the leader could not
    // create another while he was in it.
    for (const bool quits : {true, false}) {
        const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
        Join(Guest, *lobby);
        // The end of the lobby is read from this inbox below, and nothing left from the first
        // round may pass for it.
        Guest->Inbox.clear();
        if (quits) {
            EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*lobby))->Confirm());
            EXPECT_FALSE(Last<LobbyDisposedNotification>(Leader)) << "who quits knows it";
        } else {
            // Nothing here cuts his line. Time passing without a word from him is enough, but it
            // is only noticed on the next Beat.
            Server.Game.Calendar.MoveOn(std::chrono::seconds(31));
            Beat();
            EXPECT_EQ(Last<LobbyDisposedNotification>(Leader)->Reason, LobbyDisposeReasonEnum::EXCLUDED)
                << "he has lost his place, and reads so when he is back";
        }
        const auto end = Last<LobbyDisposedNotification>(Guest);
        ASSERT_TRUE(end);
        EXPECT_EQ(end->Reason, quits ? LobbyDisposeReasonEnum::LEADER_QUIT
                                     : LobbyDisposeReasonEnum::LEADER_BECAME_OFFLINE);
        // The end of the lobby has already released its members, so there is nothing left to quit.
        EXPECT_EQ(Ask(Guest, For<LobbyQuitRequest>(*lobby))->Status, LobbyQuitAnswer::LOBBY_NOT_FOUND);
    }
}

TEST_F(LobbyAnswers, ATeamIsSeatedQueuedAndCancelled) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    // C2x2 has four seats in all, and a LOBBY of that mode would show each of them.
    EXPECT_EQ(team->LobbySlots.Count(), 2) << "only its own seats";
    const int resident = Residents(Server.Game).front();
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, resident))->Confirm());
    // A resident sends no join request. He accepts on a Beat, so until then his seat is empty.
    Beat();
    const auto seats = Last<ChangeLobbySlotsNotification>(Leader);
    EXPECT_THAT(Seated(seats->LobbySlots), ElementsAre(Leader->AccountId, resident));

    const auto start = For<LobbyJoinToBattleRequest>(*team);
    start->LobbySlots = team->LobbySlots;
    // These seats are from the creation and show the second one empty, while the resident now sits
    // there. IsAsSeen compares the sets of side, seat and account, and one differing entry is
    // enough to refuse, so a leader cannot start with a team he has not seen.
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::LOBBY_SLOTS_INCONSISTENCY);
    start->LobbySlots = seats->LobbySlots;
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    EXPECT_TRUE(Last<LobbyMatchingStartedNotification>(Leader));
    // The seats still match, so the handler confirms, but it skips Queue because the team is
    // queued already.
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    EXPECT_FALSE(Last<LobbyMatchingStartedNotification>(Leader)) << "pressed twice, it waits once";
    EXPECT_TRUE(Ask(Leader, For<CancelLobbyJoinToBattleRequest>(*team))->Confirm());
    EXPECT_EQ(Last<MatchingCancellationNotification>(Leader)->Cause,
              MatchingCancellationNotification::CANCEL_BY_LEADER);
}

TEST_F(LobbyAnswers, AQueuedTeamStaysAsItIsUntilASeatIsFreed) {
    using Cancellation = MatchingCancellationNotification;
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    const auto invite = [&](int guest) {
        EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, guest))->Confirm());
    };
    invite(Guest->AccountId);
    EXPECT_TRUE(Join(Guest, *team)->Confirm());
    // He gives up his seat but stays a member, which lets Third be asked and seated in his place.
    EXPECT_TRUE(Ask(Guest, For<RemoveFromLobbySlotRequest>(*team, Guest->AccountId))->Confirm());
    invite(Third->AccountId);
    const auto start = For<LobbyJoinToBattleRequest>(*team);
    start->LobbySlots = Join(Third, *team)->Lobby->LobbySlots;
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    // Only a change of the seated would break up the queued team.
    EXPECT_TRUE(Ask(Guest, For<LobbyQuitRequest>(*team))->Confirm());
    EXPECT_FALSE(Last<Cancellation>(Leader)) << "he had no seat";
    Third->Inbox.clear();
    EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*team))->Confirm());
    EXPECT_EQ(Last<Cancellation>(Third)->Cause, Cancellation::CANCEL_LOBBY_DISPOSED);

    // Nor does a resident come who was asked just before.
    const Ref<Lobby> next = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    // The request is used again for the new team, so both its lobby and its seats have to be
    // replaced.
    start->LobbyId = next->LobbyId;
    start->LobbySlots = next->LobbySlots;
    const int resident = Residents(Server.Game).front();
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*next, resident))->Confirm());
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    Beat();
    // The Beat that would have brought the resident finds the team queued, and its seats must stay
    // as the leader confirmed them.
    EXPECT_FALSE(Last<ChangeLobbySlotsNotification>(Leader));
    EXPECT_TRUE(Ask(Leader, For<CancelLobbyJoinToBattleRequest>(*next))->Confirm());
    // His invitation was only held back, not lost: the first Beat after the queue is left seats
    // him.
    Beat();
    EXPECT_THAT(Seated(Last<ChangeLobbySlotsNotification>(Leader)->LobbySlots),
                ElementsAre(Leader->AccountId, resident));
}

TEST_F(LobbyAnswers, WhatNoPlayerCanChooseIsRefused) {
    // An enum can hold a number that none of its names has, so 99 has to be refused as well as
    // NONE and an army that is not his.
    for (const auto army : {FactionEnum::NONE, FactionEnum::DARK, FactionEnum(99)})
        EXPECT_FALSE(Create(Leader, LobbyTypeEnum::LOBBY, C1x1, army)) << "none of the player's armies";
    EXPECT_FALSE(Create(Leader, LobbyTypeEnum(7), C2x2));
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C2x2);
    EXPECT_FALSE(Join(Guest, *lobby, FactionEnum(99))->Confirm());
    // The refused attempt left no trace, and only the army differs between the two requests.
    EXPECT_TRUE(Join(Guest, *lobby)->Confirm());
    const auto army = For<SetFactionRequest>(*lobby);
    army->Faction = FactionEnum::DARK;
    EXPECT_FALSE(Ask(Guest, army)->Confirm());
    const auto privacy = For<SetLobbyPrivacyRequest>(*lobby);
    privacy->LobbyPrivacy = LobbyPrivacyEnum(2);
    EXPECT_FALSE(Ask(Leader, privacy)->Confirm());
}

TEST_F(LobbyAnswers, ATeamOfNobodyDoesNotQueue) {
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    EXPECT_TRUE(Ask(Leader, For<RemoveFromLobbySlotRequest>(*team, Leader->AccountId))->Confirm());
    const auto start = For<LobbyJoinToBattleRequest>(*team);
    start->LobbySlots = Last<ChangeLobbySlotsNotification>(Leader)->LobbySlots;
    // The seats sent are the current ones, so IsAsSeen holds. It is CountSeated, now 0, that
    // refuses, with the same status as for outdated seats.
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::LOBBY_SLOTS_INCONSISTENCY);
}

TEST_F(LobbyAnswers, WhoOnlyWatchesTakesNoPlace) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    EXPECT_TRUE(Ask(Leader, For<AddLobbySpectatorRequest>(*lobby, Leader->AccountId))->Confirm());
    // The count is of people on seats and not of members, so a lobby whose leader only watches
    // shows 0.
    EXPECT_EQ(Ask(Guest, New<GetLobbyListRequest>())->Lobbies[0]->PlayersCount, 0);
}

TEST_F(LobbyAnswers, WhereNoBattleCanBeginAllWhoWaitHearOfItAndTheyStayTogether) {
    // These servers have no place for battles.
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    const auto start = For<LobbyJoinToBattleRequest>(*lobby);
    start->LobbySlots = Join(Guest, *lobby)->Lobby->LobbySlots;
    // Both seats are taken and nobody is away, so the request gets as far as Fight. The handler
    // itself gives no status then, and the answer follows from the callback once the battle has
    // failed to begin.
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::STATUS_EXCEPTION);
    EXPECT_TRUE(Ask(Leader, For<LobbyQuitRequest>(*lobby))->Confirm()) << "it is still there";

    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, Guest->AccountId))->Confirm());
    EXPECT_TRUE(Join(Guest, *team)->Confirm());
    // He stays a member without a seat, to show that the news of the queue goes to members and not
    // only to the seated.
    EXPECT_TRUE(Ask(Guest, For<RemoveFromLobbySlotRequest>(*team, Guest->AccountId))->Confirm());
    start->LobbyId = team->LobbyId;
    start->LobbySlots = Last<ChangeLobbySlotsNotification>(Guest)->LobbySlots;
    EXPECT_TRUE(Ask(Leader, start)->Confirm());
    // This makes the match due at once instead of at the date that NextMatching gave, so a single
    // Beat deals with the team.
    Server.Game.Step([&] { Server.Kept.Edit<KeptLobby>(team->LobbyId).MatchingDate = {}; });
    Beat();
    for (const PlayerPtr& member : {Leader, Guest})  // who has no seat waits as well
        EXPECT_TRUE(Last<MatchingCancellationNotification>(member));
    // The next line reads through the result, so the lobby must be there. It outlives the failed
    // battle and only leaves the queue.
    ASSERT_TRUE(Server.Kept.Find<KeptLobby>(team->LobbyId));
    EXPECT_FALSE(Server.Kept.Find<KeptLobby>(team->LobbyId)->IsQueued);
}

TEST_F(LobbyAnswers, ATeamIsReadyAgainWhileOneIsAwayAndMeetsOthersOnlyWhenHeIsBack) {
    using Cancellation = MatchingCancellationNotification;
    const Ref<Lobby> team = Create(Leader, LobbyTypeEnum::TEAM, C2x2);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*team, Guest->AccountId))->Confirm());
    const auto start = For<LobbyJoinToBattleRequest>(*team);
    start->LobbySlots = Join(Guest, *team)->Lobby->LobbySlots;
    const auto endOfQueue = [&] {
        // The same seats are sent both times, so the second start also shows that the cancelled
        // team kept its players where they were.
        EXPECT_TRUE(Ask(Leader, start)->Confirm());
        Server.Game.Step([&] { Server.Kept.Edit<KeptLobby>(team->LobbyId).MatchingDate = {}; });
        Beat();
        return Last<Cancellation>(Leader)->Cause;
    };
    Server.Game.Answer(*Guest, *New<ClientPausedNotification>());
    // A team may queue while one of its players is paused, since the handler asks IsAnybodyAway
    // only for a LOBBY. He is missed only when the match is due.
    EXPECT_EQ(endOfQueue(), Cancellation::CANCEL_CLIENT_PAUSE);
    Server.Game.Answer(*Guest, *New<ClientResumeNotification>());
    // The cause has changed from the pause to the battle itself, so the team got past the check of
    // who is away.
    EXPECT_EQ(endOfQueue(), Cancellation::CANCEL_GROUP_EXCEPTION)
        << "these servers have no place for battles";
}

TEST_F(LobbyAnswers, ATeamWaitsAMomentForWhoseLineIsCutAndSoDoesWhoCouldMeetNobodyElse) {
    using Cancellation = MatchingCancellationNotification;
    const auto ready = [&](const PlayerPtr& leader, const PlayerPtr& guest) {
        const Ref<Lobby> team = Create(leader, LobbyTypeEnum::TEAM, C2x2);
        const auto start = For<LobbyJoinToBattleRequest>(*team);
        start->LobbySlots = team->LobbySlots;
        if (guest) {
            EXPECT_TRUE(Ask(leader, For<InviteToLobbyRequest>(*team, guest->AccountId))->Confirm());
            // Joining has changed the seats, and those from the creation would be refused at the
            // start.
            start->LobbySlots = Join(guest, *team)->Lobby->LobbySlots;
        }
        EXPECT_TRUE(Ask(leader, start)->Confirm());
        // The date is set to now and not to an empty one, so the team is due but the moment it may
        // wait still lies ahead.
        Server.Game.Step(
            [&] { Server.Kept.Edit<KeptLobby>(team->LobbyId).MatchingDate = Server.Game.Calendar.Now(); });
        return team->LobbyId;
    };
    const auto isQueued = [&](int team) { return Server.Kept.Find<KeptLobby>(team)->IsQueued; };

    const int cut = ready(Leader, Guest), alone = ready(Third, nullptr);
    Guest->LoseLine();
    Beat();
    // One team waits for its own guest. The other is complete, but the only team it could meet is
    // the waiting one, so it waits too.
    EXPECT_TRUE(isQueued(cut) && isQueued(alone));

    // These servers have no place for battles, so whoever meets others hears that at once.
    const PlayerPtr fourth = Server.Enter(), fifth = Server.Enter();
    const int next = ready(fourth, nullptr);
    // Now two complete teams are due. They are matched, the battle fails, and both leave the
    // queue, while the team with the cut line goes on waiting.
    Beat();
    EXPECT_TRUE(isQueued(cut));
    EXPECT_FALSE(isQueued(alone) || isQueued(next)) << "these two have each other";

    const int last = ready(fifth, nullptr);
    // Eleven seconds are longer than the wait. The team whose guest is still cut off is cancelled,
    // and the lone one no longer holds out for people.
    Server.Game.Calendar.MoveOn(std::chrono::seconds(11));
    Beat();
    EXPECT_EQ(Last<Cancellation>(Leader)->Cause, Cancellation::CANCEL_CLIENT_PAUSE);
    EXPECT_FALSE(isQueued(last)) << "it meets residents";
}

TEST_F(LobbyAnswers, WhoMeetsOnlyBotsWaitsForNobodyElsesLine) {
    std::vector<int> teams;
    for (const PlayerPtr& leader : {Leader, Third}) {
        const Ref<Lobby> team = Create(leader, LobbyTypeEnum::TEAM, C2x2);
        const auto start = For<LobbyJoinToBattleRequest>(*team);
        start->LobbySlots = team->LobbySlots;
        EXPECT_TRUE(Ask(leader, start)->Confirm());
        teams.push_back(team->LobbyId);
        Server.Game.Step([&] {
            // This note is what sets these leaders apart from the lone team of the test before,
            // which did wait for the team with a cut line.
            NoteAttendance(Server.Game, leader->AccountId, /*hasCome=*/false);
            Server.Kept.Edit<KeptLobby>(team->LobbyId).MatchingDate = Server.Game.Calendar.Now();
        });
    }
    Leader->LoseLine();
    Beat();
    // The first team still waits for its own leader. The second has nobody to wait for and goes
    // ahead on the same Beat.
    EXPECT_TRUE(Server.Kept.Find<KeptLobby>(teams[0])->IsQueued);
    EXPECT_FALSE(Server.Kept.Find<KeptLobby>(teams[1])->IsQueued);
}

TEST_F(LobbyAnswers, ALobbyGoesToNoBattleWhileOneWhoIsSeatedIsAway) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    const auto start = For<LobbyJoinToBattleRequest>(*lobby);
    start->LobbySlots = Join(Guest, *lobby)->Lobby->LobbySlots;
    Server.Game.Answer(*Guest, *New<ClientPausedNotification>());
    // Unlike a team, a LOBBY is checked for absent players as soon as the leader starts. Seats are
    // compared before that, so this status also shows that the paused guest kept his.
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::PLAYER_IS_AWAY);
    Server.Game.Answer(*Guest, *New<ClientResumeNotification>());
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::STATUS_EXCEPTION)
        << "these servers have no place for battles";
    Guest->LoseLine();
    // A cut line counts as being away just as a pause does, and it does not cost him his seat at
    // once.
    EXPECT_EQ(Ask(Leader, start)->Status, LobbyJoinToBattleAnswer::PLAYER_IS_AWAY) << "his line is cut";
}

TEST_F(LobbyAnswers, ANewModeSeatsEverybodyAnewAndForgetsTheMission) {
    const Ref<Lobby> lobby = Create(Leader, LobbyTypeEnum::LOBBY, C1x1);
    Join(Guest, *lobby);
    EXPECT_TRUE(Ask(Leader, For<InviteToLobbyRequest>(*lobby, Third->AccountId))->Confirm());
    Join(Third, *lobby);  // and waits for a seat
    const auto mission = For<ChangeLobbyMissionRequest>(*lobby);
    mission->Description = MissionsOf(Server.Game.Rules, MultiplayerMissionTypeEnum::PVP, C2x2).front();
    // A mission must belong to the mode the lobby has now, which is why a change of mode below
    // cannot keep the one chosen here.
    EXPECT_FALSE(Ask(Leader, mission)->Confirm()) << "of another mode";
    mission->Description = MissionsOf(Server.Game.Rules, MultiplayerMissionTypeEnum::PVP, C1x1).front();
    EXPECT_TRUE(Ask(Leader, mission)->Confirm());

    const auto mode = For<ChangeBattleTypeRequest>(*lobby);
    mode->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
    mode->PlayersConfig = C2x2;
    // The choice of the mission above may have left its own news here, and the test must read only
    // what the change of mode sends.
    Guest->Inbox.clear();
    EXPECT_TRUE(Ask(Leader, mode)->Confirm());
    EXPECT_TRUE(Guest->Next<ChangeLobbyBattleTypeNotification>());
    // The notification comes without a description: that is how clients learn that the C1x1
    // mission no longer holds.
    EXPECT_FALSE(Guest->Next<ChangeLobbyMissionNotification>()->MissionDescription);
    // C2x2 has 2 + 2 = 4 seats for three members, so Third, who had none in C1x1, gets the third
    // and the last stays empty.
    EXPECT_THAT(Seated(Guest->Next<ChangeLobbySlotsNotification>()->LobbySlots),
                ElementsAre(Leader->AccountId, Guest->AccountId, Third->AccountId, 0));
}

}  // namespace
}  // namespace zarn::server
