#include <gtest/gtest.h>

#include "server/content/missions/Mission.h"
#include "server/trials/testing/HumanPlayer.h"

// How people fare against the bots of their division. After a change to units, prices, maps or
// routines/Bot.json the whole series shows it: ZARN_SEEDS=24, in the release build.
namespace zarn::server {
namespace {

constexpr int kTicksOfMinute = 600;
/// Fewer of them say nothing about shares.
constexpr int kSeedsForShares = 24;

/// Does what the first mission teaches, in no hurry.
constexpr Habits kBeginner{.TicksPerOrder = 50, .Workers = 8, .Woodcutters = 2, .Barracks = 1, .Army = 8};
constexpr Habits kPractised{
    .TicksPerOrder = 10, .Workers = 12, .Woodcutters = 3, .Barracks = 2, .Army = 12, .PlaysScrolls = true};

struct Duel {
    bool IsWon;
    double Minutes;
};

/// The seeds are shared among both armies and both corners.
Duel Play(const Habits& habits, int league, const char* map, int seed) {
    Mission mission(map);
    mission.Sides[0].Faction = seed % 2 == 0 ? FactionEnum::LIGHT : FactionEnum::DARK;
    const int side = 1 + seed / 2 % 2;
    if (side == 2) std::swap(mission.Sides[0], mission.Sides[1]);
    const Ref<Battle> battle = mission.Build(seed);
    battle->League = league;
    Trial trial(battle, side);
    trial.Step();
    HumanPlayer player(trial, side, habits);
    while (trial->WinAlliance == Battle::WIN_ALLIANCE_UNKNOWN && trial.Tick() < 20 * kTicksOfMinute) {
        player.Act();
        trial.Step();
    }
    return {trial->WinAlliance == side - 1, static_cast<double>(trial.Tick()) / kTicksOfMinute};
}

struct Odds {
    const char* What;
    Habits Player;
    int League;
    int Least, Most;  // victories, in per cent
};

void PrintTo(const Odds& odds, std::ostream* stream) { *stream << odds.What; }

class HumanDuels : public testing::TestWithParam<Odds> {};

TEST_P(HumanDuels, AreWonAsOftenAsTheyShould) {
    const auto& [what, habits, league, least, most] = GetParam();
    const int seeds = SettingOr("ZARN_SEEDS", 1);
    std::vector<double> victories;  // how long each took
    int duels = 0;
    for (const char* const map : {"duel", "Ashfields-duel_pvp", "FrozenTarn-duel_pvp"}) {
        for (int seed = 0; seed < seeds; ++seed, ++duels) {
            const Duel duel = Play(habits, league, map, seed);
            if (duel.IsWon) victories.push_back(duel.Minutes);
        }
    }
    std::ranges::sort(victories);
    const double usual = victories.empty() ? 0 : victories[victories.size() / 2];
    fmt::print("{}: {} of {} won, usually after {:.1f} minutes\n", what, victories.size(), duels, usual);
    if (seeds < kSeedsForShares) return;
    const int share = static_cast<int>(100 * victories.size() / duels);
    EXPECT_GE(share, least);
    EXPECT_LE(share, most);
    EXPECT_GE(usual, 5);
    EXPECT_LE(usual, 9);
}

INSTANTIATE_TEST_SUITE_P(Divisions, HumanDuels,
                         testing::Values(Odds{"Beginner after two defeats", kBeginner, 1, 90, 100},
                                         Odds{"Beginner in the first division", kBeginner, 2, 70, 90},
                                         Odds{"Beginner in the second", kBeginner, 3, 45, 75},
                                         Odds{"Beginner in the third", kBeginner, 4, 30, 60},
                                         Odds{"Beginner in the fourth", kBeginner, 5, 0, 40},
                                         Odds{"Practised player in the second", kPractised, 3, 40, 65},
                                         Odds{"Practised player in the third", kPractised, 4, 40, 65},
                                         Odds{"Practised player in the fourth", kPractised, 5, 30, 60}));

}  // namespace
}  // namespace zarn::server
