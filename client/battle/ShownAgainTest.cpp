// A battle looks and sounds the same at the same tick, however one came there.
#include <gmock/gmock.h>

#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/ShownMoment.h"
#include "client/battle/testing/WatchedBattle.h"
#include "client/sound/SoundSystem.h"
#include "server/trials/testing/Trial.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

constexpr int kWatcher = 0;

struct Moment {
    const char* Mission;
    int Side, Tick;
};

void PrintTo(const Moment& moment, std::ostream* out) {
    *out << moment.Mission << (moment.Side == kWatcher ? "Watched" : "") << moment.Tick;
}

/// "- " stands before what is missing, and "+ " before what should not be there.
std::vector<std::string> Changes(const std::vector<std::string>& from, const std::vector<std::string>& to) {
    std::vector<std::string> changes;
    const auto note = [&changes](const char* sign, const auto& one, const auto& other) {
        std::vector<std::string> lines;
        std::ranges::set_difference(one, other, std::back_inserter(lines));
        for (const std::string& line : lines) changes.push_back(sign + line);
    };
    note("- ", from, to);
    note("+ ", to, from);
    return changes;
}

class ShownAgainTest : public WatchedBattleTest, public testing::WithParamInterface<Moment> {};

TEST_P(ShownAgainTest, ATickIsTheSameHoweverOneCameThere) {
    constexpr int kTicksSinceTakenUp = 50;
    const auto [mission, side, tick] = GetParam();
    Client.StartRecording(mission, server::BotBattle(mission, 0));
    Client.RunUntil([tick] { return LogicTick() > tick; });
    // A battle that begins slowly has its sounds by then.
    LogicExecutor::StartingProcessLogicTimeout = LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    Client.WatchRecording(side);
    Client.RunUntil([this] { return Client.Services().Resolve<ISoundSystem>()->GetSoundSystemState(); });
    HoldAt(Client, tick);
    const std::vector<std::string> playedThrough = WhatIsShown(Client);

    Client.Rewind(0);
    HoldAt(Client, tick);
    EXPECT_THAT(Changes(playedThrough, WhatIsShown(Client)), IsEmpty()) << "after a rewind";

    // That loads a saved battle, as coming back or joining as a spectator does.
    Client.Rewind(tick - kTicksSinceTakenUp);
    HoldAt(Client, tick);
    EXPECT_THAT(Changes(playedThrough, WhatIsShown(Client)), IsEmpty()) << "after it was taken up";
}

INSTANTIATE_TEST_SUITE_P(Moments, ShownAgainTest,
                         testing::Values(Moment{"duel", 1, 1500}, Moment{"duel", kWatcher, 3000},
                                         Moment{"heroes", 1, 300}, Moment{"heroes", kWatcher, 300},
                                         Moment{"arena", kWatcher, 1500}),
                         testing::PrintToStringParamName());

TEST_F(WatchedBattleTest, AReplayThatWasRewoundEndsWithItsFanfare) {
    const AudioEngine& audio = Client.Platform.Audio;
    Client.StartRecording("clash");
    Client.RunUntil([] { return IsOver(); });
    Client.WatchRecording(kWatcher);
    Client.RunToTick(50);
    Client.Rewind(0);
    Client.RunUntil([&] { return std::ranges::count(audio.Playing(), "event:/music/march") > 0; });
    Client.RunUntil([] { return Context::BattleState() == BattleState::Finish; });
    EXPECT_THAT(audio.Playing(), Contains("event:/ui/victory"));
    Client.Platform.Loop.RunFrame(AudioEngine::kFadeOut * 2);
    EXPECT_THAT(audio.Playing(), Not(Contains("event:/music/march")));
}

}  // namespace
}  // namespace zarn::view
