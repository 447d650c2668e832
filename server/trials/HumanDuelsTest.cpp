#include <gtest/gtest.h>

#include "server/content/Content.h"
#include "server/content/Loadout.h"
#include "server/content/missions/Mission.h"
#include "server/trials/testing/Figures.h"
#include "server/trials/testing/HumanPlayer.h"
#include "server/trials/testing/OrdinaryPlayer.h"
#include "shared/battle/state/BattleUtils.h"

// How people fare against the bots of their division. After a change to units, prices, maps or bots the whole
// series shows it: ZARN_SEEDS=24, in the release build.
namespace zarn::server {
namespace {

/// Fewer of them say nothing about shares.
constexpr int kSeedsForShares = 24;

/// Does what the first mission teaches, in no hurry.
constexpr Habits kBeginner{.TicksPerOrder = 50, .Workers = 8, .Woodcutters = 2, .Barracks = 1, .Army = 8};
/// Does what letters tell him after his first defeats (`content/Letters.json`).
constexpr Habits kAdvised{.TicksPerOrder = 50, .Workers = 9, .Woodcutters = 2, .Barracks = 1, .Army = 12};
constexpr Habits kPractised{
    .TicksPerOrder = 10, .Workers = 12, .Woodcutters = 3, .Barracks = 2, .Army = 12, .PlaysScrolls = true};

constexpr const char* kDuels[] = {"duel", "Ashfields-duel_pvp", "FrozenTarn-duel_pvp"};
constexpr const char* kTeamBattles[] = {"team", "TwinGlades-team_pvp", "SixHearths-team_pvp"};

struct Odds {
    const char* What;
    Habits Player;
    int League;
    int Least, Most;  // victories, in per cent
    bool IsInTeam = false;
    int Days = 0;  // that the player has come; his soldiers have levels and equipment then
    bool AreBotsGrown = false;
};

void PrintTo(const Odds& odds, std::ostream* stream) { *stream << odds.What; }

struct Duel {
    bool IsWon;
    double Minutes;
};

FactionEnum ArmyOf(int number) { return number % 2 == 0 ? FactionEnum::LIGHT : FactionEnum::DARK; }

/// No two people do quite the same.
Habits HabitsOf(const Odds& odds, int seed) {
    Habits habits = odds.Player;
    habits.Workers += seed % 3;
    habits.Army += habits.Army / 6 * (seed / 3 % 3);
    return habits;
}

/// What an ordinary player takes along then, with that army.
Ref<Account> LoadoutAfter(int days, FactionEnum army) {
    static std::map<std::pair<int, FactionEnum>, Ref<Account>> known;
    Ref<Account>& loadout = known[{days, army}];
    if (!loadout) {
        OrdinaryPlayer player(1, army);
        for (int day = 0; day < days; ++day) player.SpendDay();
        loadout = player.Loadout();
    }
    return loadout;
}

/// As `server/game/BattleCalls.cpp` does it for who wins easily there, too.
Ref<Account> GrownLike(const Account& player, FactionEnum army) {
    const Ref<Account> bot = New<Account>(0);
    LevelUp(*bot, player, army, Content::Standard());
    return bot;
}

/// The seeds are shared among the armies of both and, in duels, both corners.
Duel Play(const Odds& odds, const char* map, int seed) {
    Mission mission(map);
    const int side = odds.IsInTeam ? 1 : 1 + seed / 2 % 2;
    mission.Sides[0].Faction = ArmyOf(seed);
    if (odds.Days > 0) mission.Sides[0].Loadout = LoadoutAfter(odds.Days, ArmyOf(seed));
    for (int bot = 0; SideSetup & other : mission.Sides | std::views::drop(1)) {
        if (other.PlayerType == PlayerTypeEnum::BOT_NEUTRAL) continue;
        other.Faction = ArmyOf(seed / 4 + bot++);
        if (odds.AreBotsGrown) other.Loadout = GrownLike(*mission.Sides[0].Loadout, ArmyOf(seed));
    }
    if (side == 2) std::swap(mission.Sides[0], mission.Sides[1]);
    const Ref<Battle> battle = mission.Build(seed);
    battle->League = odds.League;
    Trial trial(battle, side);
    trial.Step();
    HumanPlayer player(trial, side, HabitsOf(odds, seed));
    while (trial->WinAlliance == Battle::WIN_ALLIANCE_UNKNOWN && trial.Tick() < 20 * kTicksPerMinute) {
        player.Act();
        trial.Step();
    }
    return {trial->WinAlliance == trial->Sides[side]->Alliance,
            static_cast<double>(trial.Tick()) / kTicksPerMinute};
}

class HumanDuels : public testing::TestWithParam<Odds> {};

TEST_P(HumanDuels, AreWonAsOftenAsTheyShould) {
    const Odds& odds = GetParam();
    const int seeds = SettingOr("ZARN_SEEDS", 1);
    if ((odds.IsInTeam || odds.Days > 0) && seeds < kSeedsForShares) GTEST_SKIP() << "This takes long";
    std::vector<double> victories;               // how long each took
    std::array<int, 2> wonByEnemy{}, byEnemy{};  // against the Light and the Dark
    int duels = 0;
    for (const char* const map : odds.IsInTeam ? kTeamBattles : kDuels) {
        for (int seed = 0; seed < seeds; ++seed, ++duels) {
            const Duel duel = Play(odds, map, seed);
            const int enemy = seed / 4 % 2;
            ++byEnemy.at(enemy);
            if (!duel.IsWon) continue;
            victories.push_back(duel.Minutes);
            ++wonByEnemy.at(enemy);
        }
    }
    std::ranges::sort(victories);
    const double usual = victories.empty() ? 0 : victories[victories.size() / 2];
    const int share = static_cast<int>(100 * victories.size() / duels);
    const auto shareOver = [&](int enemy) {  // a team's enemies are of both armies
        return odds.IsInTeam || byEnemy[enemy] == 0
                   ? std::string()
                   : std::to_string(100 * wonByEnemy[enemy] / byEnemy[enemy]);
    };
    NoteFigures(odds.What, {std::to_string(odds.League), std::to_string(duels), std::to_string(share),
                            shareOver(0), shareOver(1)});
    fmt::print("    usually after {:.1f} minutes\n", usual);
    if (seeds < kSeedsForShares) return;
    EXPECT_GE(share, odds.Least);
    EXPECT_LE(share, odds.Most);
    EXPECT_GE(usual, 5);
    EXPECT_LE(usual, odds.IsInTeam ? 14 : 10);
}

INSTANTIATE_TEST_SUITE_P(
    Divisions, HumanDuels,
    testing::Values(
        Odds{"Beginner after two defeats", kBeginner, 1, 90, 100},
        Odds{"Beginner in the first division", kBeginner, 2, 90, 100},
        Odds{"Beginner in the second", kBeginner, 3, 50, 75},
        Odds{"Beginner in the third", kBeginner, 4, 30, 60},
        Odds{"Beginner in the fourth", kBeginner, 5, 0, 20},
        Odds{"Beginner in the third who heeds the letters", kAdvised, 4, 65, 100},
        Odds{"Practised player in the second", kPractised, 3, 90, 100},
        Odds{"Practised player in the third", kPractised, 4, 90, 100},
        Odds{"Practised player in the fourth", kPractised, 5, 70, 95},
        Odds{"Who wins easily there", kPractised, 6, 35, 60},
        Odds{"Beginner in the fourth after a month", kBeginner, 5, 45, 75, false, 30},
        Odds{"Practised player after a month, armies alike", kPractised, 5, 80, 98, false, 30, true},
        Odds{"Who wins easily there, too", kPractised, 6, 45, 80, false, 30, true},
        Odds{"Beginner in a team of the first", kBeginner, 2, 50, 90, true},
        Odds{"Beginner in a team of the second", kBeginner, 3, 50, 85, true},
        Odds{"Practised player in a team of the third", kPractised, 4, 50, 90, true},
        Odds{"Practised player in a team of the fourth", kPractised, 5, 50, 85, true},
        Odds{"Who wins easily there, in a team", kPractised, 6, 45, 80, true},
        Odds{"Practised player in a team after a month, armies alike", kPractised, 5, 50, 90, true, 30, true},
        Odds{"Who wins easily there, too, in a team", kPractised, 6, 45, 85, true, 30, true}));

}  // namespace
}  // namespace zarn::server
