/*
 * Plays through the battle pass and its quests on a test server, mostly as a client would. The
 * tests hand out currency, outcomes and deeds, send requests, and then read the account, the kept
 * rewards and the letters. Time is moved by hand through the calendar, usually followed by
 * Refresh, whose request makes the pass renew what has ended. The numbers expected here depend on
 * the rules that the test server loads.
 */
#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/battle/Outcome.h"
#include "server/game/Letters.h"
#include "server/game/Purse.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/Settling.h"
#include "server/game/Sums.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::server {
namespace {

using enum QuestStateEnum;

// Every test gets a new server with one player on it. The helpers look into the account at the
// moment of the call, so they are called again after each change.
class PassAnswersTest : public testing::Test {
 protected:
    // Quests are the default, so only names of other kinds, such as steps or scales, need the
    // template argument.
    template <class T = QuestType>
    int Id(std::string_view name) const {
        return m_server.Game.Rules.IdOf<T>(name);
    }
    const AccountPrizeScale& Season() {
        return *m_server.Game.Accounts.Get(m_player->AccountId)
                    .Quests->PrizeScaleById[Id<PrizeScaleType>("Season")];
    }
    // One star is for the iterator and one for the Ref, so the name must belong to a step that the
    // season holds now.
    const AccountPrizeStep& Step(std::string_view name) {
        const int id = Id<PrizeStepType>(name);
        return **std::ranges::find(Season().Quests, id, [](const auto& step) { return step->PrizeStep->Id; });
    }
    const AccountQuestGroup& Group(std::string_view name) {
        return *m_server.Game.Accounts.Get(m_player->AccountId)
                    .Quests->QuestGroupsById[Id<QuestGroupType>(name)];
    }
    // As with steps, the quest must be in the group at present.
    const AccountQuest& Quest(std::string_view group, std::string_view name) {
        return **std::ranges::find(Group(group).Quests, Id(name),
                                   [](const auto& one) { return one->Quest->Id; });
    }
    // The counter gives each gift its own text, test/1, test/2 and so on, so two equal gifts
    // remain two grants.
    void Give(int currency, int amount) {
        m_server.Game.Step(
            [&] { m_player->Purse().Grant(currency, amount, fmt::format("test/{}", ++m_gifts)); });
    }
    // Steps and quests are both taken by id through the same request. The inbox is emptied first,
    // so that it holds only what follows from this one.
    bool Take(int id, int choice = 0) {
        const auto request = New<QuestRewardRequest>();
        request->QuestId = id;
        request->RewardPos = choice;
        m_player->Inbox.clear();
        return m_player->Ask(request)->Confirm();
    }
    bool TakeStep(std::string_view name, int choice = 0) { return Take(Id<PrizeStepType>(name), choice); }
    int Owned(int currency) { return m_player->Purse().Amount(currency); }
    // Letters are recognized by the caption of the planned letter "NewSeason", the one thing
    // compared here.
    int LettersOfSeasons() {
        const auto& plans = m_server.Game.Rules.Letters();
        const Text& caption = std::ranges::find(plans, "NewSeason", &PlannedLetter::Name)->Letter->Caption;
        return std::ranges::count(LettersOf(m_server.Game, m_player->AccountId), caption, &Letter::Caption);
    }
    // An account for which nothing was ever kept may have no entry, which counts as zero.
    int Promised() {
        const KeptRewards* const rewards = m_server.Kept.Find<KeptRewards>(m_player->AccountId);
        return rewards ? static_cast<int>(rewards->Items.size()) : 0;
    }
    // Names one scale and two groups but not the errands, which is why the tests expect one scale
    // and two groups in the answer.
    Ref<RefreshQuestAnswer> Refresh() {
        const auto request = New<RefreshQuestRequest>();
        request->PrizeScaleId = {Id<PrizeScaleType>("Season")};
        request->QuestGroupId = {Id<QuestGroupType>("Daily"), Id<QuestGroupType>("Weekly")};
        m_player->Inbox.clear();
        return m_player->Ask(request);
    }

    // The order matters: the player comes from the server and must be declared after it, and the
    // log is built before both and outlives them.
    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
    int m_gifts = 0;
};

TEST_F(PassAnswersTest, PointsOpenStepsAndEachPaysOnce) {
    EXPECT_EQ(Season().Quests.Count(), 24);
    EXPECT_EQ(Step("Free1").State, STATE_COMPLETE) << "the first one takes no points";
    EXPECT_FALSE(TakeStep("Free2"));
    // The second step opens at 100 points: 99 leave it in progress, and the one given below
    // completes it.
    Give(Currency::ID_BATTLE_PASS_POINT, 99);
    EXPECT_EQ(Step("Free2").State, STATE_IN_PROGRESS);
    // Emptied here so that the message found below can only come from the last point.
    m_player->Inbox.clear();
    Give(Currency::ID_BATTLE_PASS_POINT, 1);
    EXPECT_TRUE(std::ranges::any_of(m_player->Inbox, [](const Ref<Message>& news) {
        const auto quests = boost::dynamic_pointer_cast<SetAccountQuests>(news);
        return quests && quests->AccountPrizeSteps.Count() == 2;  // of both tracks
    }));

    // The 15 runes arrive with the first taking; the second is refused and the amount stays as it
    // was.
    const int runes = Owned(Currency::ID_COMMON_RUNES);
    EXPECT_TRUE(TakeStep("Free2"));
    EXPECT_EQ(Owned(Currency::ID_COMMON_RUNES), runes + 15);
    EXPECT_FALSE(TakeStep("Free2"));
    EXPECT_EQ(Owned(Currency::ID_COMMON_RUNES), runes + 15);
    EXPECT_EQ(Promised(), 0) << "the client shows what a single step brings";
}

TEST_F(PassAnswersTest, NothingWaitsInAStepThatBringsNothing) {
    m_server.Game.Step([this] {
        const Account& account = m_server.Game.Accounts.Edit(m_player->AccountId);
        AccountPrizeStep& second = *account.Quests->PrizeScaleById[Id<PrizeScaleType>("Season")]->Quests[1];
        // The step type is copied before its reward is emptied, as the original may be shared with
        // the rules and with other accounts.
        second.PrizeReward = New<PrizeStepType>(*second.PrizeReward);
        second.PrizeReward->ProductsReward = New<Products>();
    });
    Give(Currency::ID_BATTLE_PASS_POINT, 100);
    // The step goes straight to taken and does not stop at complete, where the player would be
    // asked to collect nothing.
    EXPECT_EQ(Step("Free2").State, STATE_REWARD_TAKEN);
}

TEST_F(PassAnswersTest, TheGoldTrackIsForWhoOwnsIt) {
    // Enough for the fourth step of either track, so the refusal of Gold1 is due to the missing
    // gold track and not to points.
    Give(Currency::ID_BATTLE_PASS_POINT, 600);
    EXPECT_FALSE(TakeStep("Gold1"));
    m_player->Inbox.clear();
    Give(Currency::ID_PREMIUM_BATTLE_PASS, 1);
    EXPECT_TRUE(std::ranges::any_of(m_player->Inbox, [](const Ref<Message>& news) {
        return boost::dynamic_pointer_cast<PremiumBattlePassNotification>(news) != nullptr;
    }));
    EXPECT_TRUE(TakeStep("Gold1"));
    // Positions run from 0 to 2, so 3 and -1 lie just outside, and the refusals must leave the
    // step open for the valid choice after them.
    EXPECT_FALSE(TakeStep("Gold4", 3)) << "there are three to choose from";
    EXPECT_FALSE(TakeStep("Gold4", -1));
    EXPECT_TRUE(TakeStep("Gold4", 2));
    EXPECT_EQ(Step("Gold4").ChoiceRewardIndex, 2);
}

TEST_F(PassAnswersTest, ManyRewardsAreTakenAtOnceOrNotAtAll) {
    // With 300 points the first three free steps are reached and the fourth is not, so a single id
    // spoils the first request.
    Give(Currency::ID_BATTLE_PASS_POINT, 300);
    const auto request = New<QuestAllRewardRequest>();
    request->QuestIds = {Id<PrizeStepType>("Free1"), Id<PrizeStepType>("Free2"), Id<PrizeStepType>("Free4")};
    m_player->Inbox.clear();
    EXPECT_FALSE(m_player->Ask(request)->Confirm());
    // Free1 came first in the list and had been taken when Free4 was refused; that it is complete
    // again shows the undoing.
    EXPECT_EQ(Step("Free1").State, STATE_COMPLETE);
    EXPECT_EQ(Promised(), 0);

    request->QuestIds = {Id<PrizeStepType>("Free1"), Id<PrizeStepType>("Free2"), Id<PrizeStepType>("Free3")};
    m_player->Inbox.clear();
    EXPECT_TRUE(m_player->Ask(request)->Confirm());
    EXPECT_EQ(Step("Free3").State, STATE_REWARD_TAKEN);
    EXPECT_EQ(Promised(), 2) << "all in one reward, and a chest to open";
}

TEST_F(PassAnswersTest, QuestsCountDeedsAndBattlesAndBringPoints) {
    Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", /*hasWon=*/true);
    // Amounts by quest id, as the battle reports them. The victory and the battle itself are not
    // in this list and are counted all the same.
    outcome.QuestAmounts = {{Id("DailyScrolls"), 4}, {Id("DailyGlory"), 9}};
    m_server.Game.TakeOutcome(outcome);
    EXPECT_EQ(Quest("Daily", "DailyVictory").State, STATE_COMPLETE);
    EXPECT_EQ(Quest("Daily", "DailyBattles").Amount, 1);
    EXPECT_EQ(Quest("Daily", "DailyScrolls").Amount, 4);
    EXPECT_EQ(Quest("Daily", "DailyGlory").Amount, 0) << "that is for premium players";

    EXPECT_EQ(Quest("Weekly", "WeeklyCampaign").Amount, 0);
    // Lost with no stars, like the mission after it. The two differ in length: 50 ticks are too
    // few to count, so losing alone does not keep a mission from counting.
    Outcome mission = MakeOutcomeOfMission(*m_player, "siege", /*stars=*/0);
    mission.Ticks = 50;
    m_server.Game.TakeOutcome(mission);
    EXPECT_EQ(Quest("Weekly", "WeeklyCampaign").Amount, 0) << "it was given up at once";
    m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "siege", /*stars=*/0));
    EXPECT_EQ(Quest("Weekly", "WeeklyCampaign").Amount, 1);

    // The battles may have left rewards of their own, so only the difference is checked.
    // DailyScrolls stands at 4 and is not complete, hence its refusal.
    const int before = Promised();
    EXPECT_TRUE(Take(Id("DailyVictory")));
    EXPECT_FALSE(Take(Id("DailyVictory")));
    EXPECT_FALSE(Take(Id("DailyScrolls")));
    EXPECT_EQ(Promised(), before + 1);
}

TEST_F(PassAnswersTest, AnAdvertHelpsWithAnErrand) {
    const auto watch = [this](AdsType type, int object) {
        const auto request = New<AdsShownRequest>();
        request->AdsType = type;
        request->ObjectId = object;
        m_player->Inbox.clear();
        return m_player->Ask(request)->Confirm();
    };
    // A daily quest is not an errand, so no advert can help with it.
    EXPECT_FALSE(watch(AdsType::QUEST, Id("DailyScrolls")));
    EXPECT_FALSE(watch(AdsType::QUEST, Id("SpendCrowns"))) << "it offers none";
    EXPECT_TRUE(watch(AdsType::QUEST, Id("TrainSoldiers")));
    EXPECT_EQ(Quest("Errands", "TrainSoldiers").Amount, 10);
    EXPECT_TRUE(watch(AdsType::BATTLE_PASS_POINTS, 0));
    EXPECT_EQ(Owned(Currency::ID_BATTLE_PASS_POINT), 30);

    // The hour lets the pause after the last viewing run out; the same is done below, so that the
    // refusal there cannot be blamed on the pause.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(1));
    EXPECT_TRUE(watch(AdsType::QUEST, Id("TrainSoldiers")));
    // Enough to reach the last step. From then on an errand that brings only points is useless
    // until the season changes.
    Give(Currency::ID_BATTLE_PASS_POINT, 7000);
    m_server.Game.Calendar.MoveOn(std::chrono::hours(1));
    EXPECT_FALSE(watch(AdsType::QUEST, Id("TrainSoldiers"))) << "its points open no further step";
}

TEST_F(PassAnswersTest, APortraitIsWonOnceAlsoWhereItWasNotTakenInTime) {
    for (const bool isTaken : {true, false}) {
        // A new player on the same server for each case, so the first one's portrait has no
        // bearing on the second.
        m_player = m_server.Enter();
        const auto lastReward = [this] { return Season().Quests[11]->PrizeReward->Id; };
        Give(Currency::ID_BATTLE_PASS_POINT, 7000);
        ASSERT_EQ(lastReward(), Id<PrizeStepType>("Free12"));
        if (isTaken) EXPECT_TRUE(TakeStep("Free12"));
        // After 28 days the season has ended. A portrait left behind is handed over by the
        // renewal, so in both cases the next season must offer the replacement step.
        m_server.Game.Calendar.MoveOn(std::chrono::hours(24 * 28));
        Refresh();
        EXPECT_EQ(Season().Quests.Count(), 24);
        EXPECT_EQ(lastReward(), Id<PrizeStepType>("Free12Later")) << isTaken;
    }
}

TEST_F(PassAnswersTest, OnlyWhatHasEndedIsRenewed) {
    // 120 points reach the second step, with 20 to spare.
    Give(Currency::ID_BATTLE_PASS_POINT, 120);
    Give(Currency::ID_PREMIUM_BATTLE_PASS, 1);
    m_server.Game.Step([&] {
        // One victory completes DailyVictory and also adds 1 to WeeklyVictories, so the two groups
        // can be told apart when only one is renewed.
        AdvanceQuests(m_server.Game, m_player->AccountId, {QuestConditionEnum::WIN_BATTLE, 0, 1, {}});
    });
    const DateTime season = Season().StartDate;
    EXPECT_EQ(Refresh()->PrizeScaleById.Count(), 1) << "the client deletes those that are not named";
    EXPECT_EQ(Quest("Daily", "DailyVictory").State, STATE_COMPLETE);

    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    EXPECT_EQ(Refresh()->QuestGroupsById.Count(), 2);
    EXPECT_EQ(Quest("Daily", "DailyVictory").State, STATE_IN_PROGRESS);
    ASSERT_EQ(Promised(), 1) << "what was done yesterday and not taken";
    EXPECT_EQ(Quest("Weekly", "WeeklyVictories").Amount, 1);
    EXPECT_EQ(Season().StartDate, season);

    // This makes six days since the player came, one short of a full week.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24 * 5));
    Refresh();
    EXPECT_EQ(Quest("Weekly", "WeeklyVictories").Amount, 1) << "his week began when he came";

    m_player->Ask(New<GetAllLettersRewardRequest>());  // or they would be paid, too
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24 * 28));
    Refresh();
    // The new season starts on the day of the renewal, so a late player does not get the rest of
    // one already running.
    EXPECT_EQ(Season().StartDate, m_server.Game.Calendar.Today()) << "a whole one";
    EXPECT_EQ(Owned(Currency::ID_BATTLE_PASS_POINT), 0);
    EXPECT_FALSE(Season().Premium);
    ASSERT_EQ(Promised(), 2) << "what was reached and not taken";
    // The first item is the daily reward from before; the second holds what the season left
    // behind.
    const Products& left = *m_server.Kept.Find<KeptRewards>(m_player->AccountId)->Items[1].Brings;
    EXPECT_EQ(AmountIn(left, Currency::ID_SOFT), 400) << "of both tracks";
    EXPECT_EQ(LettersOfSeasons(), 1);
    const Text& news = LettersOf(m_server.Game, m_player->AccountId).front()->Description;
    EXPECT_THAT(news.Str(), testing::EndsWith("<2>}")) << "the level that was reached";
    EXPECT_EQ(Step("Free1").State, STATE_COMPLETE);
    EXPECT_EQ(Step("Free2").State, STATE_IN_PROGRESS);
    EXPECT_TRUE(TakeStep("Free1")) << "each season pays";

    // Another season passes in which no points were earned, so there is no level to write about.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24 * 28));
    Refresh();
    EXPECT_EQ(LettersOfSeasons(), 0) << "the old letter is gone, and nothing was played since";
}

TEST_F(PassAnswersTest, ABattleBringsNothingForQuestsThatCameAfterItHadBegun) {
    Outcome outcome{.BattleId = "", .AccountId = m_player->AccountId};
    outcome.Mission =
        m_server.Game.Rules.Find<MissionDescription>(m_server.Game.Rules.IdOf<MissionDescription>("duel"));
    outcome.QuestAmounts = {{Id("DailyScrolls"), 4}};
    // A battle 13 hours old began at 23:00 the day before, ahead of today's quests; one an hour
    // old began at 11:00 and counts. The first adds nothing, so the 4 come from the second alone.
    for (const int hours : {13, 1}) {  // it is noon
        outcome.Age = std::chrono::hours(hours);
        m_server.Game.TakeOutcome(outcome);
        EXPECT_EQ(Quest("Daily", "DailyScrolls").Amount, hours == 1 ? 4 : 0);
    }
}

TEST_F(PassAnswersTest, WhatWasDoneWithPremiumIsPaidAlsoAfterThatHasRunOut) {
    const int premium = Id<FeaturePackType>("PremiumWeek");
    m_server.Game.Step([&] {
        m_player->Purse().Grant(
            Products(List{New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, premium, 1)}), "test/premium");
    });
    Outcome outcome{.BattleId = "", .AccountId = m_player->AccountId};
    outcome.Mission =
        m_server.Game.Rules.Find<MissionDescription>(m_server.Game.Rules.IdOf<MissionDescription>("duel"));
    outcome.QuestAmounts = {{Id("DailyGlory"), 40}};
    m_server.Game.TakeOutcome(outcome);
    EXPECT_EQ(Quest("Daily", "DailyGlory").State, STATE_COMPLETE);
    const int before = Promised();
    // Eight days end both the premium week and the day of the quest.
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24 * 8));
    // Taken before Refresh renews the daily group. The renewal must not hand out the same reward
    // again, so exactly one more is kept.
    EXPECT_TRUE(Take(Id("DailyGlory")));
    Refresh();
    EXPECT_EQ(Promised(), before + 1);
}

TEST_F(PassAnswersTest, WhoTakesARandomCardIsToldWhichOneItIs) {
    Give(Currency::ID_BATTLE_PASS_POINT, 600);
    EXPECT_TRUE(TakeStep("Free4"));
    // A single step normally leaves nothing here, as the client shows its reward by itself. A
    // random card is kept, because the client cannot know which one was drawn.
    ASSERT_EQ(Promised(), 1);
    const auto& brings = *m_server.Kept.Find<KeptRewards>(m_player->AccountId)->Items[0].Brings;
    ASSERT_EQ(brings.ProductItems.Count(), 1);
    EXPECT_EQ(brings.ProductItems[0]->Amount, 5);
    // The drawn card stands in place of the random one, with the amount of 5 unchanged.
    EXPECT_FALSE(IsRandomCard(m_server.Game.Rules, *brings.ProductItems[0]));
}

}  // namespace
}  // namespace zarn::server
