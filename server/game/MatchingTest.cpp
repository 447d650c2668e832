#include "server/game/Matching.h"

#include <gtest/gtest.h>

#include "core/logging/Sinks.h"
#include "platform/testing/Patience.h"
#include "platform/testing/SettingOr.h"
#include "platform/testing/TestFolder.h"
#include "server/game/GameServer.h"
#include "server/testing/PlainClient.h"
#include "shared/battle/commands/BattleFlowCommands.h"
#include "shared/protocol/missions/MapDescription.h"

// How many battles are watched of two players whom somebody lets wait: BATTLES=1000.
namespace zarn::server {
namespace {

using namespace std::chrono_literals;

class MatchingTest : public testing::Test {
 protected:
    MatchingTest() { SetConsoleLevel(DebugLevel::Warning); }

    void LetWait(Milliseconds forOpponent) {
        m_servers.Within([=](GameServer& server) { server.Matching.WaitForOpponent = forOpponent; });
    }

    TestFolder m_folder;
    StandIn m_servers{{.Folder = m_folder.Path, .WaitForOpponent = 1s, .TickLength = 20ms}};
};

/// Looks for duels, and gives each of them up once it has begun.
class Fighter {
 public:
    explicit Fighter(const StandIn& servers) : m_client(servers) { m_client.LogIn(); }

    void AskForDuel() { m_client.AskForDuel(); }
    /// The id of the battle to which he is called.
    std::string AwaitCall() {
        return m_client.Main.Await<GoToBattleNotification>()->Description->BattleId.Str();
    }
    void Fight() {
        constexpr int kLongAfterItsEnd = 1000;
        AskForDuel();
        const auto call = m_client.Main.Await<GoToBattleNotification>();
        const bool hasBegun = m_client.Enter(*call) == 0 && m_client.Load();
        ++(hasBegun ? Begun : CalledOff);
        if (!hasBegun) return;
        m_client.InBattle->Send(New<AICommSurrender>(0, m_client.SideId));
        while (!m_client.PlayNext()) {
            if (m_client.Playing->Tick() > kLongAfterItsEnd)
                throw TimeoutException("A battle goes on though one of two has given up");
        }
    }
    void FightOn(std::stop_token stop) {
        try {
            while (!stop.stop_requested()) Fight();
        } catch (const std::exception& failure) {
            ADD_FAILURE() << failure.what();
        }
    }

    std::atomic<int> Begun = 0, CalledOff = 0;

 private:
    PlainClient m_client;
};

TEST_F(MatchingTest, ANewcomerMeetsARegularBeforeEachGetsABot) {
    Fighter regular(m_servers), newcomer(m_servers);
    regular.Fight();
    LetWait(1h);  // until both are there
    regular.AskForDuel();
    newcomer.AskForDuel();
    LetWait(0s);
    EXPECT_EQ(regular.AwaitCall(), newcomer.AwaitCall());
}

TEST_F(MatchingTest, WhoNeverComesToHisBattlesHardlyDisturbsOthers) {
    const int watched = SettingOr("BATTLES", 12);
    Fighter one(m_servers), other(m_servers);
    for (const bool isKnown : {false, true}) {
        SCOPED_TRACE(isKnown ? "somebody who came before" : "a new account each time");
        one.Begun = other.Begun = one.CalledOff = other.CalledOff = 0;
        {
            const std::jthread first(std::bind_front(&Fighter::FightOn, &one)),
                second(std::bind_front(&Fighter::FightOn, &other));
            std::optional<Fighter> absentee(m_servers);
            if (isKnown) absentee->Fight();
            while ((one.Begun == 0 || other.Begun == 0) && !HasFailure()) std::this_thread::sleep_for(10ms);
            while (one.Begun + other.Begun + one.CalledOff + other.CalledOff < watched && !HasFailure()) {
                if (!isKnown) absentee.emplace(m_servers);
                absentee->AskForDuel();
                std::this_thread::sleep_for(10ms);
            }
        }
        fmt::print("{} and {} battles, {} and {} called off\n", one.Begun.load(), other.Begun.load(),
                   one.CalledOff.load(), other.CalledOff.load());
        EXPECT_LE(one.CalledOff + other.CalledOff, isKnown ? 1 : 0);
    }
}

}  // namespace
}  // namespace zarn::server
