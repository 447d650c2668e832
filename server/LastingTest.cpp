// What players have, whatever happens to the servers and whoever else wants it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/prctl.h>

#include <csignal>
#include <fstream>
#include <nlohmann/json.hpp>

#include "core/logging/Sinks.h"
#include "platform/testing/Patience.h"
#include "platform/testing/SecondProcess.h"
#include "platform/testing/TestFolder.h"
#include "server/content/Content.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"
#include "server/game/Rewards.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/clans/ClanEditMessages.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/SessionMessages.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using testing::SizeIs;

/// Of the process whose servers end at a purchase: "before" or "after" they have kept it.
constexpr const char* kMomentVariable = "ZARN_SERVERS_END";

TEST(AsServers, EndAtAPurchase) {
    const char* const moment = std::getenv(kMomentVariable);
    if (!moment) GTEST_SKIP() << "LastingTest starts it";
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    const TestFolder folder;  // that of the test
    const auto endIf = [moment](std::string_view now) {
        if (moment == now) kill(getpid(), SIGKILL);
    };
    const StandIn servers(
        {.Folder = folder.Path, .Interference = {.OnMessage = [&](Connection& connection, Message& message) {
                                    if (!As<PurchaseRequest>(message)) return false;
                                    Player& player = static_cast<Player&>(*connection.Named);
                                    player.Server.Kept.Step([&] {
                                        (*FindAnswer(message))(player, message);
                                        endIf("before");
                                    });
                                    endIf("after");
                                    return true;
                                }}});
    std::this_thread::sleep_for(kTestPatience);
}

class LastingTest : public testing::Test {
 protected:
    LastingTest() { SetConsoleLevel(DebugLevel::Warning); }

    void Start() {
        m_servers.reset();
        m_servers.emplace(StandIn::Options{.Folder = m_folder.Path, .WaitForOpponent = 0s});
    }
    Ref<Account> LogIn(PlainClient& client) {
        EXPECT_EQ(client.LogIn(), 0);
        return client.Main.Ask<OnlineProfileAnswer>(New<OnlineProfileRequest>())->UserConfiguration->Account;
    }
    void Give(int accountId, int currency, int amount) {
        m_servers->Within(
            [&](GameServer& server) { server.PurseOf(accountId).Grant(currency, amount, "gift"); });
    }

    /// Of the servers in the other process.
    int AwaitPort() const {
        const auto end = std::chrono::steady_clock::now() + kTestPatience;
        int port = 0;
        while (!(std::ifstream(m_folder.Path / "ports") >> port) && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(10ms);
        return port;
    }

    const TestFolder m_folder;
    std::optional<StandIn> m_servers;
};

TEST_F(LastingTest, WhatWasPaidComesOnceThoughTheServersAreKilledMeanwhile) {
    const auto purchase = New<PurchaseRequest>();
    purchase->GoodsId = Content::Standard().IdOf<Goods>("HandfulOfGems");
    for (const std::string moment : {"before", "after"}) {
        SCOPED_TRACE(moment);
        const nlohmann::json order{{"orderId", moment}, {"productId", "gems_100"}};
        purchase->Receipt = nlohmann::json{{"json", order.dump()}, {"signature", "simulated"}}.dump();

        m_servers.reset();
        remove(m_folder.Path / "ports");
        SecondProcess process({"--gtest_filter=AsServers.*"}, {kMomentVariable + ("=" + moment)});
        PlainClient buyer(fmt::format("http://127.0.0.1:{}", AwaitPort()));
        const int id = LogIn(buyer)->Id;
        EXPECT_ANY_THROW(buyer.Main.Ask<PurchaseAnswer>(purchase));
        EXPECT_TRUE(WIFSIGNALED(process.Join()));

        Start();
        PlainClient again(*m_servers);
        again.Token = buyer.Token;
        EXPECT_EQ(LogIn(again)->Id, id);
        const auto repeat = [&] { return again.Main.Ask<PurchaseAnswer>(purchase)->Status; };
        EXPECT_EQ(repeat(), moment == "before" ? int{PurchaseAnswer::STATUS_CONFIRMED}
                                               : PurchaseAnswer::STATUS_KNOWN_PURCHASE);
        EXPECT_EQ(repeat(), PurchaseAnswer::STATUS_KNOWN_PURCHASE);
        m_servers->Within([&](GameServer& server) {
            const auto* const rewards = server.Kept.Find<KeptRewards>(id);
            ASSERT_TRUE(rewards);
            EXPECT_THAT(rewards->Items, SizeIs(1));
        });
    }
}

TEST_F(LastingTest, OneOfTwoPlayersGetsTheLastPlaceOfAClan) {
    Start();
    PlainClient leader(*m_servers), one(*m_servers), other(*m_servers);
    const int leaderId = LogIn(leader)->Id;
    Give(leaderId, Currency::ID_HARD, 100);
    const auto found = New<ClanCreateRequest>();
    found->Name = "Full house";
    found->MinJoinDivision = 1;
    found->LocaleEngineEnum = LocaleEngineEnum::English;
    found->ClanIcon = New<ClanIcon>();
    found->ClanIcon->BackgroundId = found->ClanIcon->IconId = 2;
    ASSERT_EQ(leader.Main.Ask<ClanCreateAnswer>(found)->Status, 0);

    std::vector<int> callers;
    const auto call = New<ClanCallRequest>();
    m_servers->Within([&](GameServer& server) {
        Clan clan = *Clan::Of(server, leaderId);
        call->ClanId = clan.Id();
        const int places = clan.SettingsInfo()->MaxParticipantsNumber;
        while (std::ssize(clan.Kept().Members) < places - 1) clan.Add(server.Accounts.Register().Id);
    });
    for (PlainClient* const client : {&one, &other}) {
        callers.push_back(LogIn(*client)->Id);
        EXPECT_EQ(client->Main.Ask<ClanCallAnswer>(call)->Status, 0);
    }
    for (const int id : callers) {
        const auto approve = New<ClanApproveIncomingCallRequest>();
        approve->AccountId = id;
        leader.Main.Send(approve);
    }
    using Answer = ClanApproveIncomingCallAnswer;
    EXPECT_EQ(leader.Main.Await<Answer>()->Status, 0);
    EXPECT_EQ(leader.Main.Await<Answer>()->Status, Answer::STATUS_CLAN_IS_FULL);
    m_servers->Within([&](GameServer& server) {
        EXPECT_TRUE(Clan(server, call->ClanId).IsFull());
        EXPECT_TRUE(Clan::Of(server, callers[0]));
        EXPECT_FALSE(Clan::Of(server, callers[1]));
    });
}

TEST_F(LastingTest, NewsWaitForWhoeverIsInABattle) {
    Start();
    PlainClient player(*m_servers);
    const int id = LogIn(player)->Id;
    player.AskForDuel();
    ASSERT_EQ(player.Enter(*player.Main.Await<GoToBattleNotification>()), 0);
    player.Main.Cut();
    Give(id, Currency::ID_HARD, 100);

    player.Reconnect();
    const auto back = New<ReturnFromBattleRequest>();
    back->SessionId = player.SessionId;
    EXPECT_TRUE(player.Main.Ask<ReturnFromBattleAnswer>(back)->Confirm());
    for (bool isTold = false; !isTold;) {  // it throws where nothing comes
        isTold = std::ranges::any_of(player.Main.Await<SetAccountBalance>()->Currency, [](const auto& entry) {
            return entry.first->Id == Currency::ID_HARD && entry.second == 100;
        });
    }
}

TEST_F(LastingTest, ASeasonMayEndWhileTheServersAreOff) {
    Start();
    PlainClient player(*m_servers);
    const int id = LogIn(player)->Id;
    Give(id, Currency::ID_BATTLE_PASS_POINT, 120);
    Start();
    m_servers->Within([](GameServer& server) { server.Calendar.MoveOn(24h * 28); });

    PlainClient again(*m_servers);
    again.Token = player.Token;
    const Ref<Account> account = LogIn(again);
    const auto season = account->Quests->PrizeScaleById[Content::Standard().IdOf<PrizeScaleType>("Season")];
    m_servers->Within([&](GameServer& server) {
        EXPECT_LE(season->StartDate, server.Calendar.Now());
        EXPECT_GT(season->StartDate + Calendar::kDay * season->ScaleType->RefreshInterval,
                  server.Calendar.Now());
        EXPECT_EQ(server.PurseOf(id).Amount(Currency::ID_BATTLE_PASS_POINT), 0);
    });
}

}  // namespace
}  // namespace zarn::server
