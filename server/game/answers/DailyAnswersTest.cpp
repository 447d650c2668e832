#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/battle/Outcome.h"
#include "server/game/Quests.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::server {
namespace {

using enum EntranceEnum;

class DailyAnswersTest : public testing::Test {
 protected:
    DailyAnswersTest() { Fight(); }

    void Fight() {
        Outcome outcome{.BattleId = "", .AccountId = m_player->AccountId, .Faction = FactionEnum::LIGHT};
        outcome.Mission = m_server.Game.Rules.Find<MissionDescription>(
            m_server.Game.Rules.IdOf<MissionDescription>("duel"));
        m_server.Game.TakeOutcome(outcome);
    }
    template <class Request>
    int Ask(const Ref<Request>& request) {
        m_player->Inbox.clear();
        return m_player->Ask(request)->Status;
    }
    int Take(EntranceEnum calendar) {
        const auto request = New<EntranceRewardTakeRequest>();
        request->EntranceEnum = calendar;
        return Ask(request);
    }
    template <class Request>
    int AskFor(int day) {
        const auto request = New<Request>();
        request->Day = day;
        return Ask(request);
    }
    int Buy(int day) { return AskFor<EntranceRewardBuyRequest>(day); }
    int TakeBox(int day) { return AskFor<EntranceRewardTakeBoxRequest>(day); }
    int Watch(AdsType type, int day) {
        const auto request = New<AdsShownRequest>();
        request->AdsType = type;
        request->ObjectId = day;
        return Ask(request);
    }
    void BeginNextDay() {
        m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
        EXPECT_EQ(Ask(New<EntranceUpdateRequest>()), 0);
    }
    void FinishFirstCalendar() {
        while (State().AccountEntrance14) {
            EXPECT_EQ(Take(ENTRANCE_7), 0);
            BeginNextDay();
        }
    }
    const AccountEntrance& State() {
        return *m_server.Game.Accounts.Get(m_player->AccountId).AccountEntrance;
    }
    const AccountEntrance30& Month() { return *State().AccountEntrance30; }
    int Gems() { return m_player->Purse().Amount(Currency::ID_HARD); }
    int Crowns() { return m_player->Purse().Amount(Currency::ID_SOFT); }

    TestLog m_log;
    TestServer m_server;
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(DailyAnswersTest, TheFirstBattleBringsTheCalendarsAndTheFirstOneWaitsForThePlayer) {
    const auto news = m_player->Heard<SetAccountEntrance>();
    ASSERT_TRUE(news);
    EXPECT_FALSE(news->AccountEntrance30) << "one calendar at a time";
    EXPECT_EQ(Take(ENTRANCE_30), EntranceRewardTakeAnswer::STATUS_INVALID_ITEM);
    EXPECT_GT(news->UpdateDate, m_server.Game.Calendar.Now());
    for (int day = 0; day < 7; ++day) {
        EXPECT_EQ(State().AccountEntrance14->Day, day);
        EXPECT_EQ(Take(ENTRANCE_14), EntranceRewardTakeAnswer::STATUS_INVALID_ITEM);
        EXPECT_EQ(Take(ENTRANCE_7), 0);
        EXPECT_EQ(Take(ENTRANCE_7), EntranceRewardTakeAnswer::STATUS_ITEM_TAKEN_ALREADY);
        EXPECT_EQ(Ask(New<EntranceUpdateRequest>()),
                  EntranceUpdateAnswer::STATUS_ATTEMPT_TO_UPDATE_NOT_IN_TIME);
        BeginNextDay();
        if (day == 2) BeginNextDay();  // without a look at the game
        if (day == 3) Fight();
    }
    EXPECT_FALSE(State().AccountEntrance14);
    EXPECT_EQ(Month().Day, 0);
}

TEST_F(DailyAnswersTest, WhoPlaysOnOverMidnightIsToldWhatALogonWouldTell) {
    m_server.Game.Step([&] {
        AdvanceQuests(m_server.Game, m_player->AccountId, {QuestConditionEnum::WIN_BATTLE, 0, 1, {}});
    });
    BeginNextDay();
    const auto news = m_player->Heard<OpenQuestsAndOffersNotification>();
    ASSERT_TRUE(news);
    EXPECT_GT(news->Sales->DailyDt, m_server.Game.Calendar.Now());
    const auto& daily = news->QuestGroupsById[m_server.Game.Rules.IdOf<QuestGroupType>("Daily")];
    EXPECT_EQ(daily->StartDate, m_server.Game.Calendar.Today());
    for (const Ref<AccountQuest>& quest : daily->Quests) EXPECT_EQ(quest->Amount, 0);
}

TEST_F(DailyAnswersTest, WhoHasNotFoughtYetHasANewDayToo) {
    const auto newcomer = m_server.Enter();
    EXPECT_FALSE(newcomer->Ask(New<NextDayRequest>())->Confirm()) << "it has only just begun";
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    newcomer->Inbox.clear();
    EXPECT_TRUE(newcomer->Ask(New<NextDayRequest>())->Confirm());
    EXPECT_TRUE(newcomer->Heard<OpenQuestsAndOffersNotification>());
    EXPECT_FALSE(m_server.Game.Accounts.Get(newcomer->AccountId).AccountEntrance->AccountEntrance30);
}

TEST_F(DailyAnswersTest, AMissedDayIsBoughtOrWatchedForButDoesNotCountForTheBoxes) {
    FinishFirstCalendar();
    const int crowns = Crowns();
    EXPECT_EQ(Take(ENTRANCE_30), 0);
    EXPECT_GT(Crowns(), crowns);
    for (int day = 0; day < 3; ++day) BeginNextDay();

    m_server.Game.Step([&] { m_player->Purse().Pay(Currency::ID_HARD, Gems(), "test"); });
    EXPECT_EQ(Buy(1), EntranceRewardBuyAnswer::STATUS_NOT_ENOUGH_MONEY);
    m_server.Game.Step([&] { m_player->Purse().Grant(Currency::ID_HARD, 100, "test"); });
    for (const int day : {-1, 0, 3, 4, 40}) EXPECT_NE(Buy(day), 0) << day;
    EXPECT_EQ(Buy(1), 0);
    EXPECT_EQ(Gems(), 100 - Month().PurchaseItemPrice);
    EXPECT_NE(Buy(1), 0);

    using enum AdsType;
    for (const int day : {-1, 0, 1, 3, 4, 40}) EXPECT_NE(Watch(ENTRANCE_DAILY_REWARD_BUYOUT, day), 0) << day;
    EXPECT_NE(Watch(ENTRANCE_DAILY_REWARD, 3), 0) << "today's reward comes first";
    EXPECT_EQ(Watch(ENTRANCE_DAILY_REWARD_BUYOUT, 2), 0);
    EXPECT_EQ(Take(ENTRANCE_30), 0);
    EXPECT_NE(Watch(ENTRANCE_DAILY_REWARD, 2), 0);
    EXPECT_EQ(Watch(ENTRANCE_DAILY_REWARD, 3), 0);
    EXPECT_NE(Watch(ENTRANCE_DAILY_REWARD, 3), 0);
    EXPECT_EQ(Month().ItemTaken, 0b1001);
    EXPECT_EQ(Month().ItemBought, 0b0110);

    BeginNextDay();
    BeginNextDay();
    EXPECT_EQ(Watch(ENTRANCE_DAILY_REWARD_BUYOUT, 4), 0) << "one a day";
}

TEST_F(DailyAnswersTest, NoMissedDayIsSoldForWhatItBrings) {
    const Content& rules = m_server.Game.Rules;
    for (const Ref<EntranceReward>& reward : rules.All<EntranceReward>()) {
        if (reward->EntranceEnum != ENTRANCE_30) continue;
        for (const Ref<UniversalRewardItem>& inLeague : rules.All<UniversalRewardItem>()) {
            if (inLeague->RewardId != reward->UniversalReward->Id) continue;
            for (const Ref<ProductItem>& item : inLeague->Products->ProductItems)
                EXPECT_FALSE(item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == Currency::ID_HARD)
                    << "day " << reward->Day;
        }
    }
}

TEST_F(DailyAnswersTest, AnAdvertThatWasWatchedOverMidnightCountsForTheOldDay) {
    FinishFirstCalendar();
    EXPECT_EQ(Take(ENTRANCE_30), 0);
    m_server.Game.Calendar.MoveOn(std::chrono::hours(24));
    const int crowns = Crowns();
    EXPECT_EQ(Watch(AdsType::ENTRANCE_DAILY_REWARD, 0), 0);
    EXPECT_GT(Crowns(), crowns);
    EXPECT_EQ(Month().Day, 1);
    EXPECT_EQ(Take(ENTRANCE_30), 0);
    EXPECT_EQ(Watch(AdsType::ENTRANCE_DAILY_REWARD, 1), 0) << "the new day has one of its own";
}

TEST_F(DailyAnswersTest, BoxesComeInTheirOrderAndAfterThirtyDaysAllBeginsAnew) {
    FinishFirstCalendar();
    std::vector<int> boxes;
    for (const auto& reward : m_server.Game.Rules.All<EntranceReward>()) {
        if (reward->EntranceEnum == Month().EntranceEnum) boxes.push_back(reward->Day);
    }
    ASSERT_EQ(boxes.size(), 4u) << "the window has four places";
    ASSERT_TRUE(std::ranges::is_sorted(boxes));
    for (int day = 0; day < 30; ++day) {
        EXPECT_EQ(Take(ENTRANCE_30), 0);
        const bool isReady = day + 1 >= boxes[1];
        if (!isReady) EXPECT_NE(TakeBox(boxes[1]), 0);
        if (day + 1 == boxes[1]) {
            EXPECT_EQ(TakeBox(boxes[1]), EntranceRewardTakeBoxAnswer::STATUS_BOX_NOT_READY)
                << "the first one waits";
            EXPECT_EQ(TakeBox(boxes[0]), 0);
            EXPECT_EQ(TakeBox(boxes[0]), EntranceRewardTakeBoxAnswer::STATUS_BOX_TAKEN_ALREADY);
            EXPECT_EQ(TakeBox(boxes[1]), 0);
        }
        if (day < 29) BeginNextDay();
    }
    EXPECT_EQ(TakeBox(boxes[2] - 1), EntranceRewardTakeBoxAnswer::STATUS_BOX_NOT_READY);
    EXPECT_EQ(TakeBox(boxes[2]), 0);
    EXPECT_EQ(TakeBox(boxes[3]), 0);
    BeginNextDay();
    EXPECT_EQ(Month().Day, 0);
    EXPECT_EQ(Month().ItemTaken, 0);
    EXPECT_EQ(Month().BoxesTaken, 0);
    EXPECT_EQ(Take(ENTRANCE_30), 0) << "the reward of another first day";
}

}  // namespace
}  // namespace zarn::server
