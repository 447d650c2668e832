/*
 * Takes the records of the content one after another, uses them in small battles and measures
 * whether something changed. Most tests build a fresh Gathering of two allied armies, measure, act
 * through side 1 or a unit put at the centre, run some ticks and measure again. For auras,
 * EffectsOf lists what is promised and Unfelt waits until somebody feels it; for boosts and
 * talents, numbers with and without them are compared. Quests are tried with a table of deeds,
 * matched exactly. Since the tests loop over the content, a new record is taken in without a new
 * test.
 */
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "server/content/Loadout.h"
#include "server/content/QuestConditions.h"
#include "server/content/missions/Mission.h"
#include "server/content/reading/Catalog.h"
#include "shared/battle/combat/auras/Auras.h"
#include "shared/battle/combat/damage/DamageFormula.h"
#include "shared/battle/combat/shots/Shots.h"
#include "shared/battle/combat/testing/Fights.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/BoostType.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/FlagType.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/state/AICommErrorCodes.h"
#include "shared/battle/state/combat/Aura.h"
#include "shared/battle/state/combat/Bullet.h"
#include "shared/battle/state/goals/Flag.h"
#include "shared/battle/state/goals/QuestInBattle.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/results/BattleHistories.h"
#include "shared/battle/state/sides/BattleAlliance.h"
#include "shared/battle/state/units/Hero.h"
#include "shared/battle/state/units/UnitKinds.h"
#include "shared/battle/testing/BaseOrders.h"
#include "shared/battle/units/life/CreateUnitSystem.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/talents/Talents.h"

// Everything in the content does what its text says: it is used in a small battle, and what it speaks of
// changes.
namespace zarn::server {
namespace {

constexpr int kCentre = 16;
constexpr int kLongWait = 600;

const Content& Rules() { return Content::Standard(); }

// The name is more than a label: tests hand it back to Place and Build to set up the very type
// they are looking at. A type without a name becomes "?".
std::string NameOf(const Entity& rule) {
    return Rules().Names().NameOf(rule.recordType().Name, rule.Id).value_or("?");
}

bool IsDark(const Entity& rule) { return rule.Id / BattleConstants::FACTION_ID_DIAP > 0; }

template <class T>
Map<int, int> OneOfEach() {
    Map<int, int> counts{Present};
    for (const Ref<T>& type : Rules().All<T>()) counts.Add(type->Id, 1);
    return counts;
}

/// With a tree for those who ask for one.
std::vector<std::string> Clearing() {
    std::vector<std::string> rows(32, std::string(32, '.'));
    rows[kCentre - 3][kCentre] = 'T';
    return rows;
}

/// Two armies with all kinds that auras tell apart, within three cells of the centre. Sides 1 and 2 are the
/// Light and the Dark of one, 3 and 4 those of the other.
class Gathering {
 public:
    Gathering() {
        // Side 1 brings side 2 with it, and side 3 brings side 4, the Dark soldiers going to side
        // + 1. The armies stand in rows 14 and 18, two cells to either side of the centre row.
        for (const int side : {1, 3}) {
            const int row = side == 1 ? 14 : 18;
            battle.Side(side).Mana = 1000;
            battle.Build(side, "Barracks", side == 1 ? 13 : 17, 15);
            const std::tuple<int, const char*, int> soldiers[] = {
                {side, "Ballista", 14},  {side, "Footman", 15},       {side, "Copter", 16},
                {side + 1, "Ghoul", 17}, {side + 1, "DreadWing", 18}, {side, "Peasant", 16}};
            for (const auto& [owner, type, x] : soldiers) PlaceStill(battle, owner, type, x, row);
        }
    }

    /// Of its own faction, between the two armies.
    Unit& Enter(const UnitType& type) {
        // Sides 1 and 2 are both of alliance 1, so ForEach(true) means friends of the newcomer
        // whichever faction it has.
        return battle.Place(IsDark(type) ? 2 : 1, NameOf(type), kCentre, kCentre);
    }

    /// On the centre, and on whatever of it the scroll asks for.
    int Cast(const ScrollType& type) {
        // The order counts in hundredths of a cell, so the centre is 1600. What ObjId holds
        // depends on the act: the id of an own footman, of an enemy or own building, or, for
        // raising a hero, the id of the type and not of a unit.
        return battle.Send<AICommScroll>(1, [&](AICommScroll& order) {
            order.ScrollId = type.Id;
            order.X = order.Y = kCentre * 100;
            if (type.Act1 == ScrollActEnum::MIRROR_IMAGE) order.ObjId = FindUnit(battle, 1, "Footman")->Id;
            if (type.Act1 == ScrollActEnum::LOCK_DOWN_BUILDING) order.ObjId = battle.Side(3).Buildings[0]->Id;
            if (type.Act1 == ScrollActEnum::RESURRECT_HERO_LIFE_PERC)
                order.ObjId = battle.UnitTypeOf(1, "Paladin").Id;
            if (type.Act1 == ScrollActEnum::UNIT_TRAIN_HASTE_PERC)
                order.ObjId = battle.Side(1).Buildings[0]->Id;
        });
    }

    int LifeOf(bool isFriend) {
        int sum = 0;
        ForEach(isFriend, [&](const Dynamic& object) { sum += object.Life; });
        return sum;
    }

    // Friends are sides 1 and 2, enemies 3 and 4, which is id + 2. Empty places in the lists and
    // objects whose life is gone are passed over, so LifeOf counts the living alone.
    void ForEach(bool isFriend, auto&& visit) {
        for (const int id : {1, 2}) {
            const BattleSide& side = battle.Side(isFriend ? id : id + 2);
            for (const Ref<Unit>& un : side.Units) {
                if (un && un->Life > 0) visit(*un);
            }
            for (const Ref<Building>& bu : side.Buildings) {
                if (bu && bu->Life > 0) visit(*bu);
            }
        }
    }

    TestBattle battle{
        {.Rows = Clearing(),
         .Sides = {{.Alliance = 1, .Scrolls = OneOfEach<ScrollType>(), .Boosts = OneOfEach<BoostType>()},
                   {.Faction = FactionEnum::DARK, .Alliance = 1},
                   {.Alliance = 2},
                   {.Faction = FactionEnum::DARK, .Alliance = 2}}}};
};

/// One effect of an aura, as its type names it.
struct Effect {
    AuraEffectEnum Kind;
    bool Raises;
    bool IsForFriends;
    // The default order lets a std::set hold these and merges repeats. The same kind raised for
    // friends and lowered for enemies stays two effects, each to be felt.
    auto operator<=>(const Effect&) const = default;
};

// Kinds and values are parallel arrays. A value of -20 for enemies becomes a lowering effect,
// which Unfelt looks for as a sum below 0; a value of 0 falls in with the negative ones.
std::set<Effect> EffectsOf(const AuraType& aura) {
    std::set<Effect> effects;
    for (int i = 0; i < aura.AllyEffects.Length(); ++i)
        effects.insert({aura.AllyEffects[i], aura.AllyValues[i] > 0, true});
    for (int i = 0; i < aura.EnemyEffects.Length(); ++i)
        effects.insert({aura.EnemyEffects[i], aura.EnemyValues[i] > 0, false});
    return effects;
}

/// The dead have some, and mines and trees others: AbilitiesTest, UnitLifeTest and ScrollCastingTest.
bool IsFeltByLivingSoldiers(const Effect& effect) {
    // Leans on the order of the enum: whatever is declared at or after REBORN_LIFE_PERC is left
    // out, so the place of a new kind there decides whether it is waited for.
    return effect.Kind < AuraEffectEnum::REBORN_LIFE_PERC &&
           effect.Kind != AuraEffectEnum::GOLD_HARVEST_INC_PER_TURN_ABS &&
           effect.Kind != AuraEffectEnum::LUMBER_HARVEST_INC_PER_TURN_ABS;
}

int Felt(const Battle& battle, const Dynamic& object, AuraEffectEnum kind) {
    const Unit* const un = ObjectAs<Unit>(&object);
    // A stun is kept as the tick at which it ends rather than as a sum. It comes out as 1 or 0,
    // and as 0 for a building.
    if (kind == AuraEffectEnum::STUN) return un && un->StunnedUntilTick > battle.GlobalTick;
    return object.AuraEffect(kind);
}

/// Waits until somebody has felt each effect, and names those that nobody has.
std::string Unfelt(Gathering& crowd, const AuraType& aura) {
    std::set<Effect> missing = EffectsOf(aura);
    std::erase_if(missing, std::not_fn(IsFeltByLivingSoldiers));
    // An effect is struck off once one object has felt it in the promised direction, so different
    // effects may be felt at different moments and by different objects. If nothing is left to
    // wait for, no tick is run and the answer is empty.
    for (int tick = 0; tick < kLongWait && !missing.empty(); ++tick) {
        crowd.battle.Run();
        std::erase_if(missing, [&](const Effect& effect) {
            bool isFelt = false;
            crowd.ForEach(effect.IsForFriends, [&](const Dynamic& object) {
                const int felt = Felt(crowd.battle, object, effect.Kind);
                isFelt |= effect.Raises ? felt > 0 : felt < 0;
            });
            return isFelt;
        });
    }
    std::string names;
    for (const Effect& effect : missing) names += fmt::format("{} ", effect.Kind);
    return names;
}

/// When whatever has laid auras is gone, nobody feels anything any more.
void ExpectNothingStays(Gathering& crowd) {
    crowd.battle.Run(kLongWait);
    for (const bool isFriend : {true, false}) {
        crowd.ForEach(isFriend, [&](const Dynamic& object) {
            // The map may keep its entries; what has to come back to 0 is each sum in it.
            for (const auto& [effect, sum] :
                 std::span(object.AuraEffectMap.Data(), object.AuraEffectMap.Count()))
                EXPECT_EQ(sum, 0) << object.TypeId() << ' ' << fmt::format("{}", effect);
        });
    }
}

std::vector<const AuraType*> AurasOfWeapons(const UnitType& type) {
    std::vector<const AuraType*> auras;
    for (const Ref<UnitStateType>& state : type.States) {
        for (const Ref<WeaponType>& weapon : state->Weapons) {
            if (weapon->Aura) auras.push_back(weapon->Aura.get());
        }
    }
    return auras;
}

/// All but those of passive abilities, which are for the hero itself or for a single victim.
std::vector<const AuraType*> AurasOf(const UnitType& type) {
    if (type.Scroll()) return {};
    std::vector<const AuraType*> auras = AurasOfWeapons(type);
    for (const Ref<AbilityType>& ability : type.Ability) {
        // The ability's own aura comes first, and its weapon's stands in when it has none. With
        // neither, aura is null and the next line passes over it.
        const Ref<AuraType>& aura = ability->Aura || !ability->Weapon ? ability->Aura : ability->Weapon->Aura;
        if (aura && ability->Type != AbilityTypeEnum::PASSIVE) auras.push_back(aura.get());
    }
    return auras;
}

TEST(Promises, AurasOfUnitsAreFelt) {
    for (const Ref<UnitType>& type : Rules().All<UnitType>()) {
        for (const AuraType* const aura : AurasOf(*type)) {
            SCOPED_TRACE(fmt::format("{} {}", NameOf(*type), aura->Id));
            // New for each aura: in a crowd used before, an effect left by another aura could pass
            // for this one.
            Gathering crowd;
            Unit& un = crowd.Enter(*type);
            // A hero lays its aura by using the ability, aimed at row 18 where the enemy army
            // stands. Others get no order and are left to themselves.
            if (un.Hero) UseAbility(crowd.battle, un, kCentre, kCentre + 2);
            EXPECT_EQ(Unfelt(crowd, *aura), "");
            // The source must fall first, or it could lay the aura afresh while the check waits
            // for it to wear off.
            Kill(crowd.battle, un);
            ExpectNothingStays(crowd);
        }
    }
}

TEST(Promises, AurasOfBuildingsAreFelt) {
    for (const Ref<BuildingType>& type : Rules().All<BuildingType>()) {
        // Only the first level is looked at. The building is not torn down afterwards, so there is
        // no check that its aura goes away.
        const AuraType* const aura = type->Levels[0]->Aura.get();
        if (!aura) continue;
        Gathering crowd;
        crowd.battle.Build(IsDark(*type) ? 2 : 1, NameOf(*type), kCentre - 1, 10);
        EXPECT_EQ(Unfelt(crowd, *aura), "") << NameOf(*type);
    }
}

TEST(Promises, AurasOfScrollsAreFelt) {
    for (const Ref<ScrollType>& type : Rules().All<ScrollType>()) {
        std::vector<const AuraType*> auras;
        // Auras can come from the weapons of a unit tied to the scroll as well as from the scroll
        // itself. AurasOf returns nothing for units with Scroll(), so their weapons have to be
        // reached from here.
        if (type->UnType) auras = AurasOfWeapons(*type->UnType);
        // An image has the half for enemies: ScrollCastingTest.
        if (type->Aura && type->Act1 != ScrollActEnum::MIRROR_IMAGE) auras.push_back(type->Aura.get());
        for (const AuraType* const aura : auras) {
            SCOPED_TRACE(NameOf(*type));
            Gathering crowd;
            EXPECT_EQ(crowd.Cast(*type), AICommErrorCodes::SUCCESS);
            EXPECT_EQ(Unfelt(crowd, *aura), "");
            // Nobody is killed beforehand here: what the scroll brought or laid must end by itself
            // within the wait.
            ExpectNothingStays(crowd);
        }
    }
}

TEST(Promises, ScrollsHurtEnemiesOrBringSomebody) {
    for (const Ref<ScrollType>& type : Rules().All<ScrollType>()) {
        const bool brings = type->Type == ScrollTypeEnum::SUMMON;
        if (type->Type != ScrollTypeEnum::ATTACK && !brings) continue;
        Gathering crowd;
        TestBattle& battle = crowd.battle;
        // Somebody must have fallen before a scroll that raises a hero can work; Cast names the
        // same Paladin.
        Kill(battle, battle.Place(1, "Paladin", 5, 5));
        battle.Run(25);
        const Unit& walker = PlaceStill(battle, 3, "Footman", kCentre, kCentre);
        // Measured once the walker stands there, so that its arrival is not taken for an effect.
        // Bringing must lift the summed life of the friends above this, attacking must push that
        // of the enemies below it.
        const int before = crowd.LifeOf(brings);
        EXPECT_EQ(crowd.Cast(*type), AICommErrorCodes::SUCCESS);
        battle.Move({walker.Id}, kCentre, 22);
        const auto works = [&] {
            return brings ? crowd.LifeOf(true) > before : crowd.LifeOf(false) < before;
        };
        EXPECT_TRUE(battle.RunUntil(works, 100)) << NameOf(*type);
    }
}

TEST(Promises, WhoeverBombardsAPlaceSparesFriendsThere) {
    const auto bombards = [](const Ref<UnitStateType>& state) {
        return (state->Spec & UnitStateSpecType::SPEC_BOMBARD) != 0;
    };
    for (const Ref<UnitType>& type : Rules().All<UnitType>()) {
        // The bombarding state may be any of the type's, not just its first. Ships are passed
        // over; Clearing has no water for them.
        if (std::ranges::none_of(type->States, bombards) || type->Category == UnitCategoryEnum::SHIP)
            continue;
        Gathering crowd;
        const Unit& friendly = PlaceStill(crowd.battle, 1, "Footman", kCentre, kCentre);
        const Unit& enemy = PlaceStill(crowd.battle, 3, "Footman", kCentre, kCentre + 1);
        const Unit& gun = crowd.battle.Place(IsDark(*type) ? 2 : 1, NameOf(*type), kCentre, 28);
        crowd.battle.Send<AICommUnitsBombard>(gun.SideId, [&](AICommUnitsBombard& order) {
            order.Units = {gun.Id};
            order.X = order.Y = kCentre * 100;
        });
        // The enemy one cell from the target has to lose life first. Without that proof that shots
        // land, an unhurt friend on the very spot would show nothing.
        EXPECT_TRUE(crowd.battle.RunUntil([&] { return LifeLost(enemy) > 0; })) << NameOf(*type);
        EXPECT_EQ(LifeLost(friendly), 0) << NameOf(*type);
    }
}

/// The one is said to ride down archers, the other to trample whoever runs.
TEST(Promises, RidersStrikeWhoeverRunsFromThem) {
    constexpr int kStart = 4, kFlight = 40;
    for (const auto& [rider, faction] :
         {std::pair{"Knight", FactionEnum::LIGHT}, {"BoarRider", FactionEnum::DARK}}) {
        for (const auto& [dx, dy] : {std::pair{1, 0}, {0, 1}, {1, 1}}) {
            // Along an axis the archer starts at 7 and heads for 44, and on the diagonal from 7, 7
            // to 44, 44, which fits in 64 cells. The head start of 3 cells must be made up and the
            // archer killed within 200 ticks.
            TestBattle battle({.Width = 64, .Height = 64, .Sides = {{faction}, {FactionEnum::LIGHT}}});
            const Unit& hunter = battle.Place(1, rider, kStart, kStart);
            Unit& archer = battle.Place(2, "Archer", kStart + 3 * dx, kStart + 3 * dy);
            battle.Run(2);
            battle.Move({archer.Id}, kStart + kFlight * dx, kStart + kFlight * dy);
            battle.Attack({hunter.Id}, archer);
            EXPECT_TRUE(battle.RunUntil([&] { return archer.Life <= 0; }, 200)) << rider << ' ' << dx << dy;
        }
    }
}

/// In a brawl everybody falls, strikes critically and is surrounded, so that each passive ability has its
/// moment.
TEST(Promises, PassiveAbilitiesFindTheirMoment) {
    for (const Ref<UnitType>& type : Rules().All<UnitType>()) {
        if (TraitsOf(type->Type).Passive == PassiveTrigger::None) continue;
        Gathering crowd;
        TestBattle& battle = crowd.battle;
        Unit& hero = crowd.Enter(*type);
        // This condition also steers the battle. Setting life back to half keeps the hero wounded
        // and going, and a new enemy with 150 life at every tenth tick gives it somebody to fell.
        // The ability counts as used once the battle's history has an action with that source.
        const auto isUsed = [&] {
            hero.Life = hero.LifeTotal / 2;
            if (battle->GlobalTick % 10 == 0) battle.Place(3, "Footman", kCentre, kCentre + 2).Life = 150;
            return std::ranges::count(battle->UnitActionHistories, SourceUnitActionEnum::PassiveAbility,
                                      &UnitActionHistory::SourceUnitActionEnum) > 0;
        };
        EXPECT_TRUE(battle.RunUntil(isUsed, kLongWait)) << NameOf(*type);
    }
}

/// What a shot would take from the target.
int Blow(TestBattle& battle, int side, const char* shooter, Dynamic& target) {
    // No shot is fired: the bullet is filled in by hand with its side and shooter, then handed to
    // CalcShotDamage. The weapon is the first of the first state in that side's own type, which is
    // how NumberOf can see what a boost has done to it.
    const Ref<Bullet> shot =
        ShotAct::TakeBullet(battle, *battle.UnitTypeOf(side, shooter).States[0]->Weapons[0]);
    shot->Side = &battle.Side(side);
    shot->Subj = FindUnit(battle, side, shooter);
    return CheckAndCalc::CalcShotDamage(battle, *shot, target, 100, false);
}

/// Says who of those whom the aura concerns takes as much from a blow as before.
std::string Unprotected(const AuraType& aura, const Effect& effect) {
    Gathering crowd;
    const Ref<AuraType> own = New<AuraType>(aura);
    std::string names;
    crowd.ForEach(effect.IsForFriends, [&](Dynamic& object) {
        // The blow comes from the other alliance: side 3 strikes friends and side 1 strikes
        // enemies. It is worked out before and after the aura with no tick between, so the aura is
        // what differs.
        const auto blow = [&] { return Blow(crowd.battle, effect.IsForFriends ? 3 : 1, "Footman", object); };
        const int before = blow();
        AddAuraSystem::addAura(crowd.battle, object, *own, effect.IsForFriends, kLongWait);
        const Unit* const un = ObjectAs<Unit>(&object);
        // Units that do not feel the effect are left out, and so are buildings. The second blow is
        // worked out only for the rest, and an equal result means that the armour did not count.
        if (un && un->AuraEffect(effect.Kind) != 0 && blow() == before)
            names += un->UnType->ModelName.Str() + ' ';
    });
    return names;
}

/// Most soldiers have none, and a percentage of none is none.
TEST(Promises, AurasOfArmourCountForEverybody) {
    for (const Ref<UnitType>& type : Rules().All<UnitType>()) {
        for (const AuraType* const aura : AurasOf(*type)) {
            for (const Effect& effect : EffectsOf(*aura)) {
                if (effect.Kind == AuraEffectEnum::ARMOR_BONUS_ABS ||
                    effect.Kind == AuraEffectEnum::ARMOR_BONUS_PERC)
                    EXPECT_EQ(Unprotected(*aura, effect), "") << NameOf(*type);
            }
        }
    }
}

/// The number of side 1 that a boost raises, or the negative one that it lowers.
int NumberOf(TestBattle& battle, ActEnum act) {
    BattleSide& own = battle.Side(1);
    // Needs the battle of a Gathering, which has a footman on side 1 and on side 3; both are
    // dereferenced at once, whatever the act.
    Unit &soldier = *FindUnit(battle, 1, "Footman"), &enemy = *FindUnit(battle, 3, "Footman");
    const UnitType& glider = battle.UnitTypeOf(1, "Glider");
    const BuildingLevelType& tower = *battle.BuildingTypeOf(1, "Tower").Levels[0];
    // clang-format off
    switch (act) {
        using enum ActEnum;
        case ATTACK:            return Blow(battle, 1, "Archer", enemy);
        case ARMOR:             return -Blow(battle, 3, "Archer", soldier);
        case SPEED:             return -soldier.SpeedCurr;
        case SIGHT:             return soldier.SightCurr;
        case RANGE:             return soldier.Weapons[0]->WeType->DistanceOriginal;
        case REGEN:             return soldier.StateType().Regen;
        // Where less is better the number is negated: a training time that falls from 200 to 180
        // goes from -200 to -180, so the caller can ask for a rise in either case.
        case TRAIN:             return -soldier.UnType->TimeTrain;
        case ENERGY_REGEN:      return glider.States[0]->EnRegen;
        case SPEED_AIR:         return glider.States[1]->Flight;
        case CONTAINER_CAPTURE: return -own.ContainerCaptureTime;
        case ATTACK_BU:         return tower.Weapons[0]->Damage[static_cast<int>(tower.Weapons[0]->DmgType1)];
        case ARMOR_BU:          return -Blow(battle, 3, "Archer", *own.Buildings[0]);
        case SIGHT_BU:          return tower.Sight;
        case RANGE_BU:          return tower.Weapons[0]->DistanceOriginal;
        case REPAIR:            return tower.Regen;
        case CONSTRUCTION:      return -tower.TimeConstr;
        case ANTIAVIA_INC:      return Blow(battle, 1, "Archer", *FindUnit(battle, 3, "Copter"));
        case AVIA_DECR:         return -Blow(battle, 3, "Copter", soldier);
        case XP:                return own.XpBoost;
        // An act without a case gives 0 before and after, and as 0 is not greater than 0 the boost
        // fails until a case is added.
        default:                return 0;
    }
    // clang-format on
}

/// They bring back what was lost: BoostUseTest and RedeploymentTest.
bool IsForTheFallen(ActEnum act) { return act >= ActEnum::REDEPLOY_HQ; }

TEST(Promises, BoostsRaiseWhatTheyName) {
    for (const Ref<BoostType>& type : Rules().All<BoostType>()) {
        // One such act is enough to leave out the whole boost. Which acts these are depends on the
        // order of the enum, from REDEPLOY_HQ on.
        if (std::ranges::any_of(type->Act, IsForTheFallen)) continue;
        Gathering crowd;
        crowd.battle.Run(100);
        std::vector<int> before;
        for (const ActEnum act : type->Act) before.push_back(NumberOf(crowd.battle, act));
        EXPECT_EQ(crowd.battle.Send<AICommBoost>(1, [&](AICommBoost& order) { order.BoostId = type->Id; }),
                  AICommErrorCodes::SUCCESS);
        crowd.battle.Run();
        // The numbers in before run parallel to Act, so each act is held against its own, and each
        // must have risen after one tick.
        for (int i = 0; i < type->Act.Length(); ++i)
            EXPECT_GT(NumberOf(crowd.battle, type->Act[i]), before[i])
                << NameOf(*type) << ' ' << fmt::format("{}", type->Act[i]);
    }
}

/// Numbers that talents change, at the start of a battle.
std::vector<int> NumbersAtStart(int talent, int effect) {
    TestBattle battle({.Prepare = [&](Battle& b) { b.Sides[1]->Talents = {{talent, effect}}; }});
    const BattleSide& side = battle.Side(1);
    const Unit& hero = *CreateUnitSystem::process(battle, battle.Side(1), battle.UnitTypeOf(1, "Paladin"),
                                                  {.X = 5, .Y = 5, .Init = false});
    // The caller compares these vectors whole, so a talent passes by changing any one of the seven
    // numbers. The last is why a hero is made above: it belongs to the hero's ability and not to
    // the side.
    return {side.Gold,
            side.Lumber,
            side.Mana,
            side.ManaMax,
            side.ManaRegenWell,
            side.ScrollCooldown,
            hero.Hero->HeroAbilityActive->TickAvailable};
}

TEST(Promises, TalentsChangeTheBattle) {
    for (const Ref<TalentType>& type : Rules().All<TalentType>()) {
        const bool isForBattles = !TalentTypes::Constants().NameOf(type->Id).empty();
        // Whoever repairs or captures a banner feels these: WorkTest and CaptureTest.
        const bool isForDeeds =
            type->Id == TalentTypes::REPAIR_DISCOUNT || type->Id == TalentTypes::CAPTURE_FLAG;
        // The baseline has the same talent with an effect of 0, not no talent at all, so the two
        // battles differ by the value alone.
        if (isForBattles && !isForDeeds)
            EXPECT_NE(NumbersAtStart(type->Id, type->RealEffectValue), NumbersAtStart(type->Id, 0))
                << NameOf(*type);
    }
}

TEST(Promises, TalentsAreAboutWhatStandsInDuels) {
    TestBattle duel(Mission("duel"), 0);
    duel.Run(10);
    const auto hasFlag = [&](const char* name) {
        return std::ranges::any_of(duel->Flags, [id = Rules().IdOf<FlagType>(name)](const Ref<Flag>& flag) {
            return flag->Type->Id == id;
        });
    };
    const bool hasChests = !duel->Chests.IsEmpty();
    // Each talent here is tied to the object it needs. A talent that is not in the map passes, so
    // one that comes to depend on an object needs an entry.
    const std::map<int, bool> stands = {{TalentTypes::MANA_REGEN_WELL, hasFlag("ManaWell")},
                                        {TalentTypes::GOLD_CHEST, hasChests},
                                        {TalentTypes::LUMBER_CHEST, hasChests},
                                        {TalentTypes::CAPTURE_CHEST, hasChests},
                                        {TalentTypes::CAPTURE_FLAG, !duel->Flags.IsEmpty()},
                                        {TalentTypes::GOLD_IDOL, hasFlag("GoldIdol")},
                                        {TalentTypes::ELEMENTAL_DAMAGE, hasFlag("SummoningStone")},
                                        {TalentTypes::FOOD_SEA_FARM, hasFlag("Fishery")}};
    for (const Ref<TalentType>& type : Rules().All<TalentType>()) {
        const auto object = stands.find(type->Id);
        EXPECT_TRUE(object == stands.end() || object->second) << NameOf(*type);
    }
}

TEST(Promises, EquipmentMakesItsWearersBetter) {
    for (const Ref<EquipmentLevelType>& item : Rules().All<EquipmentLevelType>()) {
        for (const auto& [wearer, actions] : item->ActionsByTypeId) {
            Account player(7);
            player.Equipment->EquipmentsOnByTypeAndEntityId.Add(item->Type, {{wearer, {item}}});
            const FieldDifferences bonuses = BonusesOf(player, Rules());
            // Asked first because the loop below would find nothing wrong with an empty set of
            // bonuses.
            EXPECT_FALSE(bonuses.IsEmpty()) << NameOf(*item) << wearer;
            for (const auto& [field, difference] : bonuses)
                EXPECT_GT(difference, 0) << NameOf(*item) << wearer;
        }
    }
}

/// The quests of the battle pass that side 1 brings further by it.
std::set<std::string> QuestsAdvancedBy(const std::function<void(TestBattle&)>& deed) {
    TestBattle battle({.Sides = {{.Scrolls = OneOfEach<ScrollType>()}, {.Faction = FactionEnum::DARK}}});
    BattleSide& side = battle.Side(1);
    side.Premium = true;
    // The side gets all the quests at once, so a deed shows both those it should advance and those
    // it should not. The condition is copied field by field, and progress is read from Amount
    // afterwards.
    for (const Ref<QuestType>& rule : Rules().All<QuestType>()) {
        const auto& quest = side.MetaQuests.Add(New<QuestInBattle>());
        quest->Id = rule->Id;
        quest->ConditionType = rule->ConditionType;
        quest->ConditionSubtype = rule->ConditionSubtype;
        quest->ConditionParam = rule->ConditionParam;
        quest->ConditionAmount = rule->ConditionAmount;
    }
    deed(battle);
    std::set<std::string> advanced;
    for (const Ref<QuestInBattle>& quest : side.MetaQuests) {
        if (quest->Amount > 0) advanced.insert(NameOf(*Rules().Find<QuestType>(quest->Id)));
    }
    return advanced;
}

// With 1 life left the enemy falls to the first hit that harms it, be it a building, a soldier or
// a flyer. The archer stands 3 columns from where the deeds below put their target.
void Defeat(TestBattle& battle, Dynamic& enemy) {
    enemy.Life = 1;
    const Unit& archer = battle.Place(1, "Archer", 12, 16);
    battle.Attack({archer.Id}, enemy);
    EXPECT_TRUE(battle.RunUntil([&] { return enemy.Life <= 0; }));
}

TEST(Promises, QuestsCountWhatTheySayAndNothingElse) {
    const auto train = [](const char* where, const char* whom) {
        // Captured by value, since where and whom are parameters of a function that has returned
        // by the time the deed is run.
        return [=](TestBattle& battle) {
            battle.Build(1, "Headquarters", 2, 2);
            battle.Build(1, where, 10, 2);
            SetFunds(battle, 1, 1000, 1000);
            EXPECT_EQ(BuyUnit(battle, 1, whom), 0);
            EXPECT_TRUE(battle.RunUntil([&] { return !LivingUnits(battle, 1).empty(); }));
        };
    };
    const auto raze = [](const char* what) {
        return [=](TestBattle& battle) { Defeat(battle, battle.Build(2, what, 15, 15)); };
    };
    const auto defeat = [](const char* whom) {
        return [=](TestBattle& battle) { Defeat(battle, PlaceStill(battle, 2, whom, 15, 16)); };
    };
    const auto read = [](TestBattle& battle) {
        battle.Side(1).Mana = 100;
        EXPECT_EQ(battle.Send<AICommScroll>(1,
                                            [&](AICommScroll& order) {
                                                order.ScrollId = Rules().IdOf<ScrollType>("FarSight");
                                                order.X = order.Y = kCentre * 100;
                                            }),
                  0);
    };
    // The sets must match exactly, so an empty one says that the deed advances nothing: a trained
    // copter does not count for TrainSoldiers, nor a razed tower for RaidBarracks.
    const std::tuple<std::string, std::function<void(TestBattle&)>, std::set<std::string>> deeds[] = {
        {"train a footman", train("Barracks", "Footman"), {"TrainSoldiers"}},
        {"train a copter", train("Airfield", "Copter"), {}},
        {"raze barracks", raze("Barracks"), {"RaidBarracks"}},
        {"raze a chapel", raze("School"), {"RaidBarracks"}},
        {"raze a farm", raze("Supply"), {}},
        {"raze a tower", raze("Tower"), {}},
        {"defeat an orc", defeat("ShieldOrc"), {"DailyGlory"}},
        {"defeat a hero", defeat("Warchief"), {"DailyGlory"}},
        {"defeat a flyer", defeat("DreadWing"), {}},
        {"play a scroll", read, {"DailyScrolls"}}};
    std::set<std::string> reached;
    for (const auto& [name, deed, quests] : deeds) {
        EXPECT_EQ(QuestsAdvancedBy(deed), quests) << name;
        reached.insert(quests.begin(), quests.end());
    }
    // Keeps the table complete: a quest in the content must be named by some deed above, unless
    // IsDeed holds for its condition. The names in reached come from the expected sets, which the
    // loop has already compared with what happened.
    for (const Ref<QuestType>& rule : Rules().All<QuestType>())
        EXPECT_TRUE(IsDeed(rule->ConditionType) || reached.contains(NameOf(*rule))) << NameOf(*rule);
}

}  // namespace
}  // namespace zarn::server
