#include <cmath>
#include <map>
#include <set>

#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/battle/combat/testing/Fights.h"
#include "shared/battle/commands/BuildingCommands.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/fog/Fog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/state/BattleConstants.h"
#include "shared/battle/state/map/BattleCell.h"
#include "shared/battle/state/map/FogInfo.h"
#include "shared/battle/testing/BaseOrders.h"

// What a page says in numbers is measured in a small battle.
namespace zarn::entity {
namespace {

constexpr int kX = 10, kY = 16;

FactionEnum FactionOf(const Entity& rule) {
    return rule.Id < BattleConstants::FACTION_ID_DIAP ? FactionEnum::LIGHT : FactionEnum::DARK;
}

/// One soldier on a plain, or on a lake.
class Measure {
 public:
    explicit Measure(const UnitType& type)
        : m_swims(type.States[0]->Pass == 1 << BattleCell::PASS_WATER),
          m_battle({.Rows = std::vector(32, std::string(64, m_swims ? '~' : '.')),
                    .Sides = {{FactionOf(type)}, {FactionEnum::LIGHT}}}),
          m_soldier(m_battle.Place(1, type.ModelName.Str(), kX, kY)) {
        m_battle.Run(5);
    }

    /// In cells per second.
    double Speed() {
        m_battle.Move({m_soldier.Id}, kX + 45, kY);
        const auto ticksTo = [&](int x) {
            const int start = m_battle->GlobalTick;
            EXPECT_TRUE(m_battle.RunUntil([&] { return m_soldier.X >= x; }));
            return m_battle->GlobalTick - start;
        };
        ticksTo(kX + 10);
        return 300.0 / ticksTo(kX + 40);
    }

    int Sight() const {
        int x = kX;
        while (FogAct::IsOpen(m_soldier.FogInfo->Fog, x + 1, kY)) ++x;
        return x - kX;
    }

    /// In a minute.
    int Regeneration() {
        m_soldier.Life = m_soldier.LifeTotal / 4;
        m_battle.Run(100);
        const int before = m_soldier.Life;
        m_battle.Run(600);
        return m_soldier.Life - before;
    }

    struct Hits {
        std::vector<int> Damage, Ticks;
    };
    /// On somebody without armour, from where the soldier stands.
    Hits Strike(int distance) {
        Unit& victim = PlaceStill(m_battle, 2, m_swims ? "Galley" : "Peasant", kX + distance, kY);
        victim.LifeTotal = victim.Life = 1'000'000;
        StateOf(victim).Armor = StateOf(victim).Regen = 0;
        std::ranges::fill(victim.Resist, 0);
        m_battle.Send<AICommUnitsHoldPosition>(1, [&](auto& hold) { hold.Units = {m_soldier.Id}; });
        Hits hits;
        for (int tick = 0, life = victim.Life; tick < 200; ++tick) {
            m_battle.Run();
            if (victim.Life < life) {
                hits.Damage.push_back(life - victim.Life);
                hits.Ticks.push_back(tick);
            }
            life = victim.Life;
        }
        return hits;
    }

 private:
    const bool m_swims;
    TestBattle m_battle;
    Unit& m_soldier;
};

/// They heal, shoot volleys, send wisps, need an airfield or a building, or strike only once or in need.
const std::set<std::string> kStrikeInOtherWays = {"Peasant", "Drudge",   "Priest",   "Dryad",   "Glider",
                                                  "Sapper",  "Aeronaut", "Ballista", "Catapult"};

class MeasuredTest : public ArmySceneTest {
 protected:
    /// By the names of the lines.
    std::map<std::string, double> NumbersOf(const Prototype& prototype,
                                            GradeIndex grade = GradeIndex::WithoutGrade) {
        std::map<std::string, double> numbers;
        for (const auto& group :
             Get<DeltaFieldVisualDataConverter>().GetAllFieldsForEntity(prototype, grade)) {
            for (const DeltaFieldNewData& row : group.Fields)
                numbers[row.Name] = std::strtod(row.Value.c_str(), nullptr);
        }
        return numbers;
    }
    bool HasForestHint(const Prototype& prototype) {
        const auto hints =
            Get<ArmyEntitiesRepository>().GetArmyEntity(prototype).HintsOf(GradeIndex::WithoutGrade);
        return std::ranges::any_of(hints, [](const ArmyFeatureHint* hint) {
            return hint->Title == LocalizationStringIds::TRAIT_FOREST;
        });
    }

    static void ExpectStrikes(const UnitType& type, std::map<std::string, double>& page) {
        const int range = std::max(static_cast<int>(page["Range"]), 1);
        const Measure::Hits hits = Measure(type).Strike(range);
        EXPECT_THAT(hits.Damage, testing::Contains(page["Damage"]));
        const std::size_t shots = std::max(static_cast<int>(page["Shots"]), 1);
        const long round = std::lround(10 * page["Attack time"]);
        bool isInTime = false;
        for (std::size_t i = shots; i < hits.Ticks.size(); ++i)
            isInTime |= hits.Ticks[i] - hits.Ticks[i - shots] == round;
        EXPECT_TRUE(isInTime);
        EXPECT_THAT(Measure(type).Strike(range + 2).Damage, testing::IsEmpty());
    }
};

TEST_F(MeasuredTest, ASoldierIsAsHisPageSays) {
    Start();
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const UnitType*>(prototype.get());
        if (!type) continue;
        const std::string& name = type->ModelName.Str();
        SCOPED_TRACE(name);
        std::map<std::string, double> page = NumbersOf(*type);
        Measure soldier(*type);
        EXPECT_EQ(soldier.Sight(), page["Sight"]);
        EXPECT_NEAR(soldier.Speed(), page["Speed"], 0.06);
        EXPECT_EQ(soldier.Regeneration(), page["Regeneration"]);

        const bool entersWoods =
            !type->States[0]->Altitude && (type->States[0]->Pass & 1 << BattleCell::PASS_FOREST);
        EXPECT_EQ(HasForestHint(*type), entersWoods);
        if (!kStrikeInOtherWays.contains(name)) ExpectStrikes(*type, page);
    }
}

/// With all that others require, room for one more building, and somebody to build it.
class Town {
 public:
    static constexpr int kFreeX = 14, kFreeY = 16;

    explicit Town(FactionEnum faction)
        : Battle({.Width = 48, .Height = 48, .Sides = {{faction}, {FactionEnum::LIGHT}}}) {
        const std::pair<const char*, int> buildings[] = {{"Headquarters", 2}, {"Barracks", 1},
                                                         {"SiegeWorks", 0},   {"Airfield", 0},
                                                         {"School", 0},       {"HeroAltar", 2}};
        for (int x = 4; const auto& [type, level] : buildings)
            Battle.Build(1, type, std::exchange(x, x + 6), 4, level);
        Battle.Place(1, "Worker", kFreeX, kFreeY - 2);
        SetFunds(Battle, 1, 10'000, 10'000);
        Battle.Run(5);
    }

    int TicksUntil(const std::function<bool()>& done) {
        const int start = Battle->GlobalTick;
        EXPECT_TRUE(Battle.RunUntil(done));
        return Battle->GlobalTick - start;
    }
    int Food() const { return Battle.Side(1).FoodSupply; }

    TestBattle Battle;
};

/// A worker has a few steps to go, and thinks a moment.
constexpr int kTicksOfBuilder = 12;

TEST_F(MeasuredTest, ABuildingTakesTheTimeAndGivesTheFoodOnItsPage) {
    Start();
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const BuildingType*>(prototype.get());
        if (!type || type->Shipyard()) continue;
        SCOPED_TRACE(type->ModelName);
        Town town(FactionOf(*type));
        const int foodBefore = town.Food();
        ASSERT_EQ(BuyBuilding(town.Battle, 1, type->ModelName.Str(), Town::kFreeX, Town::kFreeY), 0);
        const auto site = [&] { return BuildingAt(town.Battle, Town::kFreeX + 1, Town::kFreeY + 1); };
        town.TicksUntil([&] { return site() && site()->State == BuildingStateEnum::BUILDING; });
        for (int level = 0; level < type->Levels.Count(); ++level) {
            if (level > 0) OrderFor<AICommBuildingUpgrade>(town.Battle, 1, site()->Id);
            const int ticks = town.TicksUntil(
                [&] { return site()->State == BuildingStateEnum::ACTIVE && site()->Upg == level; });
            std::map<std::string, double> page = NumbersOf(*type, static_cast<GradeIndex>(level));
            EXPECT_NEAR(ticks, 10 * page["Building time"], kTicksOfBuilder) << level;
            EXPECT_EQ(town.Food() - foodBefore, page["Gives food"]) << level;
        }
    }
}

TEST_F(MeasuredTest, ASoldierIsTrainedInTheTimeOnHisPage) {
    Start();
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const UnitType*>(prototype.get());
        if (!type || type->Category == UnitCategoryEnum::SHIP) continue;
        SCOPED_TRACE(type->ModelName);
        Town town(FactionOf(*type));
        const std::size_t before = LivingUnits(town.Battle, 1).size();
        ASSERT_EQ(BuyUnit(town.Battle, 1, type->ModelName.Str()), 0);
        const int ticks = town.TicksUntil([&] { return LivingUnits(town.Battle, 1).size() > before; });
        EXPECT_NEAR(ticks, 10 * NumbersOf(*type)["Training time"], 1);
    }
}

/// Whether it uncovers an archer who hides in a wood, so many cells away.
bool Uncovers(const Prototype& prototype, int distance) {
    std::string row(32, '.');
    row[kX + distance] = '%';
    TestBattle battle(
        {.Rows = std::vector(32, row), .Sides = {{FactionOf(prototype)}, {FactionEnum::LIGHT}}});
    if (const auto* const building = dynamic_cast<const BuildingType*>(&prototype)) {
        battle.Build(1, building->ModelName.Str(), kX - building->W / 2, kY - building->H / 2);
    } else {
        PlaceStill(battle, 1, static_cast<const UnitType&>(prototype).ModelName.Str(), kX, kY);
    }
    const Unit& archer = PlaceStill(battle, 2, "Archer", kX + distance, kY);
    battle.Run(10);
    return archer.Visible[battle.Side(1).FogPos];
}

TEST_F(MeasuredTest, WhoeverUncoversOthersIsSaidTo) {
    Start();
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const unit = dynamic_cast<const UnitType*>(prototype.get());
        const auto* const building = dynamic_cast<const BuildingType*>(prototype.get());
        const bool swims = unit && unit->Category == UnitCategoryEnum::SHIP;
        if ((!unit && !building) || swims || (unit && unit->Plane())) continue;
        const int reach = static_cast<int>(
            NumbersOf(*prototype, building ? GradeIndex::_1 : GradeIndex::WithoutGrade)["Uncovers"]);
        EXPECT_EQ(Uncovers(*prototype, std::max(reach, 3)), reach > 0)
            << (unit ? unit->ModelName : building->ModelName);
    }
}

}  // namespace
}  // namespace zarn::entity
