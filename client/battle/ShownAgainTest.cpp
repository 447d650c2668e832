// A battle looks and sounds the same at the same tick, however one came there.
#include <gmock/gmock.h>

#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/ShownMoment.h"
#include "client/battle/testing/WatchedBattle.h"
#include "client/sound/SoundData.h"
#include "client/sound/SoundSystem.h"
#include "server/trials/testing/Trial.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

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
    Client.RunToTick(tick + 50);  // the replay ends with what the views have shown
    // A battle that begins slowly has its sounds by then.
    LogicExecutor::StartingProcessLogicTimeout = LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    Client.WatchRecording(side);
    Client.RunUntil([this] { return Client.Services().Resolve<ISoundSystem>()->GetSoundSystemState(); });
    const auto look = [this, tick] {
        const Subscription holding = HoldAt(Client, tick);
        std::vector<std::string> shown = WhatIsShown(Client);
        std::erase(shown, "sound event:/field/hum");  // only where one saw the tower get its power
        return shown;
    };
    const std::vector<std::string> playedThrough = look();

    Client.Rewind(0);
    EXPECT_THAT(Changes(playedThrough, look()), IsEmpty()) << "after a rewind";

    // That loads a saved battle, as coming back or joining as a spectator does.
    Client.Rewind(tick - kTicksSinceTakenUp);
    EXPECT_THAT(Changes(playedThrough, look()), IsEmpty()) << "after it was taken up";
}

INSTANTIATE_TEST_SUITE_P(Moments, ShownAgainTest,
                         testing::Values(Moment{"duel", 1, 1500}, Moment{"duel", kWatcher, 3000},
                                         Moment{"heroes", 1, 300}, Moment{"heroes", kWatcher, 300},
                                         Moment{"arena", 1, 1200}, Moment{"arena", kWatcher, 1500},
                                         Moment{"ford", 1, 700}, Moment{"harvest", 1, 1500},
                                         Moment{"exodus", 1, 600}, Moment{"vigil", 1, 700}),
                         testing::PrintToStringParamName());

/// All that begins and ends to sound from that tick on until the result is there, sorted. Left out is what
/// goes by the time of frames: how the music swells, the single blows of axes, and what soldiers remark on,
/// as they are silent while the music is loud.
std::vector<std::string> SoundsToTheEnd(TestBattleClient& client, int tick) {
    Subscription holding = HoldAt(client, tick);
    for (int frame = 0; frame < 200; ++frame) client.RunFrame();  // shots that are under way hit
    const std::size_t start = client.Log.Copy().size();
    holding.Dispose();
    client.RunUntil([] { return Context::BattleState() == BattleState::Finish; });
    std::vector<std::string> sounds = client.Log.Copy();
    sounds.erase(sounds.begin(), sounds.begin() + start);
    std::erase_if(sounds, [](const std::string& entry) {
        return !entry.contains("SoundEvent") || entry.contains("SoundEvent Updated") ||
               entry.contains("UnitHarvestHit") || entry.contains("Spotted") || entry.contains("UnderAttack");
    });
    std::ranges::sort(sounds);
    return sounds;
}

TEST_F(WatchedBattleTest, AReplayThatWasRewoundSoundsToItsEndLikeOneThatWasPlayedThrough) {
    constexpr int kFirstTick = 200;
    const auto isMusicHeard = [this] {
        return std::ranges::count(Client.Platform.Audio.Playing(), "event:/music/march") > 0;
    };
    Client.StartRecording("clash");
    Client.RunUntil([] { return IsOver(); });
    // The first ticks do not pass during a slow frame.
    LogicExecutor::StartingProcessLogicTimeout = LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    Client.Services().Resolve<SoundSceneInstallerConfig>()->LogSoundEvents = true;
    Client.WatchRecording(kWatcher);
    const std::vector<std::string> playedThrough = SoundsToTheEnd(Client, kFirstTick);
    EXPECT_THAT(playedThrough, Contains(HasSubstr("NotificationVictory")));

    Client.WatchRecording(kWatcher);
    for (const int tick : {50, 120}) {
        LogicExecutor::ProcessLogicTimeout = 5;
        Client.RunToTick(tick);
        Client.RunUntil(isMusicHeard);
        Client.Rewind(0);
    }
    EXPECT_THAT(Changes(playedThrough, SoundsToTheEnd(Client, kFirstTick)), IsEmpty());
    Client.Platform.Loop.RunFrame(AudioEngine::kFadeOut * 2);
    EXPECT_FALSE(isMusicHeard());
}

}  // namespace
}  // namespace zarn::view
