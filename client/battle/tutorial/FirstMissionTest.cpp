#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/HintFollower.h"
#include "client/battle/testing/TestMission.h"
#include "shared/battle/goals/Quest.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using testing::ElementsAre;
using testing::HasSubstr;

using FirstMissionTest = MissionTest;

TEST_F(FirstMissionTest, ItIsWonByItsHintsAlone) {
    constexpr int kTicksOfPatience = 6000;
    int lastRead = 0;
    Client.StartOffline("tutorial");
    HintFollower player([this] { Client.RunFrame(); });
    player.OnRead = [&] {
        LookAt(fmt::format("tutorial-{:02}", player.Read.size()));
        lastRead = Context::CurrentTick();
    };
    Client.RunUntil([&] {
        player.Follow();
        return Context::BattleFinishTick >= 0 || Context::CurrentTick() > lastRead + kTicksOfPatience ||
               !Client.Errors().empty();
    });

    LookAt("tutorial-end");
    EXPECT_THAT(
        player.Read,
        ElementsAre(HasSubstr("Welcome"), HasSubstr("marked footmen"), HasSubstr("tap the ring"),
                    HasSubstr("lumber"), HasSubstr("marked peasant"), HasSubstr("tap a tree"),
                    HasSubstr("Build a garrison"), HasSubstr("list of buildings"), HasSubstr("Choose"),
                    HasSubstr("confirm"), HasSubstr("drag the ground"), HasSubstr("their camp"),
                    HasSubstr("garrison stands"), HasSubstr("list of units"), HasSubstr("Train two"),
                    HasSubstr("tear that camp down"), HasSubstr("whole army"), HasSubstr("Double-tap")));
    ASSERT_GE(Context::BattleFinishTick, 0);
    Context::LogicExecutor->LookAtBattle([](const Battle& battle) {
        EXPECT_EQ(battle.WinAlliance, 0);
        for (const Ref<BattleObjective>& objective : battle.OwnSide->Objectives)
            EXPECT_EQ(objective->State, StateEnum::COMPLETE) << objective->Id;
    });
    Client.RunToTick(Context::BattleFinishTick + 20);
    LookAt("tutorial-won");
}

}  // namespace
}  // namespace zarn::view
