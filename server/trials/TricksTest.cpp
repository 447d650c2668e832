#include <gtest/gtest.h>

#include "server/content/Content.h"
#include "server/content/missions/Mission.h"
#include "server/trials/testing/Figures.h"
#include "server/trials/testing/HumanPlayer.h"
#include "shared/battle/buildings/site/Placement.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/BattleUtils.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/map/Coordinate.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/sides/TypeTables.h"
#include "shared/battle/state/units/Unit.h"
#include "shared/battle/units/life/CreateUnitSystem.h"

// No single kind of soldiers, sent at a bot over and over, may win each duel. The whole table of
// docs/balance.md takes some minutes of the release build: ZARN_SEEDS=24 --gtest_filter='Tricks.*'.
namespace zarn::server {
namespace {

constexpr int kLook = 20;
constexpr int kGathering = 2 * kTicksPerMinute;
constexpr int kEndOfDuel = 30 * kTicksPerMinute;
/// Fewer of them say nothing about shares.
constexpr int kSeedsForTrickShares = 24;
constexpr int kBestLeague = 5;

/// Keeps his base and no more, so that the army which he sends decides.
constexpr Habits kHomebody{.TicksPerOrder = 20, .Workers = 14, .Woodcutters = 3, .Barracks = 1, .Army = 1000};

struct Trick {
    const char* Name;
    FactionEnum Army;
    std::vector<std::string_view> Soldiers;  // in turn, until the money is spent
    double Minute = 6;
    int Percent = 100;    // of the usual price
    bool Towers = false;  // half of it, at the enemy's door
};

const std::vector<Trick> kTricks = {
    {"a mixed army", FactionEnum::LIGHT, {"Melee", "Ranged", "Melee", "Cavalry"}},
    {"footmen", FactionEnum::LIGHT, {"Melee"}},
    {"archers", FactionEnum::LIGHT, {"Ranged"}},
    {"flyers", FactionEnum::LIGHT, {"Flyer"}},
    {"footmen with flyers", FactionEnum::LIGHT, {"Flyer", "Melee", "Melee", "Melee"}},
    {"balloons", FactionEnum::LIGHT, {"Aeronaut"}},
    {"riders", FactionEnum::LIGHT, {"Cavalry"}},
    {"Ghost Riders", FactionEnum::DARK, {"GhostRider"}},
    {"siege engines", FactionEnum::LIGHT, {"Siege"}},
    {"Sappers", FactionEnum::DARK, {"Sapper"}},
    {"orcs with necromancers", FactionEnum::DARK, {"ShieldOrc", "AxeThrower", "ShieldOrc", "Necromancer"}},
    {.Name = "towers at its door", .Army = FactionEnum::LIGHT, .Soldiers = {"Melee"}, .Towers = true},
    {"an early rush", FactionEnum::LIGHT, {"Melee"}, 2.5, 40},
};

bool Stands(const auto& object) { return object && object->Life > 0; }

/// An army that gathers at home, and then razes one building of the enemy after the other.
class Raid {
 public:
    Raid(Trial& trial, int sideId, const Trick& trick, int funds)
        : m_trial(trial),
          m_side(*trial->Sides[sideId]),
          m_enemy(*trial->Sides[3 - sideId]),
          m_trick(trick),
          m_funds(funds) {}

    /// Whoever can be paid for by then comes.
    void Gather(double shareOfFunds) {
        const auto home = std::ranges::find_if(m_side.Buildings, Stands<Ref<Building>>);
        if (home == m_side.Buildings.end()) return;
        for (;;) {
            const std::string_view next = m_trick.Soldiers[m_army.size() % m_trick.Soldiers.size()];
            UnitType& type = *BattleAct::getEntity(*m_trial, m_side.UnTypes,
                                                   Content::Standard().IdOf<UnitType>(next), m_side);
            if (m_spent + type.Gold + type.Lumber > m_funds * shareOfFunds / (m_trick.Towers ? 2 : 1)) return;
            const Unit* const unit =
                CreateUnitSystem::process(*m_trial, m_side, type, {.X = (*home)->X + 5, .Y = (*home)->Y + 5});
            if (!unit) return;
            m_spent += type.Gold + type.Lumber;
            m_army.insert(unit->Id);
        }
    }

    /// At the enemy's door, for what is left of the money.
    void BuildTowers() {
        const auto door = std::ranges::find_if(m_enemy.Buildings, Stands<Ref<Building>>);
        BuildingType& type = *BattleAct::getEntity(*m_trial, m_side.BuTypes,
                                                   Content::Standard().IdOf<BuildingType>("Tower"), m_side);
        const int price = type.Levels[0]->Gold + type.Levels[0]->Lumber;
        for (; m_spent + price <= m_funds; m_spent += price) {
            const Ref<Coordinate> site = SideAct::findBuildingCoord(*m_trial, type, (*door)->X, (*door)->Y);
            if (site) SideAct::placeBuilding(*m_trial, m_side, type, site->X, site->Y, 0, 0, 0, false);
        }
    }

    bool IsOver() const {
        return std::ranges::none_of(m_side.Units, [&](const auto& unit) { return IsOfArmy(unit); });
    }
    const std::set<int>& Army() const { return m_army; }

    void Advance() {
        AICommUnitsMove move;
        const Unit* first = nullptr;
        std::vector<int> idle;
        for (const Ref<Unit>& unit : m_side.Units) {
            if (!IsOfArmy(unit) || unit->Obj || unit->HasPathLeft()) continue;
            if (!first) first = unit.get();
            idle.push_back(unit->Id);
        }
        const Building* target = nullptr;
        for (const Ref<Building>& building : m_enemy.Buildings) {
            if (first && Stands(building) &&
                (!target || Distance(*building, *first) < Distance(*target, *first)))
                target = building.get();
        }
        if (!target) return;
        move.SideId = m_side.Id;
        move.Units.Make(static_cast<int>(idle.size()));
        std::ranges::copy(idle, move.Units.begin());
        move.X = static_cast<std::int16_t>(target->X);
        move.Y = static_cast<std::int16_t>(target->Y);
        m_trial.Perform(move);
    }

 private:
    static int Distance(const Building& one, const Unit& other) {
        return std::max(std::abs(one.X - other.X), std::abs(one.Y - other.Y));
    }
    bool IsOfArmy(const Ref<Unit>& unit) const { return Stands(unit) && m_army.contains(unit->Id); }

    Trial& m_trial;
    BattleSide& m_side;
    const BattleSide& m_enemy;
    const Trick& m_trick;
    const int m_funds;
    int m_spent = 0;
    std::set<int> m_army;
};

/// The seeds are shared among the maps of the duel.
bool Wins(const Trick& trick, int league, FactionEnum bot, int funds, int seed) {
    constexpr const char* kMaps[] = {"duel", "Ashfields-duel_pvp", "FrozenTarn-duel_pvp"};
    Mission mission(kMaps[seed % std::size(kMaps)]);
    mission.Sides[0].Faction = trick.Army;
    mission.Sides[1].Faction = bot;
    const Ref<Battle> battle = mission.Build(seed);
    battle->League = league;
    Trial trial(battle);
    trial.Step();
    HumanPlayer player(trial, /*sideId=*/1, kHomebody);
    Raid raid(trial, /*sideId=*/1, trick, funds * trick.Percent / 100);
    const int start = static_cast<int>(trick.Minute * kTicksPerMinute);
    while (!trial.HasEnded() && trial.Tick() < kEndOfDuel) {
        if (trial.Tick() == start && trick.Towers) raid.BuildTowers();
        if (trial.Tick() <= start) {
            raid.Gather(1 - static_cast<double>(start - trial.Tick()) / kGathering);
            player.LeaveAlone(raid.Army());
        } else if (raid.IsOver()) {
            return false;
        } else if (trial.Tick() % kLook == 0) {
            raid.Advance();
        }
        player.Act();
        trial.Step();
    }
    return trial->WinAlliance == 0;
}

TEST(Tricks, WinNotMuchMoreOftenThanAMixedArmy) {
    constexpr int kMost = 70,
                  kFunds[] = {1200, 1300, 1400, 2150};  // with which a mixed army wins half of all
    const int seeds = SettingOr("ZARN_SEEDS", 0);
    if (seeds == 0) {
        Wins(kTricks[3], kBestLeague, FactionEnum::DARK, kFunds[3], 1);
        return;
    }
    const int onlyFunds = SettingOr("ZARN_FUNDS", 0), onlyLeague = SettingOr("ZARN_LEAGUE", 0);
    const std::string only = std::getenv("ZARN_TRICK") ? std::getenv("ZARN_TRICK") : "";
    for (const Trick& trick : kTricks) {
        if (!only.empty() && only != trick.Name) continue;
        std::vector<std::string> cells;
        for (int league = 2; league <= kBestLeague; ++league) {
            if (onlyLeague != 0 && league != onlyLeague) continue;
            std::vector<int> shares;
            for (const FactionEnum bot : {FactionEnum::LIGHT, FactionEnum::DARK}) {
                int victories = 0;
                for (int seed = 0; seed < seeds; ++seed)
                    victories += Wins(trick, league, bot, onlyFunds ? onlyFunds : kFunds[league - 2], seed);
                const int share = shares.emplace_back(100 * victories / seeds);
                if (seeds >= kSeedsForTrickShares)
                    EXPECT_LE(share, kMost) << trick.Name << ", league " << league;
            }
            cells.push_back(fmt::format("{}", fmt::join(shares, " / ")));
        }
        NoteFigures(trick.Name, cells);
    }
}

}  // namespace
}  // namespace zarn::server
