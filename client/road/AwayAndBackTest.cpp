#include <set>

#include "client/app/config/ClientContext.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/meta/MainInstaller.h"
#include "client/road/testing/WaysTest.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/testing/SettingOr.h"
#include "server/game/Attendance.h"
#include "server/game/GameServer.h"
#include "server/testing/PlainClient.h"
#include "shared/protocol/missions/MapDescription.h"

// A player minimises the window, loses the line or starts the game again, on the way into it, into a battle
// or back, while somebody else waits for him. In the end both are in the battle, or both in the main scene
// and free to go on, and nothing that the player was told is untrue.
//
// This lets everything happen at all steps of those ways, or at all from the twentieth on:
//
//     TROUBLES=999 build/test/client_road_tests --gtest_filter=AwayAndBackTest.*
//     TROUBLES=999 FIRST_TROUBLE=20 build/test/client_road_tests --gtest_filter=AwayAndBackTest.*

namespace zarn {
namespace {

using namespace std::chrono_literals;
using Context = view::ClientBattleContext;
using Ids = LocalizationStringIds;

ENUM(Trouble, Glance, Minute, Midnight, CutLine, LateAnswer, Restart)

/// Somebody else, who searches for a duel, fights it to its end, and searches again.
class Opponent {
 public:
    explicit Opponent(const std::string& servers) : m_playing([=, this] { Play(servers); }) {}
    /// The servers have to end before.
    ~Opponent() {
        m_isOver = true;
        m_playing.join();
    }

    /// Empty while he is in none.
    std::string Battle() const {
        const std::scoped_lock lock(m_lock);
        return m_battle;
    }
    /// One of his sessions.
    bool Has(const std::string& sessionId) const {
        const std::scoped_lock lock(m_lock);
        return m_sessions.contains(sessionId);
    }

 private:
    void Enter(const std::string& battle) {
        const std::scoped_lock lock(m_lock);
        m_battle = battle;
    }
    void AddSession(const std::string& id) {
        const std::scoped_lock lock(m_lock);
        m_sessions.insert(id);
    }

    void Play(const std::string& servers) {
        while (!m_isOver) {
            try {
                FightOn(servers);
            } catch (const std::exception&) {  // his line has ended, and he logs in anew
                Enter("");
                std::this_thread::sleep_for(100ms);
            }
        }
    }
    void FightOn(const std::string& servers) {
        server::PlainClient client(servers);
        AddSession(client.SessionId);
        client.Token = m_token;  // new accounts meet only each other
        client.LogIn();
        m_token = client.Token;
        for (;;) {
            client.AskForDuel();
            const auto call = client.Main.Await<GoToBattleNotification>();
            Enter(call->Description->BattleId.Str());
            if (client.Enter(*call) == 0) {
                AddSession(client.BattleSessionId);
                if (client.Load()) {
                    while (!client.PlayNext()) {
                    }
                }
            }
            Enter("");
        }
    }

    std::atomic<bool> m_isOver = false;
    mutable std::mutex m_lock;
    std::string m_battle, m_token;
    std::set<std::string> m_sessions;
    std::thread m_playing;
};

class AwayAndBackTest : public WaysTest {
 protected:
    AwayAndBackTest() : WaysTest(1h) {}
    ~AwayAndBackTest() override { Servers.reset(); }

    void Start() {
        m_opponent.emplace(Servers->Address());
        StartAtMainScreen();
    }

    /// For the player and for the servers.
    void LetTimePass(Seconds time) {
        constexpr auto kStep = 500ms;
        for (Seconds passed(0); passed < time; passed += kStep) {
            server::clockIsAhead = server::clockIsAhead.load() + kStep;
            Skip(kStep);
            RunFor(10ms);
        }
    }
    void Minimise(Seconds time) {
        Client->Application.SetPaused(true);
        LetTimePass(time);
        Client->Application.SetPaused(false);
    }

    /// Who has stayed away from a battle would meet only bots for a while, and then only newcomers.
    void LetBothMeetAgain() {
        Expect("end of the time with bots", [this] {
            bool mayMeet = false;
            Servers->Within([&](server::GameServer& server) {
                const auto isAlone = [&](int id) {
                    return server::CompanyFor(server, id) == server::Company::Bots;
                };
                std::vector<int> players = server.Accounts.All();
                std::erase_if(players, [&](int id) { return server.Accounts.IsResident(id); });
                mayMeet = std::ranges::none_of(players, isAlone);
                for (const int id : players) NoteAttendance(server, id, /*hasCome=*/true);
            });
            if (!mayMeet) MoveOn(10min);
            return mayMeet;
        });
    }

    /// So that midnight comes while he is away.
    void MoveToEvening() {
        Servers->Within([](server::GameServer& server) {
            const TimeSpan left = server.Calendar.Tomorrow() - server.Calendar.Now();
            server.Calendar.MoveOn(std::chrono::duration_cast<server::Milliseconds>(left) - 60s);
        });
        StartClient(&InstallMainScene);
        PressOnUntil("main screen in the evening", std::nullopt, [this] { return IsMainScreenFree(); });
    }
    Seconds UntilMidnight() {
        Seconds left;
        Servers->Within(
            [&](server::GameServer& server) { left = server.Calendar.Tomorrow() - server.Calendar.Now(); });
        return std::min(left, Seconds(60));
    }

    void CutLine() {
        Interfere({.OnMessage = [this, isCut = std::make_shared<std::atomic<bool>>()](
                                    server::Connection& connection, Message&) {
            if (!connection.Named || m_opponent->Has(connection.Named->Id) || isCut->exchange(true))
                return false;
            connection.Cut();
            return true;
        }});
        RunFor(1s);
    }

    void Befall(Trouble trouble) {
        switch (trouble) {
            case Trouble::Glance:
                return Minimise(1s);
            case Trouble::Minute:
                return Minimise(60s);
            case Trouble::Midnight:
                return Minimise(UntilMidnight() + 45s);
            case Trouble::CutLine:
                return CutLine();
            case Trouble::LateAnswer:
                return Servers->Within([this](server::GameServer&) { LetTimePass(12s); });
            case Trouble::Restart:
                return StartClient(&InstallMainScene);
        }
    }

    bool PressOn(std::optional<Way> way) override {
        // Nothing of that is true where only the player was away.
        for (const Ids untrue : {Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                 Ids::SERVER_RESPONSE_TIME_IS_TOO_LONG}) {
            if (Find("button_action"))
                EXPECT_THAT(ShownTexts(), testing::Not(testing::Contains(Localized(untrue))));
        }
        return WaysTest::PressOn(way);
    }

    /// He fights on with his opponent, or could begin anew; and so could the other.
    void ExpectBothToGoOn() {
        PressOnUntil("battle or free main screen", std::nullopt,
                     [this] { return IsInBattle() || IsMainScreenFree(); });
        if (IsInBattle() && !Context::IsPvE()) {  // a mission may wait until he has read something
            const int tick = Context::CurrentTick();
            Expect("battle that goes on",
                   [&] { return !IsInBattle() || Context::CurrentTick() > tick + 20; });
        }
        ExpectUsableMainScreen();
        Expect("free opponent", [this] {
            if (m_opponent->Battle().empty()) return true;
            LetTimePass(1s);
            return false;
        });
    }

    std::optional<Opponent> m_opponent;
};

TEST_F(AwayAndBackTest, BothPlayersGoOnWhateverHappensToOneOfThem) {
    Start();
    const std::pair<Moment, Trouble> known[] = {
        {At("ClientBattleLoadingStatus.WaitForOtherPlayersReadiness", Way::Duel), Trouble::CutLine},
        {At("ClientBattleLoadingStatus.SwitchToBattleScene", Way::Mission), Trouble::Glance},
        {{"on the main screen", [this] { return IsMainScreenFree(); }, Way::Logon}, Trouble::Midnight}};
    std::vector<std::pair<Moment, Trouble>> cases(std::begin(known), std::end(known));
    const std::size_t count = SettingOr("TROUBLES", static_cast<int>(cases.size()));
    if (count > std::size(known)) {
        for (const Moment& moment : AllSteps()) {
            for (const auto& [name, trouble] : EnumNames(Trouble{}).Members())
                cases.emplace_back(moment, Trouble{static_cast<int>(trouble)});
        }
    }
    for (std::size_t i = SettingOr("FIRST_TROUBLE", 0); i < std::min(count, cases.size()) && !HasFailure();
         ++i) {
        const auto& [moment, trouble] = cases[i];
        SCOPED_TRACE(fmt::format("{}: {} at {}", i, trouble, moment.Name));
        if (count > std::size(known)) {
            fmt::print("{}: {} at {} ({})\n", i, trouble, moment.Name, moment.On);
            std::fflush(stdout);
        }
        LetBothMeetAgain();
        if (trouble == Trouble::Midnight) MoveToEvening();
        const bool isMet = Meet(moment);
        if (!isMet && i >= std::size(known)) continue;  // a step that is shorter than most frames
        ASSERT_TRUE(isMet);
        Befall(trouble);
        ExpectBothToGoOn();
        Interfere();
    }
}

}  // namespace
}  // namespace zarn
