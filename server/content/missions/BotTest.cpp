/*
 * Plays whole battles in which side 2 is run by the bot and checks how it answers what the test
 * does to it. A test sets up a battle, usually a Duel, changes it by placing, killing, razing or
 * taking gold, and then lets time pass with Run or RunUntil. RunUntil takes a condition and a
 * limit in ticks and tells whether the condition came true in time, so an expected false means
 * that something did not happen for the whole span. Several conditions also act on the battle
 * whenever they are asked, for example by emptying the bot's purse. The helpers at the top read
 * the bot's units and buildings afresh from the battle on each call.
 */
#include <gmock/gmock.h>

#include "shared/battle/buildings/Destruction.h"
#include "shared/battle/buildings/defence/BuildingDamage.h"
#include "shared/battle/buildings/site/CellArea.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/battle/state/BattleUtils.h"
#include "shared/battle/state/combat/Mine.h"
#include "shared/battle/state/units/PeasantInfo.h"
#include "shared/battle/testing/BaseOrders.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/battle/units/life/Dying.h"
#include "shared/script/ScriptState.h"

// What the bot on side 2 does about the tricks of its opponents.
namespace zarn::server {
namespace {

constexpr int kBot = 2;
/// The group of its scout and of those who raid, each at a time of their own.
constexpr int kVisitors = 12;

/// Its opponent does nothing, and still does not lose.
class Duel : public TestBattle {
 public:
    // Life is raised once, for the buildings that stand at the start; a slot in the list may be
    // empty. The opponent's units keep their ordinary life, so tests that need a lasting one set
    // it themselves.
    explicit Duel(int seed = 1, const Mission& mission = Mission("duel")) : TestBattle(mission, seed) {
        for (const Ref<Building>& building : Side(1).Buildings) {
            if (building) building->Life = 10'000'000;
        }
    }
};

// The type is looked up for the bot's side and compared by address, so the same name must be valid
// for that side.
int CountOf(const TestBattle& battle, std::string_view unit) {
    const UnitType* const type = &battle.UnitTypeOf(kBot, unit);
    return static_cast<int>(std::ranges::count_if(LivingUnits(battle, kBot),
                                                  [=](const Unit* one) { return one->UnType == type; }));
}

// Whoever has no Peasant part counts as a soldier, which takes in flyers, heroes and the scout.
// The pointers still belong to the battle.
std::vector<Unit*> SoldiersOfBot(const TestBattle& battle) {
    std::vector<Unit*> soldiers = LivingUnits(battle, kBot);
    std::erase_if(soldiers, [](const Unit* one) { return one->Peasant; });
    return soldiers;
}

/// Without those who are away on an attack.
std::vector<Unit*> SoldiersAtHome(const TestBattle& battle) {
    std::vector<Unit*> soldiers = SoldiersOfBot(battle);
    std::erase_if(soldiers, [](const Unit* one) { return bool(one->Attack); });
    return soldiers;
}

// The state is not looked at, so a site still under construction counts too, unlike in
// FirstBuilding.
int CountOfBuildings(const TestBattle& battle, std::string_view building) {
    const BuildingType* const type = &battle.BuildingTypeOf(kBot, building);
    return static_cast<int>(std::ranges::count_if(battle.Side(kBot).Buildings, [=](const Ref<Building>& one) {
        return one && one->Life > 0 && one->BuType == type;
    }));
}

// Life goes below zero first, so that the helpers here, which ask for Life > 0, no longer count
// the building.
void Raze(TestBattle& battle, Building& building) {
    building.Life = -1;
    BuildingAct::destroyBuilding(battle, building, DestroyBuildingEnum::NORMAL, nullptr);
}

void Kill(TestBattle& battle, Unit& unit) {
    UnitAct::startUnitDying(battle, unit, ShellCategoryEnum::BULLET, nullptr, nullptr);
}

// Gives only a finished building, and null if there is none, so that it can serve directly as a
// condition for RunUntil.
Building* FirstBuilding(const TestBattle& battle, std::string_view building) {
    const BuildingType* const type = &battle.BuildingTypeOf(kBot, building);
    for (const Ref<Building>& one : battle.Side(kBot).Buildings) {
        if (one && one->Life > 0 && one->BuType == type && one->State == BuildingStateEnum::ACTIVE)
            return one.get();
    }
    return nullptr;
}

// Errors from before are checked first, so that they cannot be mixed up with those that the sudden
// loss of gold causes. The purse is emptied a second time because those five ticks may have left
// it negative or brought in new gold.
void TakeGold(TestBattle& battle) {
    EXPECT_THAT(battle.Log.TakeErrors(), testing::IsEmpty());
    int& gold = battle.Side(kBot).Gold;
    gold = 0;
    battle.Run(5);
    // It may just have been about to pay.
    EXPECT_THAT(battle.Log.TakeErrors(), testing::Each(testing::StartsWith("Negative gold value")));
    gold = 0;
}

// Half a minute without gold lets the training already paid for come to its end while nothing new
// can be bought. Gold is cleared before each tick, since workers may go on delivering it.
void TakeGoldUntilNobodyIsInTraining(TestBattle& battle) {
    TakeGold(battle);
    for (int tick = 0; tick < kTicksPerMinute / 2; ++tick) {
        battle.Side(kBot).Gold = 0;
        battle.Run();
    }
}

TEST(Bot, TrainsHardlyAnybodyButArchersAgainstAFleet) {
    Duel battle;
    for (int i = 0; i < 6; ++i) battle.Place(1, "Copter", 12, 12);
    ASSERT_TRUE(battle.RunUntil([&] { return CountOf(battle, "Ranged") >= 6; }, 6 * kTicksPerMinute));
    EXPECT_LE(CountOf(battle, "Melee"), 2);
}

// The counterpart to the six copters above: with two, four footmen must still come within four
// minutes, and one tower at most.
TEST(Bot, TwoFlyersWhoStayAtHomeDoNotTakeItsFootmenAway) {
    Duel battle;
    for (int i = 0; i < 2; ++i) battle.Place(1, "Copter", 12, 12);
    EXPECT_TRUE(battle.RunUntil([&] { return CountOf(battle, "Melee") >= 4; }, 4 * kTicksPerMinute));
    EXPECT_LE(CountOfBuildings(battle, "Tower"), 1);
}

// Base is the number of the group that a unit belongs to; workers are looked at as well as
// soldiers.
bool IsAnyOfBase(const TestBattle& battle, int base) {
    return std::ranges::any_of(LivingUnits(battle, kBot), [=](const Unit* one) { return one->Base == base; });
}

TEST(Bot, ItsArchersShootWhoFliesAboveItsMineAndComeBack) {
    // Has to agree with the group number that the bot itself uses. Otherwise areBack would be true
    // from the start, and the wait for the archers to set out would fail.
    constexpr int kShootingFlyers = 16;
    for (const int league : {3, 4}) {
        Duel battle;
        battle->League = league;
        const UnitType* const archer = &battle.UnitTypeOf(kBot, "Ranged");
        // An archer away on an attack does not count, as the test needs one at home to answer the
        // copter.
        const auto hasArcher = [&] {
            return std::ranges::any_of(SoldiersAtHome(battle),
                                       [=](const Unit* one) { return one->UnType == archer; });
        };
        ASSERT_TRUE(battle.RunUntil(hasArcher, 5 * kTicksPerMinute));
        Unit& copter = battle.Place(1, "Copter", 52, 55);
        // Little life, so that a few archers can bring it down within the minute.
        copter.Life = 50;
        ASSERT_TRUE(battle.RunUntil([&] { return copter.Life <= 0; }, kTicksPerMinute))
            << league << battle.Draw();
        const auto areBack = [&] { return !IsAnyOfBase(battle, kShootingFlyers); };
        EXPECT_TRUE(battle.RunUntil(areBack, kTicksPerMinute / 6));

        // One whom they cannot get does not keep them from attacking.
        battle.Place(1, "Copter", 52, 55).Life = 100'000;
        // They must be seen to set out first, or areBack would hold at once and prove nothing.
        ASSERT_TRUE(battle.RunUntil([&] { return !areBack(); }, kTicksPerMinute));
        EXPECT_TRUE(battle.RunUntil(areBack, 2 * kTicksPerMinute)) << league;
    }
}

TEST(Bot, PutsArchersBeforeHeroesAgainstAFleet) {
    Duel battle;
    for (int i = 0; i < 6; ++i) battle.Place(1, "Copter", 12, 12);
    ASSERT_TRUE(battle.RunUntil([&] { return CountOf(battle, "Ranged") >= 10; }, 8 * kTicksPerMinute));
    EXPECT_EQ(CountOf(battle, "Hero"), 0);
}

// Even the site of a tower would end the wait and fail the test. The footmen at the end show that
// the bot was busy all the while and not merely idle.
TEST(Bot, DoesNotPrepareForFlyersBecauseOfFireflies) {
    Duel battle;
    for (int i = 0; i < 5; ++i) battle.Place(1, "Firefly", 12, 12);
    EXPECT_FALSE(battle.RunUntil([&] { return CountOfBuildings(battle, "Tower") > 0; }, 3 * kTicksPerMinute));
    EXPECT_GE(CountOf(battle, "Melee"), 3);
}

TEST(Bot, FliesAboveAnArmyThatCannotShoot) {
    for (const int archers : {0, 5}) {
        Duel battle;
        battle->League = 3;  // where it has no flyers of its own accord
        for (int i = 0; i < 9; ++i) battle.Place(1, "Footman", 12, 12);
        for (int i = 0; i < archers; ++i) battle.Place(1, "Archer", 12, 12);
        // With no archers the wait must succeed, and with five it must run out: false is then
        // equal to archers == 0, which is false too.
        EXPECT_EQ(battle.RunUntil([&] { return CountOf(battle, "Flyer") > 0; }, 5 * kTicksPerMinute),
                  archers == 0);
    }
}

TEST(Bot, FindsMagicAgainstGhosts) {
    for (const FactionEnum army : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        Mission mission("duel");
        // Sides of a mission count from 0 and those of a battle from 1, so Sides[1] is the bot.
        // The factions must be set before the battle is made from the mission.
        mission.Sides[0].Faction = FactionEnum::DARK;
        mission.Sides[1].Faction = army;
        Duel battle(1, mission);
        battle.Place(1, "GhostRider", 12, 12);
        const char* const mage = army == FactionEnum::LIGHT ? "WindMage" : "Caster";
        EXPECT_TRUE(battle.RunUntil([&] { return CountOf(battle, mage) > 0; }, 8 * kTicksPerMinute)) << mage;
    }
}

TEST(Bot, BuildsOnWhereASiteIsTaken) {
    Duel battle;
    battle.Build(1, "Supply", 42, 60);  // where its second farm would stand
    EXPECT_TRUE(battle.RunUntil([&] { return CountOfBuildings(battle, "Supply") >= 3; }, 8 * kTicksPerMinute))
        << battle.Draw();
}

TEST(Bot, GuardsTheEndOfItsBaseWhereABuildingHasFallen) {
    Duel battle;
    // The areas overlap, as 37 + 13 reaches past 48, so the check for an empty altar also means
    // that nobody waits in the shared corner.
    const CellArea muster{.X = 37, .Y = 37, .W = 13, .H = 13}, altar{.X = 48, .Y = 36, .W = 5, .H = 5};
    const auto waitIn = [&](const CellArea& area) {
        return std::ranges::count_if(SoldiersOfBot(battle), [&](const Unit* soldier) {
            return area.Contains(soldier->X, soldier->Y);
        });
    };
    ASSERT_TRUE(battle.RunUntil([&] { return waitIn(muster) >= 3; }, 5 * kTicksPerMinute));
    EXPECT_EQ(waitIn(altar), 0);
    // By a mine: nobody is there to be met.
    const Ref<Mine> mine = New<Mine>();
    // The damage needs a source that belongs to the opponent, but a unit would give the soldiers
    // somebody to pursue.
    mine->Side = &battle.Side(1);
    Building& barracks = *FirstBuilding(battle, "Barracks");
    // The amount is all the life that is left, so the barracks fall at one blow, through the
    // ordinary course of damage and not through Raze.
    BuildingAct::generateBasicDamage(battle, barracks, barracks.Life, ShellTypeEnum::NONE, nullptr,
                                     mine.get());
    EXPECT_TRUE(battle.RunUntil([&] { return waitIn(altar) >= 3; }, kTicksPerMinute / 2)) << battle.Draw();
}

/// He is in a far corner, out of sight of its barracks, and three soldiers have come.
class BotWithIntruder : public testing::Test {
 protected:
    // A constructor cannot use ASSERT, so a failed preparation is reported but the test still
    // runs. The soldiers must have gathered at home before the intruder appears, and his great
    // life keeps him there while they strike at him.
    BotWithIntruder() {
        EXPECT_TRUE(m_battle.RunUntil([&] { return SoldiersNear(43, 43).size() >= 3; }, 5 * kTicksPerMinute));
        m_intruder = &m_battle.Place(1, "Worker", kX, kY);
        m_intruder->Life = 100'000;
        EXPECT_TRUE(m_battle.RunUntil([&] { return SoldiersNear(kX, kY).size() >= 3; }, kTicksPerMinute / 2))
            << m_battle.Draw();
    }

    // The larger of the two distances counts, so the area is a square of 13 by 13. Around 43 it
    // spans X from 37 to 49 and around 60 from 54 to 66, so nobody can be near both places at
    // once.
    static bool IsNear(const Unit& unit, int x, int y) {
        return std::max(std::abs(unit.X - x), std::abs(unit.Y - y)) <= 6;
    }
    std::vector<Unit*> SoldiersNear(int x, int y) const {
        std::vector<Unit*> soldiers = SoldiersOfBot(m_battle);
        std::erase_if(soldiers, [=](const Unit* soldier) { return !IsNear(*soldier, x, y); });
        return soldiers;
    }

    static constexpr int kX = 60, kY = 39;
    Duel m_battle;
    Unit* m_intruder;
};

TEST_F(BotWithIntruder, ItsSoldiersComeBackFromWhereverTheyHavePursuedHim) {
    // Kept from here on, so that these very soldiers have to return and not others trained in the
    // meantime.
    const std::vector<Unit*> soldiers = SoldiersNear(kX, kY);
    const auto areAllNear = [&](int x, int y) {
        return std::ranges::all_of(soldiers, [=](const Unit* soldier) { return IsNear(*soldier, x, y); });
    };
    // The order is given again whenever the condition is asked, so that it prevails over what the
    // bot orders in between.
    const auto haveGoneFar = [&] {
        for (const Unit* const soldier : soldiers) m_battle.Move({soldier->Id}, 24, 50);
        return areAllNear(24, 50);
    };
    ASSERT_TRUE(m_battle.RunUntil(haveGoneFar, kTicksPerMinute)) << m_battle.Draw();
    // Only now that they are far off does he die, which leaves them nobody to pursue and tests the
    // way home alone.
    Kill(m_battle, *m_intruder);
    EXPECT_TRUE(m_battle.RunUntil([&] { return areAllNear(43, 43); }, kTicksPerMinute / 2))
        << m_battle.Draw();
}

TEST_F(BotWithIntruder, WhoeverIsTrainedMuchLaterMeetsHimToo) {
    m_battle.Run(3 * kTicksPerMinute / 2);
    // With all earlier soldiers dead, whoever is then found near the intruder must have come
    // later.
    for (Unit* const soldier : SoldiersOfBot(m_battle)) Kill(m_battle, *soldier);
    EXPECT_TRUE(m_battle.RunUntil([&] { return !SoldiersNear(kX, kY).empty(); }, 2 * kTicksPerMinute))
        << m_battle.Draw();
}

TEST(Bot, LeavesGuardsBehindWhoStay) {
    for (int seed = 1; seed <= 3; ++seed) {
        Duel battle(seed);
        // The scout and the raiders also have an Attack, so their group is left out; otherwise
        // they would pass for part of the main army.
        const auto attacks = [](const Unit* soldier) {
            return soldier->Attack && soldier->Base != kVisitors;
        };
        const auto setsOff = [&] { return std::ranges::count_if(SoldiersOfBot(battle), attacks) >= 9; };
        ASSERT_TRUE(battle.RunUntil(setsOff, 10 * kTicksPerMinute));
        // Taken at the moment of departure. A quarter of a minute later none of these same
        // soldiers may have followed the army.
        std::vector<Unit*> guards = SoldiersOfBot(battle);
        std::erase_if(guards, attacks);
        EXPECT_GE(guards.size(), 2);
        battle.Run(kTicksPerMinute / 4);
        EXPECT_TRUE(std::ranges::none_of(guards, attacks)) << "seed " << seed << '\n' << battle.Draw();
    }
}

TEST(Bot, GathersALargeArmyWhereALargeOneWaitsForIt) {
    // Attacks of up to this many are taken for raids and do not end the wait.
    constexpr int kRaiders = 5;
    for (const int footmen : {0, 16}) {
        Duel battle;
        for (int i = 0; i < footmen; ++i) battle.Place(1, "Footman", 4 + i, 20).Life = 100'000;
        // Lives outside the condition and keeps the largest attack seen so far. A raid of 5 leaves
        // it at 5 and the wait goes on; an attack of 6 or more ends it.
        int wave = 0;
        const auto setsOff = [&] {
            for (const Unit* const soldier : SoldiersOfBot(battle)) {
                if (soldier->Attack) wave = std::max(wave, soldier->Attack->Count);
            }
            return wave > kRaiders;
        };
        ASSERT_TRUE(battle.RunUntil(setsOff, 18 * kTicksPerMinute)) << battle.Draw();
        // Without footmen the first large attack must have from 6 to 24 soldiers, and with sixteen
        // of them at least 25.
        EXPECT_EQ(wave >= 25, footmen > 0) << wave;
    }
}

TEST(Bot, ItsScoutLeadsNobodyAwayFromHome) {
    Duel battle;
    battle->League = 5;
    ASSERT_TRUE(battle.RunUntil([&] { return IsAnyOfBase(battle, kVisitors); }, 4 * kTicksPerMinute));
    // The scout must outlive its visit, and the guard must outlive the scout, or there would be
    // nobody to lead or to be led.
    for (Unit* const one : SoldiersOfBot(battle)) {
        if (one->Base == kVisitors) one->Life = 100'000;
    }
    Unit& guard = battle.Place(1, "Footman", 12, 16);
    guard.Life = 100'000;
    battle.Run(kTicksPerMinute * 6 / 5);
    // He started at 12, 16. Had he followed the scout towards the bot's base, one of his
    // coordinates would have reached 24.
    EXPECT_LT(std::max(guard.X, guard.Y), 24) << battle.Draw();
}

TEST(Bot, GathersAnArmyForAsLongAsItsMineGivesGold) {
    Duel battle;
    battle.Run(13 * kTicksPerMinute);
    for (Unit* const soldier : SoldiersOfBot(battle)) Kill(battle, *soldier);
    // True if somebody is on an attack of at most this many; larger attacks are passed over.
    const auto setOff = [&](int most) {
        return std::ranges::any_of(SoldiersOfBot(battle), [=](const Unit* soldier) {
            return soldier->Attack && soldier->Attack->Count <= most;
        });
    };
    TakeGold(battle);
    // The purse is emptied only once here, so gold may still come in, and for two minutes no
    // attack of 8 or fewer may start.
    EXPECT_FALSE(battle.RunUntil([&] { return setOff(8); }, 2 * kTicksPerMinute)) << battle.Draw();
    // Nobody may be out yet, or the next wait could be met by an attack from before the gold
    // stopped.
    ASSERT_FALSE(setOff(100));
    TakeGold(battle);
    // Now the purse is emptied at every check, and an attack of up to 11 has to set out.
    const auto goWithoutGold = [&] {
        battle.Side(kBot).Gold = 0;
        return setOff(11);
    };
    EXPECT_TRUE(battle.RunUntil(goWithoutGold, 2 * kTicksPerMinute)) << battle.Draw();
}

TEST(Bot, DoesNotSaveUpForAHeroForeverOnceItsMineIsDry) {
    Duel battle;
    battle.Run(13 * kTicksPerMinute);
    for (Unit* const unit : SoldiersOfBot(battle)) Kill(battle, *unit);
    BattleSide& bot = battle.Side(kBot);
    const auto setsOffWithoutHero = [&] {
        // Held at least 10 short of the price of a hero at every check, while a smaller sum stays
        // as it is. The bot can thus buy cheaper things but never reaches the hero.
        bot.Gold = std::min(bot.Gold, battle.UnitTypeOf(kBot, "Hero").Gold - 10);
        return std::ranges::any_of(SoldiersOfBot(battle), [](const Unit* soldier) {
            return soldier->Attack && soldier->Attack->Count <= 11;
        });
    };
    EXPECT_TRUE(battle.RunUntil(setsOffWithoutHero, 5 * kTicksPerMinute)) << battle.Draw();
}

TEST(Bot, FetchesGoldAgainWithThoseWhoWereAtTheTrees) {
    Duel battle;
    battle.Run(4 * kTicksPerMinute);
    const auto cutsWood = [](const Unit* worker) {
        return worker->Peasant->Task == TaskEnum::LUMBER_HARVEST ||
               worker->Peasant->Task == TaskEnum::LUMBER_RETURN;
    };
    for (Unit* const unit : LivingUnits(battle, kBot)) {
        // Peasant is null for soldiers, so it must be tested before cutsWood reads the task.
        if (!unit->Peasant || !cutsWood(unit)) Kill(battle, *unit);
    }
    TakeGold(battle);
    // The purse was just emptied and the gold miners are dead, so gold above zero shows that a
    // woodcutter has changed his task.
    EXPECT_TRUE(battle.RunUntil([&] { return battle.Side(kBot).Gold > 0; }, 2 * kTicksPerMinute))
        << battle.Draw();
}

TEST(Bot, PutsSoldiersBeforeWorkersWhileItsBaseIsAttacked) {
    Duel battle;
    ASSERT_TRUE(battle.RunUntil([&] { return FirstBuilding(battle, "Barracks"); }, 4 * kTicksPerMinute));
    for (const int x : {59, 60}) battle.Place(1, "Footman", x, 39).Life = 100'000;
    // Training must be over before the count below; a soldier paid for earlier would otherwise
    // pass for the bot's choice under attack.
    TakeGoldUntilNobodyIsInTraining(battle);
    const auto soldiers = [&] { return CountOf(battle, "Melee") + CountOf(battle, "Ranged"); };
    const int workers = CountOf(battle, "Worker"), before = soldiers();
    EXPECT_TRUE(battle.RunUntil([&] { return soldiers() > before; }, kTicksPerMinute)) << battle.Draw();
    EXPECT_LE(CountOf(battle, "Worker"), workers);
}

TEST(Bot, GivesUpWithBuildingsThatItCannotUse) {
    for (const int league : {1, 3, 5}) {
        Duel battle;
        battle->League = league;
        ASSERT_TRUE(battle.RunUntil([&] { return FirstBuilding(battle, "Barracks"); }, 4 * kTicksPerMinute));
        // A unit still in training would come out after the killing and keep the bot in the
        // battle.
        TakeGoldUntilNobodyIsInTraining(battle);
        for (Unit* const unit : LivingUnits(battle, kBot)) Kill(battle, *unit);
        EXPECT_TRUE(battle.RunUntil([&] { return battle->WinAlliance == 0; }, 2 * kTicksPerMinute)) << league;
    }
}

TEST(Bot, NobodyHasToSearchForTheLastFarmsOfABotWithoutAHeadquarters) {
    // League and the number of farms to wait for; only in league 5 are several left standing.
    for (const auto& [league, farms] : std::map<int, int>{{1, 1}, {3, 1}, {4, 1}, {5, 4}}) {
        Duel battle;
        battle->League = league;
        ASSERT_TRUE(battle.RunUntil([&] { return CountOfBuildings(battle, "Supply") >= farms; },
                                    10 * kTicksPerMinute));
        const BuildingType* const farm = &battle.BuildingTypeOf(kBot, "Supply");
        for (const Ref<Building>& building : battle.Side(kBot).Buildings) {
            if (building && building->Life > 0 && building->BuType != farm) Raze(battle, *building);
        }
        for (Unit* const unit : LivingUnits(battle, kBot)) Kill(battle, *unit);
        // Farms are all that remains to the bot, and alliance 0 must have won within 45 seconds
        // without anyone tearing them down.
        EXPECT_TRUE(battle.RunUntil([&] { return battle->WinAlliance == 0; }, 3 * kTicksPerMinute / 4))
            << league;
    }
}

TEST(Bot, DoesNotLookOnWhileTheBaseOfItsAllyFalls) {
    for (const char* const mission : {"team", "SixHearths-team_pvp"}) {
        // A plain TestBattle, because side 1 is the ally here and Duel would make its buildings
        // all but indestructible.
        TestBattle battle(Mission(mission), 1);
        battle->League = 5;
        ASSERT_TRUE(battle.RunUntil([&] { return SoldiersAtHome(battle).size() >= 9; }, 5 * kTicksPerMinute));
        const Building& home = *battle.Side(1).Buildings[0];
        for (int i = 0; i < 5; ++i) battle.Place(4, "Footman", home.X + i, home.Y + 6).Life = 100'000;
        // Up to 11 cells away in either direction counts as being there; the attackers stand 6
        // below the building's own position.
        const auto isThere = [&](const Unit* soldier) {
            return std::max(std::abs(soldier->X - home.X), std::abs(soldier->Y - home.Y)) < 12;
        };
        const auto helps = [&] { return std::ranges::count_if(SoldiersOfBot(battle), isThere) >= 4; };
        EXPECT_TRUE(battle.RunUntil(helps, 3 * kTicksPerMinute / 2)) << mission << battle.Draw();
    }
}

TEST(Bot, BuildsNoNewBaseWhenItIsOutOfATeamBattle) {
    TestBattle battle(Mission("team"), 1);
    battle.Run(kTicksPerMinute / 2);
    for (const Ref<Building>& building : battle.Side(kBot).Buildings) {
        if (building && building->Life > 0) Raze(battle, *building);
    }
    // Plenty of means, so that poverty cannot be the reason why nothing is built. The bot's units
    // are left alive as well.
    battle.Side(kBot).Gold = battle.Side(kBot).Lumber = 1000;
    battle.Run(2 * kTicksPerMinute);
    // A mere site for barracks would count too, so it must not even have begun.
    EXPECT_EQ(CountOfBuildings(battle, "Barracks"), 0);
}

}  // namespace
}  // namespace zarn::server
