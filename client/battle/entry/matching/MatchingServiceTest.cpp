#include "client/battle/entry/matching/MatchingService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/connector/testing/TestSession.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::view {
namespace {

using Cancellation = MatchingCancellationNotification;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

struct TestHosts : net::IPingHostsRepository {
    Task<bool> CheckPingsAsync() override {
        if (Answer) co_await Answer->Task();
        co_return true;
    }
    std::optional<TaskCompletionSource<>> Answer;  // they answer at once without it
};

struct NotedBattles : IGoToBattleConnector {
    void GoToBattle(GoToBattleInfo info, InitializationBattleType type, const List<Text>&) override {
        Log.push_back(fmt::format("{} {}", type, info.BattleId));
    }
    void GoToReplayBattle(GoToReplayInfo) override {}
    bool IsGoingToBattle() const override { return false; }
    std::vector<std::string> Log;
};

class MatchingServiceTest : public testing::Test, protected net::TestSession {
 protected:
    MatchingServiceTest() { m_reactor->Initialize(); }
    ~MatchingServiceTest() override {
        m_matching.Dispose();
        m_reactor->Dispose();
    }

    /// Up to where the client has the answer to its request.
    Task<> Match(int status = JoinToPvpAnswer::STATUS_CONFIRMED) {
        Server.Answer<JoinToPvpRequest>([=](JoinToPvpRequest&) {
            const auto answer = New<JoinToPvpAnswer>();
            answer->Status = status;
            return answer;
        });
        bool isAnswered = false;
        const Subscription answers = Client.Connection.Dispatcher().Subscribe<JoinToPvpAnswer>(
            [&](JoinToPvpAnswer&) { isAnswered = true; });
        Task<> matching = m_matching.MatchForBattleAsync(MatchingParams::CreatePvP(true, FactionEnum::LIGHT));
        EXPECT_TRUE(RunUntil([&] { return isAnswered; }));
        return matching;
    }

    const std::shared_ptr<NotedBattles> m_battles = std::make_shared<NotedBattles>();
    const std::shared_ptr<GoToBattleNotificationReactor> m_reactor =
        std::make_shared<GoToBattleNotificationReactor>(Messages, m_battles);
    const std::shared_ptr<MatchingStateModel> m_model = std::make_shared<MatchingStateModel>();
    const std::shared_ptr<TestHosts> m_hosts = std::make_shared<TestHosts>();
    MatchingService m_matching{{.Reactor = m_reactor,
                                .PingHosts = m_hosts,
                                .Model = m_model,
                                .Messages = Messages,
                                .Dialogs = Connector,
                                .RemoteParams = std::make_shared<ClientRemoteParams>()}};
};

TEST_F(MatchingServiceTest, TheCallLeadsIntoTheBattleAndASecondMatchingDoesNotDisturbIt) {
    const Task<> matching = Match();
    RunToEnd(m_matching.MatchForBattleAsync(MatchingParams::CreatePvPTeams()));
    EXPECT_THAT(Connector->Log, ElementsAre(EndsWith("MATCHING 1")));
    EXPECT_TRUE(m_model->IsOnMatching());

    const auto call = New<GoToBattleNotification>();
    call->HostAddresses = {New<HostAddress>("host", 1)};
    call->Description = New<BattleMissionDescription>("b1", nullptr);
    Server.Send(New<MatchingFinishedNotification>());
    Server.Send(call);
    RunToEnd(matching);
    EXPECT_THAT(m_battles->Log, ElementsAre("Pvp b1"));
    EXPECT_EQ(Connector->Log.size(), 1);
    EXPECT_FALSE(m_model->IsOnMatching());
}

TEST_F(MatchingServiceTest, ThePlayerIsToldWhyNoBattleComes) {
    RunToEnd(Match(JoinToPvpAnswer::STATUS_BATTLE_LOGIC_TOO_OLD));
    for (const int cause : {Cancellation::CANCEL_BY_LEADER, Cancellation::STATUS_SERVICE_UNAVAILABLE,
                            Cancellation::NO_FREE_SPACE_ON_BS_INSTANCE}) {
        const Task<> matching = Match();
        Server.Send(New<Cancellation>(cause));
        RunToEnd(matching);
    }
    EXPECT_THAT(Connector->Log,
                ElementsAre(EndsWith("MATCHING 4"), EndsWith("MATCHING 2"), EndsWith("MATCHING 7")));
    EXPECT_THAT(m_battles->Log, IsEmpty());
}

TEST_F(MatchingServiceTest, ThePlayersOwnCancellingEndsItWithoutAWord) {
    Server.Answer<CancelJoinToPvpRequest>(
        [](CancelJoinToPvpRequest&) { return New<CancelJoinToPvpAnswer>(); });
    const Task<> matching = Match();
    m_matching.CancelMatchingIfActive();
    RunToEnd(matching);
    EXPECT_THAT(Connector->Log, IsEmpty());
    EXPECT_FALSE(m_model->IsOnMatching());
}

TEST_F(MatchingServiceTest, WhoCancelsWhileTheHostsArePingedIsNeverAskedFor) {
    bool isServerAsked = false;
    Server.Answer<JoinToPvpRequest>([&](JoinToPvpRequest&) {
        isServerAsked = true;
        return New<JoinToPvpAnswer>();
    });
    m_hosts->Answer.emplace();
    const Task<> matching =
        m_matching.MatchForBattleAsync(MatchingParams::CreatePvP(true, FactionEnum::LIGHT));
    EXPECT_TRUE(m_model->IsOnMatching());
    m_matching.CancelPvPMatching();
    EXPECT_TRUE(matching.IsDone());
    m_hosts->Answer->TrySetResult();
    for (int i = 0; i < 20; ++i) RunFrame();
    EXPECT_FALSE(isServerAsked);
    EXPECT_THAT(Connector->Log, IsEmpty());
}

TEST_F(MatchingServiceTest, WhoGivesUpOnASilentServerWithdrawsTheRequest) {
    bool isWithdrawn = false;
    Server.Answer<JoinToPvpRequest>([](JoinToPvpRequest&) { return nullptr; });
    Server.Answer<CancelJoinToPvpRequest>([&](CancelJoinToPvpRequest&) {
        isWithdrawn = true;
        return New<CancelJoinToPvpAnswer>();
    });
    RunToEnd(m_matching.MatchForBattleAsync(MatchingParams::CreatePvP(true, FactionEnum::LIGHT)));
    EXPECT_TRUE(RunUntil([&] { return isWithdrawn; }));
}

}  // namespace
}  // namespace zarn::view
