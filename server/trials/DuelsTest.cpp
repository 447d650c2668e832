#include <gmock/gmock.h>

#include "server/content/missions/Mission.h"
#include "server/trials/testing/ScheduleQuirks.h"
#include "server/trials/testing/Trial.h"
#include "shared/battle/state/BattleUtils.h"

// The balance of the factions shows only over many seeds: ZARN_FIRST=1 ZARN_SEEDS=20, in the release build.
namespace zarn::server {
namespace {

// The alliances of the duel
constexpr int kLight = 0;
constexpr int kDark = 1;
/// Fewer duels say nothing about the balance.
constexpr int kSeedsForBalance = 20;

struct Ending {
    int Winner;
    double Minutes;
};

Ending Play(Ref<Battle> duel) {
    constexpr int kLongest = 30 * kTicksPerMinute;  // as long as a duel can last
    Trial trial(std::move(duel));
    while (trial->WinAlliance == Battle::WIN_ALLIANCE_UNKNOWN && trial.Tick() < kLongest &&
           !trial.HasEnded()) {
        trial.Step();
        for (const std::string& report : trial.TakeScheduleReports())
            EXPECT_TRUE(IsAboutCreatureOnItsWayBack(*trial, report)) << report;
    }
    return {trial->WinAlliance, static_cast<double>(trial.Tick()) / kTicksPerMinute};
}

std::vector<Ending> PlaySeeds(const std::function<Ref<Battle>(int seed)>& build) {
    std::vector<Ending> outcomes;
    const int first = SettingOr("ZARN_FIRST", 3);
    for (int seed = first; seed < first + SettingOr("ZARN_SEEDS", 1); ++seed) {
        SCOPED_TRACE(fmt::format("seed {}", seed));
        const Ending& outcome = outcomes.emplace_back(Play(build(seed)));
        fmt::print("Seed {}: alliance {} wins after {:.1f} minutes\n", seed, outcome.Winner, outcome.Minutes);
    }
    return outcomes;
}

TEST(Duels, TheBotBeatsAPlayerWhoDoesNothing) {
    for (const Ending& outcome : PlaySeeds([](int seed) { return Mission("duel").Build(seed); }))
        EXPECT_EQ(outcome.Winner, kDark);
}

TEST(Duels, TwoBotsFightItOutAndEitherCanWin) {
    const std::vector<Ending> outcomes = PlaySeeds([](int seed) { return BotBattle("duel", seed); });
    for (const Ending& outcome : outcomes) {
        EXPECT_THAT(outcome.Winner, testing::AnyOf(kLight, kDark));
        EXPECT_GE(outcome.Minutes, 5);
    }
    if (std::ssize(outcomes) < kSeedsForBalance) return;
    for (const int alliance : {kLight, kDark})
        EXPECT_GE(std::ranges::count(outcomes, alliance, &Ending::Winner), std::ssize(outcomes) * 3 / 10);
}

}  // namespace
}  // namespace zarn::server
