#include "shared/script/GAICommand.h"

#include <gtest/gtest.h>

#include "shared/script/BuildingPlans.h"
#include "shared/script/ScriptState.h"
#include "shared/script/ScriptValues.h"
#include "shared/script/commands/bots/BotCommands.h"
#include "shared/script/commands/flow/FlowCommands.h"
#include "shared/script/commands/goals/QuestCommands.h"
#include "shared/script/commands/troops/PassCommands.h"

namespace zarn::inline script {
namespace {

TEST(GAICommandTest, ReadsWithWhatAllCommandsHave) {
    GAICommandMarkup markup;
    markup.Id = 3;
    markup.SideId = 1;
    EXPECT_EQ(markup.ToString(), "GAICommandMarkup{id=3, multiple=0, delay=0, sideId=1} ");
    EXPECT_EQ(GAICommandLoopStart().ToString(), "GAICommandLoopStart{, delay=0, sideId=0} ");
}

TEST(GAICommandTest, ACopySharesNothing) {
    GAICommandArmySet command;
    command.SideId = 2;
    command.Comment = "first wave";
    command.Units = {New<GAIUnitSet>(1001, 5), New<GAIUnitSet>(1002, 1)};

    const Ref<GAICommand> copy = command.cloneMe();
    command.Units[0]->Count = 0;
    EXPECT_EQ(copy->Comment, "first wave");
    EXPECT_EQ(
        copy->ToString(),
        "GAICommandArmySet{interval=0, base=0, units=[type=1001, count=5, type=1002, count=1], delay=0, "
        "sideId=2} ");
}

TEST(GAICommandTest, TroopsThatChangeSidesCountForBoth) {
    Map<int, int> commands{{1, 0}, {2, 0}, {3, 0}};
    GAICommandPassUnits pass;
    pass.SideId = 1;
    pass.SideTo = 3;
    pass.incrementSideMap(commands);
    EXPECT_EQ(commands, (Map<int, int>{{1, 1}, {2, 0}, {3, 1}}));
}

TEST(GAICommandTest, AQuestOfAnUnknownKindIsOptional) {
    GAICommandQuest quest;
    for (const auto& [value, expected] : {std::pair{2, ObligatoryEnum::WIN_EXCLUSIVE},
                                          {30, ObligatoryEnum::QUEST},
                                          {3, ObligatoryEnum::OPTIONAL},
                                          {-1, ObligatoryEnum::OPTIONAL}}) {
        quest.Obligatory = static_cast<std::int8_t>(value);
        EXPECT_EQ(quest.ObligatoryEnum(), expected) << value;
    }
}

TEST(ScriptStateTest, ANewBotBaseHasNoAttacks) {
    const GAIInfoBase base;
    EXPECT_EQ(base.Attack, (Array<int>{-1, -1, -1, -1, -1}));
    EXPECT_EQ(base.TickAttack, (Array<int>{0, 0, 0, 0, 0}));
}

TEST(BuildingPlansTest, UpgradesKeepTheIdAndCopiesDoNot) {
    const Ref<GAIBuildingConstr> hall = New<GAIBuildingConstr>();
    hall->Id = 7;
    hall->Level = 2;
    hall->TypeId = 1005;
    EXPECT_EQ(hall->upgradeMe()->Id, 7);
    EXPECT_EQ(hall->upgradeMe()->Level, 3);
    EXPECT_EQ(hall->cloneMe()->Id, 0);

    const Ref<GAIBuildingConstr> later = New<GAIBuildingConstr>(*hall);
    GAIBuildingsBase plan;
    plan.Buildings = {hall, hall->upgradeMe(), later};
    plan.init();
    EXPECT_EQ(plan.Constrs.Count(), 1);
    EXPECT_EQ(plan.Constrs[7], later);
}

}  // namespace
}  // namespace zarn::inline script
