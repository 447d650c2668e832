/*
 * Lets two players send clan requests to a whole test server and checks the statuses, the gems and
 * the news they get. The fixture enters both players, gives them gems and wraps the common
 * requests. Time moves only when a test moves the calendar, and Pass also runs the beats on which
 * residents act and calls run out. The tests lean on the clans of residents that a new server has:
 * 25 of them, with ids from 1.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "server/game/Chat.h"
#include "server/game/Clans.h"
#include "server/game/Letters.h"
#include "server/game/Residents.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/clans/ClanEditMessages.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::server {
namespace {

using namespace testing;
using std::chrono::hours;
using std::chrono::minutes;

class ClanAnswers : public Test {
 protected:
    using PlayerPtr = std::shared_ptr<DirectPlayer>;

    ClanAnswers() {
        // The sums in the tests start from these 100 gems: founding takes 50 and a new name 20.
        // Changes made past the requests run inside Step.
        for (const PlayerPtr& player : {Leader, Guest})
            Server.Game.Step([&] { player->Purse().Grant(Currency::ID_HARD, 100, "test"); });
    }
    /// News that nobody has looked at are forgotten.
    template <class Request>
    static Ref<typename Request::Answer> Ask(const PlayerPtr& player, const Ref<Request>& request) {
        // What Heard finds later has therefore come with this request or after it. Only the inbox
        // of the asking player is emptied, so news for the other one stays.
        player->Inbox.clear();
        return player->Ask(request);
    }
    template <class Request>
    static int StatusOf(const PlayerPtr& player, int Request::* field, int id) {
        // The field is given as a pointer to a member, so one helper serves every request that
        // needs a single id.
        const auto request = New<Request>();
        (*request).*field = id;
        return Ask(player, request)->Status;
    }
    static int Call(const PlayerPtr& player, int clanId) {
        return StatusOf(player, &ClanCallRequest::ClanId, clanId);
    }
    int Approve(int accountId) const {
        return StatusOf(Leader, &ClanApproveIncomingCallRequest::AccountId, accountId);
    }
    static Ref<ClanCreateAnswer> Found(const PlayerPtr& player, const char* name) {
        // Everything but the name passes the checks of founding, so a refusal comes from the name
        // or from the player's own state. The 2 lies within the ranges of both backgrounds and
        // icons.
        const auto request = New<ClanCreateRequest>();
        request->Name = name;
        request->Description = "Ours";
        request->MinJoinDivision = 1;
        request->LocaleEngineEnum = LocaleEngineEnum::English;
        request->ClanIcon = New<ClanIcon>();
        request->ClanIcon->BackgroundId = request->ClanIcon->IconId = 2;
        return Ask(player, request);
    }
    /// Of the player's own clan.
    static int FoundedId(const Ref<ClanCreateAnswer>& answer) {
        return answer->PublicClanDetailedInfo->PublicClanInfo->PublicClanInfo->Id;
    }
    Ref<PublicClanInfo> ClanOf(const PlayerPtr& player) {
        // Read from the account and not from the clan, so tests also see whether the two agree.
        return Server.Game.Accounts.Get(player->AccountId).Clan;
    }
    int Gems(const PlayerPtr& player) const { return player->Purse().Amount(Currency::ID_HARD); }
    std::vector<int> ShownTo(const PlayerPtr& player) {
        std::vector<int> types;
        // A player for whom nothing was ever kept has no entry, and the list is empty. The types
        // come in the order in which they were kept.
        if (const auto* const rewards = Server.Kept.Find<KeptRewards>(player->AccountId))
            for (const PendingReward& reward : rewards->Items) types.push_back(reward.Type);
        return types;
    }
    void Pass(TimeSpan time) {
        // However long the time, it passes in one leap, followed by a single beat of each feature.
        // A test that needs several beats has to call Pass several times, and Pass of zero gives a
        // beat without any time.
        Server.Game.Calendar.MoveOn(std::chrono::duration_cast<Milliseconds>(time));
        for (const FeatureParts& feature : Feature::All()) {
            if (feature.OnBeat) Server.Game.Step([&] { feature.OnBeat(Server.Game); });
        }
    }

    // Must stand before the players: members are initialized in the order of declaration, and both
    // players enter through the server.
    TestServer Server;
    const PlayerPtr Leader = Server.Enter(), Guest = Server.Enter();
};

TEST_F(ClanAnswers, TheListHasClansOfAllKindsInPages) {
    const auto request = New<ClanListRequest>();
    const auto first = Ask(Guest, request)->PublicClans;
    // A full page. With no clans of players yet, residents' clans come in the order of their ids,
    // beginning with 1.
    ASSERT_EQ(first.Count(), 20);
    EXPECT_EQ(first[0]->PublicClanInfo->Id, 1);
    request->LastClanId = 20;
    const auto second = Ask(Guest, request)->PublicClans;
    // Of the 25 clans, 20 were on the first page.
    EXPECT_EQ(second.Count(), 5);
    request->LastClanId = 25;
    // Nothing lies behind the last clan, and the list does not start over.
    EXPECT_TRUE(Ask(Guest, request)->PublicClans.IsEmpty());

    // Looks at the first page only, so each kind of clan has to be among the first twenty.
    const auto has = [&](auto&& kind) { return std::ranges::any_of(first, kind); };
    EXPECT_TRUE(
        has([](const auto& clan) { return clan->ParticipantsAmount == clan->MaxParticipantsNumber; }));
    EXPECT_TRUE(has([](const auto& clan) { return !clan->AvailableToJoin; }));
    EXPECT_TRUE(has([](const auto& clan) { return clan->MinJoinDivision == 4; }));
    EXPECT_TRUE(has([](const auto& clan) { return clan->Leader->Name == "Aldric"; }));

    request->LastClanId = 0;
    request->OnlyLanguageClan = true;
    // The blank at the end is on purpose: it must be trimmed before searching.
    request->NameSubstring = "oak ";
    EXPECT_EQ(Ask(Guest, request)->PublicClans.Count(), 1);
    // A clan with this in its name exists but has another language, so the filter hides it.
    request->NameSubstring = "puerto";
    EXPECT_TRUE(Ask(Guest, request)->PublicClans.IsEmpty());
    // Those of the language in which the player chats, and would found a clan.
    Server.Game.Step(
        [&] { Server.Kept.Edit<KeptChat>(Guest->AccountId).Language = LocaleEngineEnum::Español; });
    // The request is unchanged. Only the language of the player's chat differs, and now the clan
    // is found.
    EXPECT_EQ(Ask(Guest, request)->PublicClans.Count(), 1);
}

TEST_F(ClanAnswers, ANewClanStandsAtTheTopOfTheList) {
    // Founded in two statements' worth of order: declarators are evaluated from left to right, so
    // the second clan surely has the higher id.
    const int older = FoundedId(Found(Leader, "Ours")), newer = FoundedId(Found(Guest, "Theirs"));
    const auto request = New<ClanListRequest>();
    std::vector<int> listed;
    // The first page has the two new clans and 1 to 18, so the second goes on after 18 and brings
    // the remaining seven.
    for (int page = 0; page < 2; ++page) {
        for (const auto& clan : Ask(Guest, request)->PublicClans) listed.push_back(clan->PublicClanInfo->Id);
        request->LastClanId = listed.back();
    }
    // 25 clans of residents and two of players: none is missing and none is listed twice where the
    // pages meet.
    ASSERT_EQ(listed.size(), 27u);
    EXPECT_THAT(std::span(listed).first(3), ElementsAre(newer, older, 1));
}

TEST_F(ClanAnswers, FoundingCostsGemsAndNothingWhenItIsRefused) {
    using Answer = ClanCreateAnswer;
    // The first pair settles the type of the list, so its status is turned into an int and the
    // others convert to match. The last name differs from an existing one only by case and outer
    // blanks.
    for (const auto& [name, status] : {std::pair{"ab", int{Answer::STATUS_NAME_INVALID_LENGTH}},
                                       {"a name that is too long", Answer::STATUS_NAME_INVALID_LENGTH},
                                       {"1234", Answer::STATUS_NAME_INVALID_CHAR_SYMBOLS},
                                       {"<b>Bold</b>", Answer::STATUS_NAME_INVALID_CHAR_SYMBOLS},
                                       {"Two  blanks", Answer::STATUS_NAME_TOO_MUCH_SPACES},
                                       {" oak COURT ", Answer::STATUS_NOT_UNIQUE_NAME}})
        EXPECT_EQ(Found(Leader, name)->Status, status) << name;
    // Six refusals have cost nothing.
    EXPECT_EQ(Gems(Leader), 100);
    const auto answer = Found(Leader, "Ours");
    EXPECT_EQ(answer->Status, 0);
    EXPECT_EQ(answer->PublicClanDetailedInfo->PublicClanInfo->Leader->Id, Leader->AccountId);
    EXPECT_EQ(Gems(Leader), 50);
    // He still has 50 gems, enough for another clan, so it is his membership that stops him.
    EXPECT_EQ(Found(Leader, "Another")->Status, Answer::STATUS_PARTICIPATE_IN_OTHER_CLAN);
    // Leaves 40 of 100 gems, less than the 50 that founding costs.
    Server.Game.Step([&] { Guest->Purse().Pay(Currency::ID_HARD, 60, "test"); });
    EXPECT_EQ(Found(Guest, "Poor")->Status, Answer::STATUS_NOT_ENOUGH_MONEY);
    // The refused payment has left no clan behind.
    EXPECT_FALSE(ClanOf(Guest));
}

TEST_F(ClanAnswers, OnlyTheLeaderChangesTheClanAndAllItsMembersCarryTheNewName) {
    const int id = FoundedId(Found(Leader, "Ours"));
    // The guest joins in the usual way, by a call that the leader approves, so that there is a
    // member who does not lead.
    Call(Guest, id);
    Approve(Guest->AccountId);
    const auto rename = New<ClanChangeNameRequest>();
    rename->Name = "Ours still";
    EXPECT_EQ(Ask(Guest, rename)->Status, ClanChangeNameAnswer::NOT_ENOUGH_RIGHT);
    EXPECT_EQ(Ask(Leader, rename)->Status, 0);
    EXPECT_EQ(Ask(Leader, rename)->Status, 0);  // it has that name already
    // 100 less 50 for founding and 20 for one change of name. The second request kept the name and
    // was free.
    EXPECT_EQ(Gems(Leader), 30);
    // The guest did nothing himself, yet his account shows the new name.
    EXPECT_EQ(ClanOf(Guest)->Name, "Ours still");

    const auto change = New<ClanSettingsChangeRequest>();
    // AvailableToJoin is left at its default, which closes the clan. This is checked further down.
    change->NewClanSettings = New<PublicClanDetailedInfo>();
    change->NewClanSettings->Description = "Closed";
    change->NewClanSettings->PublicClanInfo = New<PublicClanSettingsInfo>();
    change->NewClanSettings->PublicClanInfo->Language = LocaleEngineEnum::Deutsch;
    change->NewClanSettings->PublicClanInfo->MinJoinDivision = 1001;
    EXPECT_EQ(Ask(Leader, change)->Status, ClanSettingsChangeAnswer::STATUS_LEVEL_OUT_OF_BOUNDS);
    // Only the division is changed, so it alone was the reason for the refusal.
    change->NewClanSettings->PublicClanInfo->MinJoinDivision = 2;
    EXPECT_EQ(Ask(Leader, change)->Status, 0);
    const auto ask = New<ClanInfoRequest>();
    ask->ClanId = id;
    const auto info = Ask(Guest, ask)->ClanDetailedInfo;
    EXPECT_EQ(info->PublicClanInfo->PublicClanInfo->Name, "Ours still");
    EXPECT_EQ(info->PublicClanInfo->ParticipantsAmount, 2);
    EXPECT_FALSE(info->PublicClanInfo->AvailableToJoin);

    // The next steps depend on their order: with two members the clan cannot be dismissed, nor can
    // the leader leave. Only when the guest has gone can it be dissolved.
    EXPECT_EQ(Ask(Leader, New<ClanDismissRequest>())->Status, ClanDismissAnswer::STATUS_CLAN_NOT_EMPTY);
    EXPECT_EQ(Ask(Leader, New<ClanLeaveRequest>())->Status, ClanLeaveAnswer::STATUS_LEADER_CANT_LEAVE);
    EXPECT_EQ(Ask(Guest, New<ClanLeaveRequest>())->Status, 0);
    // The leader's own last request emptied his inbox, so this news was brought by the guest's
    // leaving.
    EXPECT_EQ(Leader->Heard<ClanLeaveNotification>()->Account->Id, Guest->AccountId);
    EXPECT_EQ(Ask(Leader, New<ClanDismissRequest>())->Status, 0);
    EXPECT_EQ(Ask(Guest, ask)->Status, ClanInfoAnswer::STATUS_NOT_FOUND);

    const auto call = New<ClanCallRequest>();
    call->ClanId = 1;
    EXPECT_EQ(Ask(Guest, call)->Status, ClanCallAnswer::STATUS_LEFT_CLAN_RECENTLY);
    // The exact comparison needs a calendar that stands still between the answer and the check.
    EXPECT_EQ(Ask(Guest, call)->BlockCallsUntil, Server.Game.Calendar.Now() + hours(24));
    // One hour more than the 24 for which leaving closes clans.
    Pass(hours(25));
    EXPECT_EQ(Ask(Guest, call)->Status, 0);
}

TEST_F(ClanAnswers, WhoHasLeftOneWhileTheDateWasAheadNeedNotWaitUntilThen) {
    // Called directly, as kLeave does, since no clan is needed for this test.
    Server.Game.Step([this] { CloseClansTo(Server.Game, Guest->AccountId); });
    const auto call = New<ClanCallRequest>();
    call->ClanId = 1;
    EXPECT_EQ(Ask(Guest, call)->Status, ClanCallAnswer::STATUS_LEFT_CLAN_RECENTLY);
    // Set back by an hour, the calendar shows the closing as ending in 25 hours, longer than the
    // 24 that it can last. It must then no longer hold. MoveOn is used without Pass, as no beat is
    // needed.
    Server.Game.Calendar.MoveOn(-hours(1));
    EXPECT_EQ(Ask(Guest, call)->Status, 0);
}

TEST_F(ClanAnswers, AMemberWasLastThereWhenHeLeftAndNotWhenHeCame) {
    Found(Leader, "Ours");
    // Kept through the whole test: the clan is asked for the participant anew each time, so later
    // changes are seen.
    const Clan clan = *Clan::Of(Server.Game, Leader->AccountId);
    const auto hoursSince = [&, id = Leader->AccountId] {
        // Rounded to whole hours, so small differences in the moments do not matter.
        return std::chrono::round<hours>(Server.Game.Calendar.Now() - clan.Participant(id)->LastLogin);
    };
    // He has sent nothing for a week but is still connected, and that counts as being there now.
    Pass(hours(7 * 24));
    EXPECT_EQ(hoursSince(), hours(0)) << "his line may be cut, but he was there just now";
    LogoutRequest logout;
    Server.Game.Handle(*Leader, logout);
    // Counted from the logout: five hours, and not a week and five hours.
    Pass(hours(5));
    EXPECT_EQ(hoursSince(), hours(5));
}

TEST_F(ClanAnswers, TheLeaderIsToldOfCallsAndTheCallerOfTheAnswer) {
    const int id = FoundedId(Found(Leader, "Ours"));
    // Founding may have brought news of its own. The guest's requests below do not empty this
    // inbox.
    Leader->Inbox.clear();
    EXPECT_EQ(Call(Guest, id), 0);
    // The refused second call must not be counted, so the leader hears of one.
    EXPECT_EQ(Call(Guest, id), ClanCallAnswer::STATUS_CALLED_ALREADY);
    EXPECT_EQ(Leader->Heard<ClanCallCountNotification>()->ClanCallCount, 1);
    EXPECT_EQ(Ask(Guest, New<PlayerClanCallListRequest>())->Calls.Count(), 1);
    // The guest leads no clan, so he may not see the calls of one.
    EXPECT_EQ(Ask(Guest, New<ClanIncomingCallsListRequest>())->Status, 1);
    EXPECT_EQ(Ask(Leader, New<ClanIncomingCallsListRequest>())->Calls[0]->Account->Id, Guest->AccountId);

    EXPECT_EQ(StatusOf(Leader, &ClanDeclineIncomingCallRequest::AccountId, Guest->AccountId), 0);
    EXPECT_THAT(ShownTo(Guest), ElementsAre(ReactiveRewardTypes::CLAN_CALL_REJECT));
    // Declining has removed the call. As the guest is in no clan either, the answer is that it
    // expired and not that he is elsewhere.
    EXPECT_EQ(Approve(Guest->AccountId), ClanApproveIncomingCallAnswer::STATUS_CALL_EXPIRED);

    Call(Guest, id);
    // A second call, to another clan, which has to vanish when the first is approved.
    Call(Guest, 3);
    EXPECT_EQ(Approve(Guest->AccountId), 0);
    // The refusal from before may still be waiting, so only the latest entry is looked at.
    EXPECT_EQ(ShownTo(Guest).back(), ReactiveRewardTypes::CLAN_CALL_NOTIFICATION);
    EXPECT_TRUE(Ask(Guest, New<PlayerClanCallListRequest>())->Calls.IsEmpty());
    EXPECT_EQ(ClanOf(Guest)->Id, id);

    // The leader hears of the leaving although he caused it himself, and the guest is told in
    // another way than for a refused call.
    EXPECT_EQ(StatusOf(Leader, &ClanExcludeRequest::AccountId, Guest->AccountId), 0);
    EXPECT_TRUE(Leader->Heard<ClanLeaveNotification>());
    EXPECT_EQ(ShownTo(Guest).back(), ReactiveRewardTypes::CLAN_EXCLUDED);
    EXPECT_FALSE(ClanOf(Guest));
}

TEST_F(ClanAnswers, WhoAppliedToAClanThatIsDisbandedReadsSo) {
    // The argument is evaluated first, so the clan exists before the guest calls it.
    Call(Guest, FoundedId(Found(Leader, "Ours")));
    EXPECT_EQ(Ask(Leader, New<ClanDismissRequest>())->Status, 0);
    EXPECT_THAT(ShownTo(Guest), IsEmpty()) << "nobody has refused him";
    // Instead of a refusal he gets a letter that names the clan.
    EXPECT_THAT(LettersOf(Server.Game, Guest->AccountId).front()->Description.Str(), HasSubstr("<Ours>"));
}

TEST_F(ClanAnswers, WhatClansDoNotTake) {
    using Answer = ClanCallAnswer;
    std::map<std::string, int> ids;
    // Clans are looked up by name, so the test does not depend on the order of their ids. A
    // misspelled name would quietly give 0.
    for (const Clan& clan : Clan::All(Server.Game)) ids[clan.Name().Str()] = clan.Id();
    // No clan has so high an id.
    EXPECT_EQ(Call(Guest, 99), Answer::STATUS_CLAN_DELETED);
    EXPECT_EQ(Call(Guest, ids["Golden Sheaf"]), Answer::STATUS_CLOSED);
    EXPECT_EQ(Call(Guest, ids["The Closed Gate"]), Answer::STATUS_CLOSED);
    EXPECT_EQ(Call(Guest, ids["Crown and Anvil"]), Answer::STATUS_LEVEL_TOO_LOW);
    // Five calls are the most that a player may have running at once.
    for (const char* name : {"Oak Court", "Iron Tusk", "First Spring", "Red Pennant", "Last Bridge"})
        EXPECT_EQ(Call(Guest, ids[name]), 0);
    EXPECT_EQ(Call(Guest, ids["Broken Chain"]), Answer::TOO_MANY_CALLS);
    // Withdrawing one makes room, and the clan that was refused just before now takes the call.
    EXPECT_EQ(StatusOf(Guest, &ClanCallRemoveRequest::ClanId, ids["Oak Court"]), 0);
    EXPECT_EQ(Call(Guest, ids["Broken Chain"]), 0);
}

TEST_F(ClanAnswers, ResidentsAnswerCallsAndComeToThePlayersClan) {
    std::map<std::string, int> ids;
    for (const Clan& clan : Clan::All(Server.Game)) ids[clan.Name().Str()] = clan.Id();
    Call(Guest, ids["Ravens Choice"]);
    // Residents do not answer at once: after two seconds there is nothing, after five in all the
    // refusal has come.
    Pass(std::chrono::seconds(2));
    EXPECT_TRUE(ShownTo(Guest).empty());
    Pass(std::chrono::seconds(3));
    EXPECT_THAT(ShownTo(Guest), ElementsAre(ReactiveRewardTypes::CLAN_CALL_REJECT));
    Call(Guest, ids["First Spring"]);
    Pass(std::chrono::seconds(5));
    EXPECT_EQ(ClanOf(Guest)->Name, "First Spring");

    Found(Leader, "Ours");
    Leader->Inbox.clear();
    // A first beat with no time passing, so that the clan has been seen before the minutes begin
    // to count.
    Pass(minutes(0));
    Pass(minutes(1));
    EXPECT_EQ(Leader->Heard<ClanCallCountNotification>()->ClanCallCount, 1);
    Pass(minutes(1));
    Pass(minutes(10));
    const auto calls = Ask(Leader, New<ClanIncomingCallsListRequest>())->Calls;
    // Twelve minutes have passed since founding, and two residents have called.
    ASSERT_EQ(calls.Count(), 2);
    EXPECT_EQ(Approve(calls[0]->Account->Id), 0);
    Leader->Inbox.clear();
    // One call was approved and the other has run out by now. The leader is told of the empty list
    // by the beat, without asking.
    Pass(hours(73));
    EXPECT_EQ(Leader->Heard<ClanCallCountNotification>()->ClanCallCount, 0);
}

TEST_F(ClanAnswers, AClanOfResidentsIsFoundedOnceAlsoWhenItGetsAnotherName) {
    const auto count = [this] { return Clan::All(Server.Game).size(); };
    const std::size_t before = count();
    Server.Game.Step([&] {
        // All returns a list of its own, and renaming through an entry of it still changes the
        // kept clan. Founding again must then know the clan by something other than its name.
        Clan::All(Server.Game).front().Rename("As it was called last year");
        FoundResidentsClans(Server.Game);
    });
    EXPECT_EQ(count(), before);
}

TEST_F(ClanAnswers, BattlesOfMembersCountForTheClanInBothFactions) {
    const int id = FoundedId(Found(Leader, "Ours"));
    const auto mission = New<MissionDescription>();
    mission->MultiplayerMissionType = MultiplayerMissionTypeEnum::PVP;
    mission->PlayersConfig = MissionPlayersConfigEnum::C2x2;
    // Added directly, since calls play no part here.
    Server.Game.Step([&] { Clan(Server.Game, id).Add(Guest->AccountId); });
    Outcome outcome = MakeOutcome<PvpBattleResult>(*Leader, "team", /*hasWon=*/true);
    // Puts the guest on record in the leader's battle, so that two members of the clan took part
    // in it.
    outcome.Result->BaseResult->SideStatistics[1]->AccountId = Guest->AccountId;
    outcome.Mission = mission;
    outcome.Faction = FactionEnum::DARK;
    // Copied while the battle is still won, so both outcomes tell of the same victory.
    Outcome ofGuest = outcome;
    ofGuest.AccountId = Guest->AccountId;
    Server.Game.Step([&] { Clan(Server.Game, id).Count(ofGuest); });  // both were in the same battle
    Server.Game.Step([&] { Clan(Server.Game, id).Count(outcome); });
    outcome.HasWon = false;
    // A lost battle, told by the leader alone. It must be counted as a second one.
    Server.Game.Step([&] { Clan(Server.Game, id).Count(outcome); });
    const auto info = Clan(Server.Game, id).DetailedInfo();
    // The three outcomes are two battles, as the first was told twice. One was won, which is 2 /
    // 2, and the other faction has 0 of both but still has its entry.
    for (const auto& [faction, battles] : {std::pair(FactionEnum::LIGHT, 0), {FactionEnum::DARK, 2}}) {
        const auto& results = info->ModeStatisticsByFaction[faction];
        ASSERT_EQ(results.Count(), 1);
        EXPECT_EQ(results[0]->Type, ClanStatisticTypeEnum::PVP_2X2);
        EXPECT_EQ(results[0]->AmountOfBattles, battles);
        EXPECT_EQ(results[0]->AmountOfVictories, battles / 2);
    }
}

}  // namespace
}  // namespace zarn::server
