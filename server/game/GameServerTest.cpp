#include "server/game/GameServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "platform/testing/FullDisk.h"
#include "platform/testing/TestFolder.h"
#include "server/game/History.h"
#include "server/game/Relations.h"
#include "server/game/Residents.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::server {
namespace {

constexpr int kGems = Currency::ID_HARD;

std::function<Ref<Message>(Player&)> whatHappens;
/// No feature answers this one, as it comes before the session: the tests say what it does.
const AnswerTo<LoginRequest> kAnswer([](Player& player, LoginRequest&) { return whatHappens(player); });

class GameServerTest : public testing::Test {
 protected:
    Ref<LoginAnswer> Ask(std::function<Ref<Message>(Player&)> answer) {
        whatHappens = std::move(answer);
        return m_player->Ask(New<LoginRequest>());
    }
    void ExpectCrowns(int amount) {
        EXPECT_EQ(m_player->Purse().Amount(kGems), amount);
        EXPECT_EQ(m_server.Kept.Balance(m_player->AccountId, fmt::format("Currency {}", kGems)), amount);
    }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(GameServerTest, TheAnswerComesBeforeTheNews) {
    EXPECT_TRUE(Ask([](Player& player) {
        EXPECT_TRUE(player.Purse().Grant(kGems, 50, "test"));
        return New<LoginAnswer>();
    }));
    const auto balance = m_player->Next<SetAccountBalance>();
    ASSERT_TRUE(balance);
    EXPECT_EQ(balance->Currency[m_server.Game.Rules.Find<Currency>(kGems)], 50);
    EXPECT_TRUE(m_player->Inbox.empty());
}

TEST_F(GameServerTest, AFailedRequestIsRefusedAndLeavesNothing) {
    const auto answer = Ask([](Player& player) -> Ref<Message> {
        player.Purse().Grant(kGems, 50, "test");
        player.Account().Name = "Nobody";
        throw InvalidOperationException("The second half fails");
    });
    ASSERT_TRUE(answer);
    EXPECT_FALSE(answer->Confirm());
    EXPECT_TRUE(m_player->Inbox.empty());
    EXPECT_NE(m_server.Game.Accounts.Get(m_player->AccountId).Name, "Nobody");
    ExpectCrowns(0);
}

TEST_F(GameServerTest, NothingIsGivenTwiceAndNobodySpendsWhatHeDoesNotHave) {
    m_server.Game.Step([&] {
        EXPECT_TRUE(m_player->Purse().Grant(kGems, 50, "chest"));
        EXPECT_FALSE(m_player->Purse().Grant(kGems, 50, "chest"));
        EXPECT_FALSE(m_player->Purse().Pay(kGems, 51, "card"));
        EXPECT_TRUE(m_player->Purse().Pay(kGems, 20, "card"));
        EXPECT_FALSE(
            m_player->Purse().Pay(Products({New<ProductItem>(ProductItemTypeEnum::CURRENCY, kGems, 20),
                                            New<ProductItem>(ProductItemTypeEnum::CURRENCY, kGems, 20)}),
                                  "card"));
    });
    ExpectCrowns(30);
}

TEST_F(GameServerTest, TheCalendarCatchesUpWithTheSleepOfTheMachineOnce) {
    Calendar& calendar = m_server.Game.Calendar;
    const DateTime evening = calendar.Now();
    for (const int slept : {9, 9, 10}) {
        calendar.CatchUpWithSleep(std::chrono::hours(slept));
        EXPECT_EQ(calendar.Now() - evening, std::chrono::hours(slept));
    }
}

TEST_F(GameServerTest, WhatABattleHasBroughtWaitsForRoomOnTheDisk) {
    const TestFolder folder;
    TestServer server(nullptr, folder.Path / "servers.db");
    server.Game.PingInterval = Milliseconds(0);
    const std::shared_ptr<DirectPlayer> player = server.Enter();
    const Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", true);
    const auto count = [&] {
        const auto* const history = server.Kept.Find<KeptHistory>(player->AccountId);
        const auto* const rewards = server.Kept.Find<KeptRewards>(player->AccountId);
        return std::pair(history ? history->Battles.size() : 0, rewards ? rewards->Items.size() : 0);
    };
    {
        const FullDisk disk(1000);
        server.Game.TakeOutcome(outcome);
        server.Game.Advance();
        EXPECT_EQ(count(), std::pair(0zu, 0zu));
    }
    for (int i = 0; i < 2; ++i) {
        server.Game.Advance();
        EXPECT_EQ(count(), std::pair(1zu, 2zu)) << "the result and the first chest";
    }
}

TEST_F(GameServerTest, ABattleThatMeasuresTheDeviceCountsForNothing) {
    m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "crowd", /*stars=*/1));
    EXPECT_TRUE(m_player->Inbox.empty()) << m_player->Inbox.front()->ToString();
}

/// What is due stays due, many times a second.
TEST_F(GameServerTest, AFullDiskDoesNotFillTheLog) {
    const TestFolder folder;
    TestServer server(nullptr, folder.Path / "servers.db");
    const std::shared_ptr<DirectPlayer> player = server.Enter();
    server.Game.Step([&] {
        ChangeRelation(server.Game, player->AccountId, Residents(server.Game).front(),
                       FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST);
    });
    server.Game.Calendar.MoveOn(std::chrono::hours(1));
    m_log.Entries.clear();
    const FullDisk disk(1000);
    for (int i = 0; i < 100; ++i) server.Game.Advance();
    EXPECT_THAT(m_log.Entries, testing::SizeIs(1));
}

/// Nothing closes the line of a phone that has no signal.
TEST_F(GameServerTest, WhoAnswersNoPingsHasLostHisLine) {
    const Subscription clock([] { clockIsAhead = Milliseconds(0); });
    m_server.Game.PingInterval = std::chrono::seconds(10);
    const auto answering = m_server.Enter();
    Connection first{net::Descriptor()}, second{net::Descriptor()};
    LoginAnswer welcome;
    m_player->Attach(first, LoginRequest(), welcome);
    answering->Attach(second, LoginRequest(), welcome);
    const auto pass = [&](Milliseconds time) {
        clockIsAhead = clockIsAhead.load() + time;
        m_server.Game.Advance();
        answering->Accept(Ping());
    };
    pass(std::chrono::hours(1));  // the servers have stood still
    for (const bool isLost : {false, false, true}) {
        pass(std::chrono::seconds(10));
        EXPECT_EQ(m_player->IsCut(), isLost);
    }
    EXPECT_TRUE(answering->IsConnected());
    answering->Detach(second);
}

TEST_F(GameServerTest, AnUnansweredRequestIsRefusedAtOnce) {
    const auto answer = m_player->Ask(New<UniversalDebugRequest>());
    ASSERT_TRUE(answer);
    EXPECT_FALSE(answer->Confirm());
}

TEST_F(GameServerTest, APromisedRewardIsCreditedOnceWhenItHasBeenSeen) {
    const auto promise = [&](std::string reason) {
        PendingReward reward{.Type = ReactiveRewardTypes::COMMAND_REWARD, .Reason = std::move(reason)};
        reward.Brings = New<Products>(List{New<ProductItem>(ProductItemTypeEnum::CURRENCY, kGems, 10)});
        reward.Content = New<CommonRewardNotification>(New<ReactiveRewardTypes>(), reward.Brings);
        m_server.Game.Step([&] { Promise(m_server.Game, m_player->AccountId, reward); });
    };
    promise("first");
    promise("second");
    const Ref<ReactiveRewardItem> first = m_player->Next<NewReactiveRewardItems>()->Items[0];
    m_player->Inbox.clear();
    EXPECT_TRUE(m_player->Ask(New<ReactiveRewardInfoRequest>(first))->Confirm());
    EXPECT_TRUE(m_player->Next<CommonRewardNotification>()) << "the content comes behind the answer";
    ExpectCrowns(0);
    for (int time = 0; time < 2; ++time) {
        const auto given = m_player->Ask(New<ReactiveRewardGiveRequest>(first));
        EXPECT_TRUE(given->Confirm());
        EXPECT_EQ(given->NextReactiveRewardItems.Count(), 1);
        m_player->Inbox.clear();
        ExpectCrowns(10);
    }
    EXPECT_FALSE(
        m_player->Ask(New<ReactiveRewardGiveRequest>(New<ReactiveRewardItem>(99, nullptr, DateTime())))
            ->Confirm());

    m_server.Game.BeginMainScene(*m_player);
    const auto announced = m_player->Heard<NewReactiveRewardItems>();
    ASSERT_TRUE(announced);
    for (int time = 0; time < 3; ++time) m_player->Ask(New<ReactiveRewardInfoRequest>(announced->Items[0]));
    m_player->Inbox.clear();
    m_server.Game.BeginMainScene(*m_player);
    ExpectCrowns(20);
    EXPECT_FALSE(m_player->Heard<NewReactiveRewardItems>()) << "its window keeps failing";

    for (int i = 0; i < 110; ++i) promise(fmt::format("unseen {}", i));
    ExpectCrowns(120);  // who never looks has the oldest ones unseen
}

TEST_F(GameServerTest, NewsWaitForAMainScene) {
    m_player->IsInMainScene = false;
    m_server.Game.Step([&] { m_player->Purse().Grant(kGems, 1, "test"); });
    m_player->TellIfThere(New<CurrencyLimitNotification>(kGems));
    EXPECT_TRUE(m_player->Inbox.empty());
    m_server.Game.BeginMainScene(*m_player);
    EXPECT_TRUE(m_player->Next<SetAccountBalance>());
    EXPECT_FALSE(m_player->Next<CurrencyLimitNotification>());
}

}  // namespace
}  // namespace zarn::server
