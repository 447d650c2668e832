#include <gmock/gmock.h>

#include <map>

#include "platform/testing/TestFolder.h"
#include "server/battle/BattleServer.h"
#include "server/game/BattleCalls.h"
#include "shared/battle/buildings/site/CellArea.h"
#include "shared/battle/buildings/site/Placement.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/goals/Flag.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/Coordinate.h"
#include "shared/battle/state/map/FogInfo.h"
#include "shared/battle/state/map/GoldMine.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/sides/Boosts.h"
#include "shared/battle/state/sides/Scrolls.h"
#include "shared/battle/state/units/Unit.h"
#include "shared/battle/state/world/ArenaSide.h"
#include "shared/battle/state/world/ArenaWorld.h"
#include "shared/battle/state/world/World.h"
#include "shared/protocol/missions/MapDescription.h"

// Whatever seat a player takes, he begins as all others do.
namespace zarn::server {
namespace {

struct Cell {
    int X, Y;
    bool operator==(const Cell&) const = default;
};

Cell MiddleOf(const Building& building) {
    return {building.X + building.BuType->W / 2, building.Y + building.BuType->H / 2};
}

/// How far a soldier has to walk to each cell, if nobody stands in his way.
class Ways {
 public:
    Ways(const BattleMap& map, Cell from) : m_map(map), m_lengths(map.MapW * map.MapH, kUnknown) {
        std::multimap<int, Cell> reached{{0, from}};
        At(from) = 0;
        while (!reached.empty()) {
            const auto [length, cell] = *reached.begin();
            reached.erase(reached.begin());
            for (int y = cell.Y - 1; y <= cell.Y + 1; ++y) {
                for (int x = cell.X - 1; x <= cell.X + 1; ++x) {
                    const int further = length + (x == cell.X || y == cell.Y ? kStep : kDiagonal);
                    if (!map.isCellWithinMap(x, y) || At({x, y}) <= further) continue;
                    At({x, y}) = further;
                    const auto pass = map.CellAt(x, y).Pass;
                    if (pass == BattleCell::PASS_GROUND || pass == BattleCell::PASS_SHORE)
                        reached.emplace(further, Cell{x, y});
                }
            }
        }
    }

    /// In cells.
    int To(Cell cell) const { return m_lengths[cell.Y * m_map.MapW + cell.X] / kStep; }
    int ToNearestTree() const {
        int nearest = kUnknown;
        for (int y = 0; y < m_map.MapH; ++y) {
            for (int x = 0; x < m_map.MapW; ++x) {
                if (m_map.CellAt(x, y).Tree) nearest = std::min(nearest, To({x, y}));
            }
        }
        return nearest;
    }

 private:
    static constexpr int kStep = 10, kDiagonal = 14, kUnknown = 99'999;

    int& At(Cell cell) { return m_lengths[cell.Y * m_map.MapW + cell.X]; }

    const BattleMap& m_map;
    std::vector<int> m_lengths;
};

/// By name, how much a side has of it, or how far it is.
using Beginning = std::map<std::string, int>;

Beginning PossessionsOf(const BattleSide& side) {
    Beginning found{{"gold", side.Gold}, {"lumber", side.Lumber}, {"mana", side.Mana}};
    const auto count = [&](std::string_view kind, const Entity& type) {
        ++found[fmt::format("{} {}", kind, type.Id % BattleConstants::TYPE_ID_DIAP)];
    };
    for (const Ref<Unit>& unit : side.Units) {
        if (unit) count("unit", *unit->UnType);
    }
    for (const Ref<Building>& building : side.Buildings) {
        if (building) count("building", *building->BuType);
    }
    for (const auto& [id, scroll] : side.Scrolls) found[fmt::format("scroll {}", id)] = scroll->Count;
    for (const auto& [id, boost] : side.Boosts) found[fmt::format("boost {}", id)] = boost->Count;
    return found;
}

int CellsSeenBy(const BattleSide& side) {
    int cells = 0;
    for (const auto& column : side.FogInfo->Fog) {
        for (const int word : column) cells += std::popcount(static_cast<unsigned>(word));
    }
    return cells;
}

/// Creatures around a mine, which attack whoever comes for it.
int GuardsAt(const Battle& battle, const GoldMine& mine) {
    constexpr int kNear = 7;
    int guards = 0;
    for (const Ref<BattleSide>& side : battle.SidesOrdered) {
        for (const Ref<Unit>& unit : side->Units)
            guards += unit && unit->Neutral && CellArea::Of(mine).Grown(kNear).Contains(unit->X, unit->Y);
    }
    return guards;
}

void AddMines(Beginning& found, Battle& battle, const BattleSide& side, const Ways& ways) {
    const auto stepsTo = [&](const Ref<GoldMine>& mine) { return ways.To({mine->X + 1, mine->Y + 1}); };
    std::vector<Ref<GoldMine>> mines(battle.GoldMines.begin(), battle.GoldMines.end());
    std::ranges::sort(mines, {}, stepsTo);
    for (int i = 0; i < 2; ++i) {
        const GoldMine& mine = *mines.at(i);
        found[fmt::format("way to mine {}", i)] = stepsTo(mines[i]);
        found[fmt::format("guards at mine {}", i)] = GuardsAt(battle, mine);
        const Ref<Coordinate> keep = SideAct::findBuildingCoord(battle, *side.Hq, mine.X, mine.Y);
        found[fmt::format("way from mine {} to a place for a keep", i)] =
            keep ? CellArea::Of(mine).DistanceTo(battle, keep->X + 1, keep->Y + 1) : -1;
    }
}

int WayToEnemy(const Battle& battle, const BattleSide& side) {
    const Ways ways(*battle.Map, MiddleOf(*side.Hqs[0]));
    int nearest = std::numeric_limits<int>::max();
    for (const Ref<BattleSide>& other : battle.SidesOrdered) {
        if (other->Alliance != side.Alliance && !other->Hqs.IsEmpty())
            nearest = std::min(nearest, ways.To(MiddleOf(*other->Hqs[0])));
    }
    return nearest;
}

Beginning WaysOf(Battle& battle, const BattleSide& side) {
    const Ways ways(*battle.Map, MiddleOf(*side.Hqs[0]));
    Beginning found;
    if (!battle.Arena()) {
        found["way to the woods"] = ways.ToNearestTree();
        AddMines(found, battle, side, ways);
        return found;
    }
    const auto& zone = *battle.World->ArenaWorld->SpawnZonesBySide[side.Id]->SpawnZoneComponent;
    const Flag& banner = *battle.Flags[0];
    found["way of an army to the banner"] = Ways(*battle.Map, {zone.X, zone.Y}).To({banner.X, banner.Y});
    return found;
}

class SeatsTest : public testing::Test {
 protected:
    /// With a person on each seat, all of the same army and without anything of their own.
    std::unique_ptr<Simulation> Begin(const Ref<MissionDescription>& mission) {
        std::vector<Entrant> entrants;
        for (std::size_t i = 1; i <= PlacesIn(*mission); ++i)
            entrants.push_back({New<PublicAccount>(static_cast<int>(i)), FactionEnum::LIGHT});
        const Snapshot start(m_server.Host(mission, entrants).State());
        auto playing = std::make_unique<Simulation>(start.Load(), 1);
        playing->RunTo(5);
        return playing;
    }

 private:
    TestFolder m_folder;
    WebHost m_web;
    ReplayShelf m_replays{m_folder.Path, m_web};
    BattleServer m_server{Content::Standard(), m_web, m_replays, Milliseconds(10)};
};

TEST_F(SeatsTest, WhereverAPlayerBeginsHeHasTheSameAndIsAsNearToEverything) {
    constexpr int kFewSteps = 2;
    for (const Ref<MissionDescription>& mission : Content::Standard().All<MissionDescription>()) {
        if (mission->MissionType != MissionTypeEnum::MULTI_PLAYER || PlacesIn(*mission) < 2) continue;
        const auto playing = Begin(mission);
        Battle& battle = playing->State();
        const BattleSide& first = *battle.Sides[1];
        const Beginning waysOfFirst = WaysOf(battle, first);
        // In a team one may stand behind the others.
        std::map<int, int> waysToEnemy{{first.Alliance, WayToEnemy(battle, first)}};
        for (int id = 2; id <= static_cast<int>(PlacesIn(*mission)); ++id) {
            SCOPED_TRACE(fmt::format("{}, seat {}", mission->Gai, id));
            const BattleSide& side = *battle.Sides[id];
            waysToEnemy[side.Alliance] += WayToEnemy(battle, side);
            EXPECT_EQ(PossessionsOf(side), PossessionsOf(first));
            // The edge of the map cuts off more of what one sees than of what another does.
            EXPECT_NEAR(CellsSeenBy(side), CellsSeenBy(first), CellsSeenBy(first) / 5);
            for (const auto& [name, amount] : WaysOf(battle, side))
                EXPECT_NEAR(amount, waysOfFirst.at(name), kFewSteps) << name;
        }
        for (const auto& [alliance, sum] : waysToEnemy)
            EXPECT_NEAR(sum, waysToEnemy[first.Alliance], kFewSteps) << mission->Gai;
    }
}

}  // namespace
}  // namespace zarn::server
