#include <gmock/gmock.h>

#include <thread>

#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/PictureComparison.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/testing/UnitViewTest.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/UnitMoveEngine.h"
#include "core/time/ClockSkip.h"
#include "core/time/TimeUtils.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;

/// The test puts the clock forward itself, and its ticks are so long that the real time does not count.
class GlidingTest : public PlayerTest {
 protected:
    static constexpr int kTickLength = 100'000, kFrameLength = kTickLength * 16 / 100;

    /// After a wait the logic counts from now. Otherwise a tick that was late would be the first long one,
    /// and the test would sit out the next.
    void SlowDown() {
        LogicExecutor::ProcessLogicTimeout = kTickLength;
        const std::int64_t since = TimeUtils::GetMilliTicks();
        Context::LogicExecutor->AddWaitHandle().Dispose();
        Client.RunUntil([=] { return BattleTimeUtils::TimeAtStartTick() >= since; });
    }

    void RunFrame() {
        TimeUtils::Skip(std::chrono::milliseconds(kFrameLength));
        LogicExecutor& logic = *Context::LogicExecutor;
        logic.Wake();
        if (TimeUtils::GetMilliTicks() >= BattleTimeUtils::TimeAtStartTick() + kTickLength) {
            while (logic.LogicTick() == Context::CurrentTick()) std::this_thread::yield();
            logic.LookAtBattle([](const Battle&) {});  // waits until the tick has been handed over
        }
        Client.RunFrame();
    }

    /// How far it gets in each frame, from its first step to its last.
    std::vector<float> StepsOnTheWay(const ClientUnit& unit, Point2I way) {
        constexpr int kFramesOfRest = 30;
        AICommandHelper::SendUnitsMove(std::array{unit.Id()}, unit.Cell() + way, UnitMoveStyle::Forced,
                                       UnitSpeedMoveStyle::DifferentSpeed, UnitReachStyle::Default);
        std::vector<float> steps;
        for (int rest = 0; rest < (steps.empty() ? 10 : 1) * kFramesOfRest;) {
            const Vector3 before = unit.Position();
            RunFrame();
            const float step = std::hypot(unit.Position().x - before.x, unit.Position().z - before.z);
            rest = step > 0 ? 0 : rest + 1;
            if (step > 0 || !steps.empty()) steps.push_back(step);
        }
        while (!steps.empty() && steps.back() == 0) steps.pop_back();
        return steps;
    }
};

TEST_F(GlidingTest, AUnitKeepsItsPaceFromFrameToFrame) {
    constexpr int kFramesOfSpeedingUp = 16;
    Play(R"([{"Do": "TroopDrop", "X": 14, "Y": 16, "Units": [["Footman", 1]]},
             {"Do": "TroopDrop", "X": 14, "Y": 14, "Units": [["Knight", 1]]},
             {"Do": "TroopDrop", "X": 14, "Y": 12, "Units": [["Copter", 1]]}])");
    SlowDown();
    for (const char* model : {"Footman", "Knight", "Copter"}) {
        // It has to turn on its way.
        const std::vector<float> steps = StepsOnTheWay(*OwnUnits(model).at(0), {3, -1});
        ASSERT_GT(std::ssize(steps), 4 * kFramesOfSpeedingUp) << model;
        for (int i = kFramesOfSpeedingUp; i < std::ssize(steps) - kFramesOfSpeedingUp; ++i)
            ASSERT_NEAR(steps[i] / steps[i - 1], 1, 0.15) << model << " in frame " << i;
        EXPECT_LT(std::ranges::max(steps), 1.2 * steps[steps.size() / 2])
            << model << " jumps at its start or end";
    }
}

TEST_F(GlidingTest, WhoeverWalksIntoThePictureIsSeenThere) {
    Play(
        R"([{"Do": "TroopDrop", "X": 8, "Y": 16, "Units": [["Footman", 2], ["Archer", 2], ["Knight", 1]]}])");
    SlowDown();
    std::vector<int> army;
    for (const ClientUnit* unit : Entities().OwnSide().Units()) army.push_back(unit->Id());
    PictureWatch picture;
    for (const Point2I goal : {Point2I{34, 16}, Point2I{8, 16}}) {
        Watch(goal);
        AICommandHelper::SendUnitsMove(army, goal, UnitMoveStyle::Forced, UnitSpeedMoveStyle::DifferentSpeed,
                                       UnitReachStyle::Default);
        for (const int end = Context::CurrentTick() + 180; Context::CurrentTick() < end;) {
            RunFrame();
            picture.Look();
        }
    }
    EXPECT_THAT(picture.Missing(), testing::IsEmpty());
}

using StoppingTest = UnitViewTest;

TEST_F(StoppingTest, AUnitAtTheBorderOfItsCellIsListedInIt) {
    ClientUnit& unit = Make("Footman");
    const Point2I cell = unit.Cell() - Point2I{2, 0};
    const Vector3 border = Entities().Map.CenterCellWorldPoint(cell) + Vector3(0.5f, 0, 0);
    ASSERT_NE(BattleMap3DUtils::CellUnderPoint(border), cell);
    unit.MoveEngine().MoveEngineStart(border, cell, 2);
    Client.RunUntil([&] { return unit.Cell() == cell; });
}

}  // namespace
}  // namespace zarn::view
