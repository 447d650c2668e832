/*
 * Plays many small battles between side 1 and side 2 and fails with a text when a watched unit
 * stands idle. AllMeetings crosses soldiers, enemies, grounds and orders into a list; the test
 * shuffles it, draws a window from it and adds the names in kFound. A Field turns one Meeting into
 * a battle: its constructor places both sides, lets some ticks pass and then gives the order. Play
 * steps that battle and asks the watches after each tick, and the first text that is not empty
 * ends it.
 */
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "platform/testing/SettingOr.h"
#include "server/trials/testing/IdleWatch.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/map/BattleCell.h"
#include "shared/battle/testing/BaseOrders.h"

// Everybody meets everybody: each hero, and three of each kind of soldier, come upon each kind of enemy, on
// each kind of ground, under each order. Nobody stands about for five seconds who is being hit or could
// strike somebody.
//
// Each time some dozens of the thousands of meetings are drawn. For all of them, in the release build:
// ZARN_MEETINGS=99999, which takes two minutes.
namespace zarn::server {
namespace {

constexpr int kLongestMeeting = 600;
// Counted in cells. The grounds are drawn around these columns: beside a wood the trees begin at
// column 25, so soldiers at 19 start outside them and an enemy at 26 just within.
constexpr int kSoldierX = 19, kBuildingX = 22, kEnemyX = 26, kY = 16;

struct Ground {
    const char* Name;
    std::string Row;  // the same for each y
};

const Ground kGrounds[] = {
    {"on open ground", std::string(48, '.')},
    {"beside a wood", std::string(25, '.') + std::string(23, '%')},
    {"in a wood", std::string(12, '.') + std::string(24, '%') + std::string(12, '.')},
    {"beside water", std::string(24, '.') + "," + std::string(23, '~')},
};
// Bound by index, so moving a ground in the array changes what these name. AllMeetings compares
// addresses with them, hence a meeting points into kGrounds and holds no copy.
const Ground &kOpenGround = kGrounds[0], &kBesideWater = kGrounds[3];

enum class Order { None, Attack, Hold, Patrol };
constexpr const char* kOrders[] = {"idle", "sent to attack", "on hold", "on patrol"};

struct Kind {
    std::string Name;
    FactionEnum Faction{};
    bool IsBuilding = false;
    bool Swims = false;
    bool IsHero = false;
};

/// Workers who are on their way into a site.
const Kind kBuilders{"Builders", FactionEnum::LIGHT};

struct Meeting {
    Kind Soldier;
    Kind Enemy;
    const Ground* Where;
    Order What;

    // Such as "Knight idle on open ground: Ogre". The test looks this text up in kFound, so
    // rewording an order or a ground calls for the same change in the entries there.
    std::string Name() const {
        return fmt::format("{} {} {}: {}", Soldier.Name, kOrders[static_cast<int>(What)], Where->Name,
                           Enemy.Name);
    }
};

/// Those that have found something, by their names.
const std::set<std::string> kFound = {
    "Alchemist on hold beside water: StormMage",
    "Ballista sent to attack beside a wood: Champion",
    "BoarRider on patrol beside water: HiveShip",
    "Champion on patrol beside a wood: Ghoul",
    "Copter on hold beside water: Necromancer",
    "Driller on patrol in a wood: Wolf",
    "Footman idle beside a wood: Dryad",
    "Ghoul on patrol beside water: HiveShip",
    "HiveShip on hold beside water: Paladin",
    "Knight idle on open ground: Ogre",
    "Necromancer sent to attack beside a wood: Wolf",
    "Paladin sent to attack beside water: Ironclad",
    "Pikeman idle beside a wood: Ballista",
    "Pikeman on hold on open ground: Ogre",
    "Reaper idle beside a wood: Dryad",
    "Reaper sent to attack beside a wood: Ranger",
    "Stonehorn idle beside a wood: Dryad",
    "Warchief on patrol beside water: HiveShip",
    "WindMage sent to attack beside water: Aeronaut",
};

// Takes unit and building types alike. The whole-number quotient is 0 for ids within the first
// span, which is Light, and above 0 beyond it. The flags not named in the braces stay false.
Kind KindOf(const auto& type) {
    const bool isDark = type.Id / BattleConstants::FACTION_ID_DIAP > 0;
    return {type.ModelName.Str(), isDark ? FactionEnum::DARK : FactionEnum::LIGHT};
}

std::vector<Kind> Soldiers() {
    std::vector<Kind> soldiers;
    for (const Ref<UnitType>& type : Content::Standard().All<UnitType>()) {
        const bool isArmed =
            std::ranges::any_of(type->States, [](const auto& state) { return !state->Weapons.IsEmpty(); });
        if (!isArmed || type->Scroll() || type->Interceptor() || type->Type == UnitTypeEnum::PEASANT)
            continue;
        soldiers.push_back(KindOf(*type));
        soldiers.back().IsHero = type->Hero();
        // Equality, not a test of one bit: a unit whose first state can pass something besides
        // water does not count as swimming and is tried on the other grounds too.
        soldiers.back().Swims = type->States[0]->Pass == 1 << BattleCell::PASS_WATER;
    }
    return soldiers;
}

std::vector<Meeting> AllMeetings() {
    const std::vector<Kind> soldiers = Soldiers();
    std::vector<Kind> enemies = soldiers;
    for (const char* const building : {"Garrison", "Watchtower", "BoneSpire"}) {
        enemies.push_back(KindOf(Content::Standard().Get<BuildingType>(building)));
        enemies.back().IsBuilding = true;
    }
    enemies.push_back(kBuilders);

    std::vector<Meeting> meetings;
    for (const Kind& soldier : soldiers) {
        for (const Kind& enemy : enemies) {
            for (const Ground& where : kGrounds) {
                // A pair without a ship gets 4 grounds times 4 orders, 16 meetings; with a ship on
                // either side, the 4 beside water. Builders are met on open ground alone, so a
                // ship and the builders never meet.
                if ((soldier.Swims || enemy.Swims) && &where != &kBesideWater) continue;
                if (enemy.Name == kBuilders.Name && &where != &kOpenGround) continue;
                for (const Order what : {Order::None, Order::Attack, Order::Hold, Order::Patrol})
                    meetings.push_back({soldier, enemy, &where, what});
            }
        }
    }
    return meetings;
}

class Field {
 public:
    explicit Field(const Meeting& meeting)
        : m_battle({.Rows = std::vector(32, meeting.Where->Row),
                    .Sides = {{meeting.Soldier.Faction}, {meeting.Enemy.Faction}}}) {
        PlaceSome(1, meeting.Soldier, kSoldierX);
        if (meeting.Enemy.Name == kBuilders.Name) {
            SendBuilders();
        } else if (meeting.Enemy.IsBuilding) {
            m_battle.Build(2, meeting.Enemy.Name, kBuildingX, kY);
        } else {
            PlaceSome(2, meeting.Enemy, kEnemyX);
        }
        m_battle.Run(5);  // after which they see each other
        Give(meeting.What, meeting.Soldier.Swims);
    }

    /// What somebody does wrong within a minute.
    std::string Play() {
        for (int tick = 0; tick < kLongestMeeting; ++tick) {
            m_battle.Run();
            for (auto& [side, watch] : m_watches) {
                // 3 - side is the opponent: 2 for side 1 and 1 for side 2. Both sides are watched,
                // so an enemy that stands about is a fault as well.
                const std::string fault = watch.Look(m_battle, m_battle.Side(3 - side));
                if (!fault.empty()) return fault;
            }
        }
        return "";
    }

 private:
    /// Three soldiers, but a hero alone. Large ships cannot pass each other without room.
    void PlaceSome(int side, const Kind& kind, int x) {
        const int gap = kind.Swims ? 4 : 2;
        for (int i = 0; i < (kind.IsHero ? 1 : 3); ++i)
            m_watches.emplace_back(side, m_battle.Place(side, kind.Name, x, kY + i * gap));
    }

    // No watch is added for the workers, so in this meeting only the soldiers of side 1 can be at
    // fault. If the purchase fails, that is recorded and the meeting is still played.
    void SendBuilders() {
        SetFunds(m_battle, 2, 1000, 1000);
        m_battle.Build(2, "Headquarters", kBuildingX, kY + 5);
        for (const int y : {kY - 1, kY + 1}) m_battle.Place(2, "Worker", kBuildingX, y);
        m_battle.Run(10);  // lifts the dark around them
        EXPECT_EQ(BuyBuilding(m_battle, 2, "Barracks", kBuildingX, kY - 5), AICommErrorCodes::SUCCESS);
    }

    void Give(Order order, bool swims) {
        const std::vector<Unit*> enemies = LivingUnits(m_battle, 2);
        // A building is the target only where no unit lives on side 2; with the builders it is a
        // worker. The cast brings both branches to their common base, which the conditional needs.
        const Dynamic& enemy =
            enemies.empty() ? static_cast<const Dynamic&>(*m_battle.Side(2).Buildings[0]) : *enemies[0];
        const std::vector<Unit*> soldiers = LivingUnits(m_battle, 1);
        Array<int> units(static_cast<int>(soldiers.size()));
        std::ranges::transform(soldiers, units.begin(), [](const Unit* un) { return un->Id; });
        switch (order) {
            case Order::None:
                break;
            case Order::Attack:
                m_battle.Send<AICommUnitsMove>(1, [&](AICommUnitsMove& move) {
                    move.Units = units;
                    move.X = kEnemyX;
                    move.Y = kY;
                    move.ObjId = enemy.Id;
                    move.ObjCategory = static_cast<std::int8_t>(enemy.DynCategory);
                });
                break;
            case Order::Hold:
                m_battle.Send<AICommUnitsHoldPosition>(1, [&](auto& hold) { hold.Units = units; });
                break;
            case Order::Patrol:
                m_battle.Send<AICommUnitsPatrolTargeting>(1, [&](auto& patrol) {
                    patrol.Units = units;
                    // Patrol points are in hundredths of a cell, unlike the cells of the move
                    // above. Ships go between columns 26 and 32, on the water; others between 19
                    // and 24, short of column 25 where the water begins.
                    patrol.X1 = (swims ? kEnemyX : kSoldierX) * 100;
                    patrol.X2 = (swims ? kEnemyX + 6 : kEnemyX - 2) * 100;
                    patrol.Y1 = patrol.Y2 = kY * 100;
                });
        }
    }

    TestBattle m_battle;
    std::vector<std::pair<int, IdleWatch>> m_watches;  // with their sides
};

TEST(Meetings, NobodyStandsAboutAmongEnemies) {
    std::vector<Meeting> meetings = AllMeetings();
    // The fixed seed gives the same order from run to run, so ZARN_FIRST can step through the
    // list. A new kind in the content changes what is drawn.
    std::ranges::shuffle(meetings, std::mt19937(1));
    const std::size_t first = SettingOr("ZARN_FIRST", 0), count = SettingOr("ZARN_MEETINGS", 40);
    for (std::size_t i = 0; i < meetings.size(); ++i) {
        const std::string name = meetings[i].Name();
        // With ZARN_FIRST=40 and ZARN_MEETINGS=40 these are numbers 40 to 79. Asking i >= first
        // beforehand keeps the unsigned difference from wrapping round.
        if ((i >= first && i - first < count) || kFound.contains(name))
            EXPECT_EQ(Field(meetings[i]).Play(), "") << name;
    }
}

}  // namespace
}  // namespace zarn::server
