#include <gmock/gmock.h>

#include "shared/battle/goals/Counting.h"
#include "shared/battle/goals/QuestChecks.h"
#include "shared/battle/goals/ScriptJumps.h"
#include "shared/battle/state/BattleTimer.h"
#include "shared/battle/state/goals/Counters.h"
#include "shared/battle/state/goals/Quest.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/script/commands/flow/CounterCommands.h"

namespace zarn::inline battle {
namespace {

using enum StateEnum;

Quest& AddQuest(TestBattle& battle, int mission, int amount) {
    BattleSide& side = battle.Side(1);
    Quest& quest = *side.Quests.Add(New<Quest>());
    quest.Side = &side;
    quest.Obligatory = ObligatoryEnum::QUEST;
    quest.Counter = side.Counter;
    quest.Mission = mission;
    quest.Amount = amount;
    return quest;
}

Counter& AddCounter(BattleSide& side, int kind, int filter = Counter::TYPE_ANY, int subtype = 0) {
    Counter& counter = *side.Counters.Add(side.Counters.Count(), New<Counter>());
    counter.BuUn = kind;
    counter.Type = filter;
    counter.Subtype = subtype;
    return counter;
}

/// Only a living side's quests are looked at; here they stay when they are over.
class QuestTest : public testing::Test {
 protected:
    QuestTest() { m_battle->CleanQuestsAndUnits = false; }

    int TickOfEnd(const Quest& quest) {
        EXPECT_TRUE(m_battle.RunUntil([&] { return quest.State != PROGRESS; })) << m_battle.Draw();
        return m_battle->GlobalTick - 1;
    }

    TestBattle m_battle;
    Unit& m_footman = m_battle.Place(1, "Footman", 3, 3);
};

TEST_F(QuestTest, ATickBelowZeroCountsFromNow) {
    m_battle.Run(99);
    EXPECT_EQ(TickOfEnd(AddQuest(m_battle, QuestCondition::TICK_REACHED, -50)), 150);
}

TEST_F(QuestTest, AHoldThatIsBrokenBeginsAnew) {
    Quest& quest = AddQuest(m_battle, QuestCondition::RESOURCES, 5000);
    quest.Timer = 100;
    int& gold = m_battle.Side(1).Gold;
    gold = 5000;
    m_battle.Run(49);
    EXPECT_EQ(m_battle->Timer->Tick, 101);
    gold = 0;
    m_battle.Run();
    EXPECT_EQ(m_battle->Timer, nullptr);
    gold = 5000;
    EXPECT_EQ(TickOfEnd(quest), 151);
    EXPECT_EQ(quest.State, COMPLETE);
}

TEST_F(QuestTest, DeadlinesSettleItAndSuccessComesFirst) {
    Quest& late = AddQuest(m_battle, QuestCondition::OBJECTIVE, 0);
    Quest& both = AddQuest(m_battle, QuestCondition::OBJECTIVE, 0);
    late.GoOnFail = both.GoOnFail = both.GoOn = 30;
    EXPECT_EQ(TickOfEnd(late), 30);
    EXPECT_EQ(late.State, FAILED);
    EXPECT_EQ(both.State, COMPLETE);

    BattleAct::cleanQuests(m_battle);
    EXPECT_TRUE(m_battle.Side(1).Quests.IsEmpty());
}

TEST_F(QuestTest, ARepeatableOneIsCountedEachTime) {
    Quest& quest = AddQuest(m_battle, QuestCondition::IMMEDIATELY, 0);
    quest.Id = 4;
    quest.Repeatable = true;
    quest.Counter = &AddCounter(m_battle.Side(1), GAICommandCounter::COUNTER_QUEST, Counter::TYPE_ANY, 4);
    Quest& often = AddQuest(m_battle, QuestCondition::COUNTER, 3);
    often.Counter = quest.Counter;
    m_battle->ProgressBars.Add(quest.Counter, New<ProgressBar>())->Side = 1;

    EXPECT_EQ(TickOfEnd(often), 3);
    EXPECT_TRUE(m_battle->ProgressBars.IsEmpty());
}

TEST_F(QuestTest, AUnitReachesAnAreaGathersAndIsEvacuated) {
    Quest& reach = AddQuest(m_battle, QuestCondition::REACH_AREA, 2);
    reach.X = 12;
    reach.Y = 3;
    Quest& gather = AddQuest(m_battle, QuestCondition::GATHER_AREA, 1);
    GatherArea& area = *(m_battle->GatherArea = gather.Gather = New<GatherArea>());
    area.Side = &m_battle.Side(1);
    area.X = 14;
    area.W = area.H = 9;
    Quest& leave = AddQuest(m_battle, QuestCondition::EVACUATE_UNITS_SPECIFIC, 100);
    Evacuation& zone = *m_battle->EvacList.Add(leave.Evacuation = New<Evacuation>());
    (zone.Units = leave.Objects = New<QuestDynamics>())->Units = {&m_footman};
    zone.X = 26;
    zone.W = zone.H = 6;
    zone.Remove = true;
    const Counter& removed = AddCounter(m_battle.Side(1), GAICommandCounter::COUNTER_EVAC_REMOVE);
    m_battle.Place(1, "Worker", 3, 20);

    m_battle.Move({m_footman.Id}, 30, 3);
    TickOfEnd(reach);
    EXPECT_EQ(m_footman.X, 10);
    EXPECT_EQ(TickOfEnd(gather) % 16, 0);
    EXPECT_EQ(m_battle->GatherArea, nullptr);
    TickOfEnd(leave);
    EXPECT_EQ(leave.State, COMPLETE);
    EXPECT_EQ(m_footman.Life, 0);
    EXPECT_EQ(removed.Amount, 1);
    EXPECT_TRUE(m_battle->EvacList.IsEmpty());
}

TEST_F(QuestTest, PickedUnitsAreJudgedByTheirShare) {
    struct Case {
        int Mission, Percent;
        std::string_view Units;  // evacuated, lost, or on their way
        StateEnum State;
    };
    constexpr int kFast = QuestCondition::EVACUATE_UNITS_FAST, kAll = QuestCondition::EVACUATE_UNITS_SPECIFIC,
                  kDestroy = QuestCondition::DESTROY_UNITS_SPECIFIC;
    const Case cases[] = {{kFast, 60, "eeeeee....", COMPLETE}, {kFast, 60, "lllll.....", FAILED},
                          {kFast, 60, "eeeell....", PROGRESS}, {kFast, 0, "ll.", PROGRESS},
                          {kAll, 60, "eeeeee....", PROGRESS},  {kAll, 60, "eel", COMPLETE},
                          {kAll, 70, "eel", FAILED},           {kAll, 0, "", FAILED},
                          {kDestroy, 50, "", COMPLETE},        {kDestroy, 0, "l..", COMPLETE},
                          {kDestroy, 34, "l..", PROGRESS}};
    for (const Case& each : cases) {
        QuestDynamics pick;
        for (const char fate : each.Units) {
            Unit& unit = *pick.Units.Add(New<Unit>());
            unit.Life = fate == '.' ? 1 : 0;
            unit.Evacuated = fate == 'e';
        }
        EXPECT_EQ(BattleAct::checkQuestCondition(m_battle, nullptr, each.Mission, each.Percent, &pick,
                                                 nullptr, 0, 0, nullptr),
                  each.State)
            << &each - cases;
    }
}

TEST_F(QuestTest, LifeCountersFollowMatchingUnitsOfAnyFaction) {
    BattleSide& side = m_battle.Side(1);
    const int kind = m_footman.TypeId() % 1000;
    const Counter& same =
        AddCounter(side, GAICommandCounter::COUNTER_UNIT_LIFE, Counter::TYPE_EXACT, 1000 + kind);
    const Counter& other =
        AddCounter(side, GAICommandCounter::COUNTER_UNIT_LIFE, Counter::TYPE_EXACT, kind + 1);
    const Counter& buildings = AddCounter(side, GAICommandCounter::COUNTER_BUILDING_LIFE);
    m_footman.Life = 37;
    m_footman.LifeTotal = 120;
    EntityCurrentLifeToCounterSystem::process(m_battle, m_footman);
    EXPECT_THAT((std::array{same.Amount, other.Amount, buildings.Amount}), testing::ElementsAre(30, 0, 0));
}

TEST(ScriptJumps, AMarkupIsClosedUntilEachJumpToItHasEnded) {
    Battle battle;
    battle.GotoSequence.Make(2);
    for (const int markup : {5, 6, 5}) BattleAct::gotoSequenceAdd(battle, markup);
    BattleAct::gotoSequenceRemove(battle, 9);
    BattleAct::gotoSequenceRemove(battle, 5);
    EXPECT_FALSE(BattleAct::gotoSequenceCheck(battle, 5));
    BattleAct::gotoSequenceRemove(battle, 5);
    EXPECT_TRUE(BattleAct::gotoSequenceCheck(battle, 5));
    EXPECT_FALSE(BattleAct::gotoSequenceCheck(battle, 6));
}

}  // namespace
}  // namespace zarn::inline battle
