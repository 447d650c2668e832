/*
 * Plays small battles and compares what happens in them with the numbers on the entity pages.
 * Measure watches one soldier, Town times building and training, and Casting plays one scroll;
 * each sets up its own TestBattle, so no measurement disturbs another. The fixture turns a page
 * into a map from line name to number, where a line that is not there reads as 0. Tests that need
 * levels and equipment call GrowUp before Start and hand the kept account to the battle as
 * loadout, so that page and battle count the same bonuses. Battles count in ticks, ten to a
 * second.
 */
#include <cmath>
#include <map>
#include <set>

#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/collections/DictionaryUtils.h"
#include "server/game/account/Profile.h"
#include "shared/battle/combat/testing/Fights.h"
#include "shared/battle/commands/BuildingCommands.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/fog/Fog.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/state/BattleConstants.h"
#include "shared/battle/state/map/BattleCell.h"
#include "shared/battle/state/map/FogInfo.h"
#include "shared/battle/state/map/GoldMine.h"
#include "shared/battle/testing/BaseOrders.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

// What a page says in numbers is measured in a small battle.
namespace zarn::entity {
namespace {

// The cell where the measured one stands. Distances are added to kX, so kX plus the distance must
// stay inside the map, which is 64 cells wide in Measure and 32 in Uncovers and Casting.
constexpr int kX = 10, kY = 16;

// The faction follows from the id alone: ids below the constant are LIGHT, and that id and those
// above are DARK.
FactionEnum FactionOf(const Entity& rule) {
    return rule.Id < BattleConstants::FACTION_ID_DIAP ? FactionEnum::LIGHT : FactionEnum::DARK;
}

/// Somebody without armour whom nothing kills.
Unit& PlaceVictim(TestBattle& battle, int x, int y, std::string_view type = "Peasant") {
    // Without armour, resistance and regeneration, the life lost is exactly the damage dealt. A
    // million of life outlasts the longest measurement, so hits go on to the end.
    Unit& victim = PlaceStill(battle, 2, type, x, y);
    victim.LifeTotal = victim.Life = 1'000'000;
    StateOf(victim).Armor = StateOf(victim).Regen = 0;
    std::ranges::fill(victim.Resist, 0);
    return victim;
}

/// One soldier of the player's on a plain, or on a lake.
class Measure {
 public:
    // Whoever can pass water and nothing else gets a lake. The rows are 64 wide because Speed
    // sends the soldier to x = 55.
    Measure(const UnitType& type, const Ref<Account>& player)
        : m_swims(type.States[0]->Pass == 1 << BattleCell::PASS_WATER),
          m_battle({.Rows = std::vector(32, std::string(64, m_swims ? '~' : '.')),
                    .Sides = {{.Faction = FactionOf(type), .Loadout = player}, {FactionEnum::LIGHT}}}),
          m_soldier(m_battle.Place(1, type.ModelName.Str(), kX, kY)) {
        m_battle.Run(5);
    }

    int Health() const { return m_soldier.LifeTotal; }

    /// In cells per second.
    double Speed() {
        m_battle.Move({m_soldier.Id}, kX + 45, kY);
        const auto ticksTo = [&](int x) {
            const int start = m_battle->GlobalTick;
            EXPECT_TRUE(m_battle.RunUntil([&] { return m_soldier.X >= x; }));
            return m_battle->GlobalTick - start;
        };
        // The first ten cells are walked but not counted, so that turning and setting out do not
        // spoil the result.
        ticksTo(kX + 10);
        // Thirty cells at ten ticks to a second make 300 / ticks: 100 ticks would be 3 cells per
        // second.
        return 300.0 / ticksTo(kX + 40);
    }

    // Walks to the right until the first cell that is not open, so open cells up to x = 17 give 7.
    // It starts from kX and not from the soldier, so it must be asked before Speed moves him.
    int Sight() const {
        int x = kX;
        while (FogAct::IsOpen(m_soldier.FogInfo->Fog, x + 1, kY)) ++x;
        return x - kX;
    }

    /// In a minute.
    int Regeneration() {
        // At full life there would be nothing to regain, so he starts from a quarter. The 100
        // ticks after it are not counted, and the 600 that are make one minute.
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
        Unit& victim = PlaceVictim(m_battle, kX + distance, kY, m_swims ? "Galley" : "Peasant");
        // He must not walk up to the victim, or a strike from beyond his range would be measured
        // as if it had reached.
        m_battle.Send<AICommUnitsHoldPosition>(1, [&](auto& hold) { hold.Units = {m_soldier.Id}; });
        Hits hits;
        // Watches for 20 seconds. Hits that land in the same tick are seen as one loss: two of 12
        // in one tick are noted as a single 24.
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
    // Must stay before m_battle, whose map is made from it, as members are initialized in the
    // order of their declaration.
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
        // Lines with the same name in a later group replace earlier ones. Tests read the map with
        // [], which adds a missing line as 0, so they ask contains for a name before they read it.
        std::map<std::string, double> numbers;
        for (const auto& group :
             Get<DeltaFieldVisualDataConverter>().GetAllFieldsForEntity(prototype, grade)) {
            for (const DeltaFieldNewData& row : group.Fields) numbers[row.Name] = NumberIn(row.Value);
        }
        return numbers;
    }
    /// What equipment adds stands behind it, in a colour.
    static double NumberIn(const std::string& value) {
        // In "12<color> +3" the first strtod stops at the tag and gives 12, and the second starts
        // at the plus sign and gives 3, in all 15. A value that does not begin with a number
        // counts as 0.
        const std::size_t bonus = value.find("> +");
        return std::strtod(value.c_str(), nullptr) +
               (bonus == std::string::npos ? 0 : std::strtod(&value[bonus + 2], nullptr));
    }

    /// Everything has its highest level, and whoever can wears a whole set of the best items.
    void GrowUp() {
        AtServer([this] {
            Account& account = Player.Account();
            for (const Ref<UpgradeLevel>& level : Player.Server.Rules.All<UpgradeLevel>()) {
                // Levels that belong neither to a unit nor to a building go to the scrolls.
                auto& levels = level->Type == UpgradeTypeEnum::UNIT       ? account.Units->Units
                               : level->Type == UpgradeTypeEnum::BUILDING ? account.Buildings->Buildings
                                                                          : account.Scrolls->Scrolls;
                if (!levels.Contains(level)) levels.Add(level);
            }
            for (const Ref<EquipmentLevelType>& item : Player.Server.Rules.All<EquipmentLevelType>()) {
                // Only items of the third level are worn, so that no weaker piece takes a place in
                // the set.
                if (item->Level != 3) continue;
                auto& wearers =
                    DictionaryUtils::InnerOf(account.Equipment->EquipmentsOnByTypeAndEntityId, item->Type);
                for (const auto& [wearer, actions] : item->ActionsByTypeId) {
                    auto& worn = DictionaryUtils::InnerOf(wearers, wearer);
                    // Places are filled in the order of the rules, four for a hero's item and
                    // three for others, and further items are passed over.
                    if (worn.Count() < (item->Type == CardTypeEnum::HERO ? 4 : 3)) worn.Add(item);
                }
            }
        });
    }
    bool HasForestHint(const Prototype& prototype) {
        const auto hints =
            Get<ArmyEntitiesRepository>().GetArmyEntity(prototype).HintsOf(GradeIndex::WithoutGrade);
        return std::ranges::any_of(hints, [](const ArmyFeatureHint* hint) {
            return hint->Title == LocalizationStringIds::TRAIT_FOREST;
        });
    }

    static void ExpectStrikes(const UnitType& type, const Ref<Account>& player,
                              std::map<std::string, double>& page) {
        // A page without a range, or with 0, means striking the next cell.
        const int range = std::max(static_cast<int>(page["Range"]), 1);
        const Measure::Hits hits = Measure(type, player).Strike(range);
        // One hit with the damage of the page is enough, since shots that land in the same tick
        // are added up.
        EXPECT_THAT(hits.Damage, testing::Contains(page["Damage"]));
        const std::size_t shots = std::max(static_cast<int>(page["Shots"]), 1);
        const long round = std::lround(10 * page["Attack time"]);
        // With several shots to a round, a hit is compared with the one a whole round earlier. For
        // 2 shots and 1.5 seconds, hits at ticks 4, 6, 19 and 21 fit, as 19 - 4 = 15. One matching
        // pair is enough, but with too few hits to make a pair the test fails.
        bool isInTime = false;
        for (std::size_t i = shots; i < hits.Ticks.size(); ++i)
            isInTime |= hits.Ticks[i] - hits.Ticks[i - shots] == round;
        EXPECT_TRUE(isInTime);
        // A new battle, since the first one already has a victim within reach.
        EXPECT_THAT(Measure(type, player).Strike(range + 2).Damage, testing::IsEmpty());
    }
};

TEST_F(MeasuredTest, ASoldierWithLevelsAndEquipmentIsAsHisPageSays) {
    GrowUp();
    Start();
    const Ref<Account> player = server::LoadoutOf(Kept());
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const UnitType*>(prototype.get());
        if (!type) continue;
        const std::string& name = type->ModelName.Str();
        SCOPED_TRACE(name);
        std::map<std::string, double> page = NumbersOf(*type);
        // Sight counts from the starting cell, so it is measured before Speed, and Regeneration
        // comes last because it wounds him.
        Measure soldier(*type, player);
        EXPECT_EQ(soldier.Health(), page["Health"]);
        EXPECT_EQ(soldier.Sight(), page["Sight"]);
        EXPECT_NEAR(soldier.Speed(), page["Speed"], 0.06);
        EXPECT_EQ(soldier.Regeneration(), page["Regeneration"]);

        // The shift binds tighter than the &, so this tests the forest bit of Pass. Those who fly
        // may pass a wood too, but do not enter it.
        const bool entersWoods =
            !type->States[0]->Altitude && (type->States[0]->Pass & 1 << BattleCell::PASS_FOREST);
        EXPECT_EQ(HasForestHint(*type), entersWoods);
        if (!kStrikeInOtherWays.contains(name)) ExpectStrikes(*type, player, page);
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
        // The row stands at y = 4 with x = 4, 10, 16, 22, 28 and 34, which keeps the free place at
        // (14, 16) clear.
        for (int x = 4; const auto& [type, level] : buildings)
            Battle.Build(1, type, std::exchange(x, x + 6), 4, level);
        Battle.Place(1, "Worker", kFreeX, kFreeY - 2);
        // Far more than the orders should need, so that waiting for money does not lengthen the
        // measured time.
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
        // Taken before the order, and not anew for each level: the page gives the whole food of a
        // level, not what it adds to the one before.
        const int foodBefore = town.Food();
        ASSERT_EQ(BuyBuilding(town.Battle, 1, type->ModelName.Str(), Town::kFreeX, Town::kFreeY), 0);
        // Looked up again each time, one cell inside the corner where it was ordered. It is null
        // until the worker has begun, hence the check in the first wait.
        const auto site = [&] { return BuildingAt(town.Battle, Town::kFreeX + 1, Town::kFreeY + 1); };
        town.TicksUntil([&] { return site() && site()->State == BuildingStateEnum::BUILDING; });
        for (int level = 0; level < type->Levels.Count(); ++level) {
            if (level > 0) OrderFor<AICommBuildingUpgrade>(town.Battle, 1, site()->Id);
            // Both conditions are needed: just after the order for an upgrade the building may
            // still be active at its old level, and the wait would end at once.
            const int ticks = town.TicksUntil(
                [&] { return site()->State == BuildingStateEnum::ACTIVE && site()->Upg == level; });
            std::map<std::string, double> page = NumbersOf(*type, static_cast<GradeIndex>(level));
            // A page with 30 seconds allows 288 to 312 ticks.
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
        // The worker already counts, so the wait is for one more living unit and not for the
        // first.
        const std::size_t before = LivingUnits(town.Battle, 1).size();
        ASSERT_EQ(BuyUnit(town.Battle, 1, type->ModelName.Str()), 0);
        const int ticks = town.TicksUntil([&] { return LivingUnits(town.Battle, 1).size() > before; });
        EXPECT_NEAR(ticks, 10 * NumbersOf(*type)["Training time"], 1);
    }
}

TEST_F(MeasuredTest, ABuildingStandsAndShootsAsItsPageSays) {
    GrowUp();
    Start();
    const Ref<Account> player = server::LoadoutOf(Kept());
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const BuildingType*>(prototype.get());
        // For a prototype that is no building, type is null and the loop does not run at all.
        for (int level = 0; type && level < type->Levels.Count(); ++level) {
            SCOPED_TRACE(fmt::format("{} {}", type->ModelName.Str(), level));
            std::map<std::string, double> page = NumbersOf(*type, static_cast<GradeIndex>(level));
            TestBattle battle({.Sides = {{.Faction = FactionOf(*type), .Loadout = player}, {}}});
            EXPECT_EQ(battle.Build(1, type->ModelName.Str(), kX, kY, level).LifeTotal, page["Health"]);
            if (!page.contains("Damage")) continue;
            const int reach = static_cast<int>(page["Range"]);
            const Unit &near = PlaceVictim(battle, kX + reach, kY),
                       &far = PlaceVictim(battle, kX + reach + 2, kY);
            // The count starts at the first hit, so the time to aim does not matter. With an
            // attack time of 2 seconds, 19 ticks later there is still one hit, and with the
            // twentieth tick comes the second.
            ASSERT_TRUE(battle.RunUntil([&] { return LifeLost(near) > 0; }));
            EXPECT_EQ(LifeLost(near), page["Damage"]);
            battle.Run(std::lround(10 * page["Attack time"]) - 1);
            EXPECT_EQ(LifeLost(near), page["Damage"]);
            battle.Run();
            EXPECT_EQ(LifeLost(near), 2 * page["Damage"]);
            // The farther victim stood there all the time, two cells beyond the range, so it shows
            // that the range is not larger than the page says.
            EXPECT_EQ(LifeLost(far), 0);
        }
    }
}

/// Whether it uncovers an archer who hides in a wood, so many cells away.
bool Uncovers(const Prototype& prototype, int distance) {
    std::string row(32, '.');
    // Each row gets the same wood cell, so a strip of forest one cell wide runs down the map and
    // the archer stands in it.
    row[kX + distance] = '%';
    TestBattle battle(
        {.Rows = std::vector(32, row), .Sides = {{FactionOf(prototype)}, {FactionEnum::LIGHT}}});
    // A building is placed by its corner, so half its size is taken off to bring its middle to the
    // same cell: a width of 4 starts at x = 8.
    if (const auto* const building = dynamic_cast<const BuildingType*>(&prototype)) {
        battle.Build(1, building->ModelName.Str(), kX - building->W / 2, kY - building->H / 2);
    } else {
        // The cast is unchecked, so callers must pass either a building or a unit and leave
        // scrolls out.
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
        // Without such a line reach is 0, and the archer 3 cells away must stay hidden. With a
        // reach of 5 he stands 5 cells away and must be seen.
        EXPECT_EQ(Uncovers(*prototype, std::max(reach, 3)), reach > 0)
            << (unit ? unit->ModelName : building->ModelName);
    }
}

/// A scroll is played among all that scrolls are for.
class Casting {
 public:
    // The whole play happens in the constructor, and Mana, Duration and Hits hold the results
    // afterwards.
    Casting(const ScrollType& type, const Ref<Account>& player)
        : m_battle({.Rows = Meadow(),
                    .Sides = {{.Loadout = player, .Scrolls = {{type.Id, 1}}}, {FactionEnum::DARK}}}) {
        m_battle.Side(1).Mana = m_battle.Side(1).ManaMax;
        m_mine = &AddGoldMine(m_battle, 4, 4, 1000);
        m_own = &m_battle.Build(1, "Barracks", kX + 1, kY + 1);
        m_theirs = &m_battle.Build(2, "Barracks", kX - 4, kY + 1);
        m_friend = &PlaceStill(m_battle, 1, "Footman", kX + 1, kY - 1);
        m_enemy = &PlaceVictim(m_battle, kX, kY);
        m_flyer = &PlaceStill(m_battle, 2, "DreadWing", kX, kY - 1);
        m_battle.Run(5);
        // Counted before the scroll is played, so that whatever is summoned shows as a surplus in
        // IsAtWork.
        m_before = CountOwn();

        const int mana = m_battle.Side(1).Mana;
        // Only these three effects are aimed at an object. For the others ObjId stays as it was
        // and the point alone counts.
        const std::map<ScrollActEnum, int> targets = {
            {ScrollActEnum::LOCK_DOWN_BUILDING, m_theirs->Id},
            {ScrollActEnum::UNIT_TRAIN_HASTE_PERC, m_own->Id},
            {ScrollActEnum::GOLD_HARVEST_INC_PER_TURN_ABS, m_mine->Id}};
        EXPECT_EQ(m_battle.Send<AICommScroll>(1,
                                              [&](AICommScroll& order) {
                                                  order.ScrollId = type.Id;
                                                  // The order takes hundredths of a cell, so cell 10
                                                  // is sent as 1000.
                                                  order.X = kX * 100;
                                                  order.Y = kY * 100;
                                                  const auto target = targets.find(type.Act1);
                                                  if (target != targets.end()) order.ObjId = target->second;
                                              }),
                  0);
        // Read right after the order and before the long run below, in which mana could grow
        // again.
        Mana = mana - m_battle.Side(1).Mana;
        // A trap waits for somebody to move, so the enemy is sent through it.
        if (type.Trap()) m_battle.Move({m_enemy->Id}, kX + 15, kY);
        for (int tick = 1, life = m_enemy->Life; tick < 700; ++tick) {
            m_battle.Run();
            // Overwritten as long as an effect is seen, so the last such tick remains: one seen
            // until tick 150 gives 150, to compare with 15 seconds on the page. It stays 0 if none
            // is ever seen.
            if (IsAtWork()) Duration = tick;
            if (m_enemy->Life < life) {
                Hits.Damage.push_back(life - m_enemy->Life);
                Hits.Ticks.push_back(tick);
            }
            life = m_enemy->Life;
        }
    }

    int Mana = 0, Duration = 0;
    Measure::Hits Hits;

 private:
    static std::vector<std::string> Meadow() {
        std::vector<std::string> rows(32, std::string(32, '.'));
        rows[kY - 2][kX] = 'T';
        return rows;
    }
    std::size_t CountOwn() const {
        // Places in the list may be null or hold a fallen building, and neither counts.
        const auto stands = [](const Ref<Building>& bu) { return bu && bu->Life > 0; };
        return LivingUnits(m_battle, 1).size() + std::ranges::count_if(m_battle.Side(1).Buildings, stands);
    }
    bool IsAtWork() const {
        const auto feels = [](const Dynamic* object) {
            // An entry with the value 0 may remain in the map when an effect is over, so the value
            // decides and not the entry.
            return std::ranges::any_of(std::span(object->AuraEffectMap.Data(), object->AuraEffectMap.Count()),
                                       [](const auto& effect) { return effect.second != 0; });
        };
        // Each kind of scroll leaves another trace: somebody summoned, a trap, changed trees, a
        // mine whose tick lies ahead, or an effect on one of the five placed around. One trace is
        // enough.
        return CountOwn() > m_before || !m_battle->ScrollTraps.IsEmpty() ||
               !m_battle->TreesBuffed.IsEmpty() || m_mine->ScrollTick > m_battle->GlobalTick ||
               std::ranges::any_of(
                   std::initializer_list<const Dynamic*>{m_own, m_theirs, m_friend, m_enemy, m_flyer}, feels);
    }

    TestBattle m_battle;
    GoldMine* m_mine;
    Building *m_own, *m_theirs;
    Unit *m_friend, *m_enemy, *m_flyer;
    std::size_t m_before = 0;
};

TEST_F(MeasuredTest, AScrollCostsAndDoesWhatItsPageSays) {
    GrowUp();
    Start();
    const Ref<Account> player = server::LoadoutOf(Kept());
    for (const Ref<Prototype>& prototype : Army()) {
        const auto* const type = dynamic_cast<const ScrollType*>(prototype.get());
        // These need a hero who has fallen, or somebody to copy: ScrollCastingTest.
        if (!type || type->Act1 == ScrollActEnum::RESURRECT_HERO_LIFE_PERC ||
            type->Act1 == ScrollActEnum::MIRROR_IMAGE)
            continue;
        SCOPED_TRACE(type->Icon);
        std::map<std::string, double> page = NumbersOf(*type);
        const Casting scroll(*type, player);
        EXPECT_EQ(scroll.Mana, page["Mana"]);
        // Half a second of tolerance, as the last tick of an effect need not fall exactly on the
        // end.
        if (page.contains("Duration")) EXPECT_NEAR(scroll.Duration, 10 * page["Duration"], 5);
        if (!page.contains("Damage") || scroll.Hits.Damage.empty()) continue;
        // Most stones and hail fall beside him.
        EXPECT_LE(std::ranges::max(scroll.Hits.Damage), page["Damage"]);
        // With several shots the first two hits may belong to one round, so their distance would
        // not be the attack time.
        if (scroll.Hits.Ticks.size() > 1 && !page.contains("Shots"))
            EXPECT_EQ(scroll.Hits.Ticks[1] - scroll.Hits.Ticks[0], std::lround(10 * page["Attack time"]));
    }
}

}  // namespace
}  // namespace zarn::entity
