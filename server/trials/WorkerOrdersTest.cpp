#include <gtest/gtest.h>

#include <random>

#include "server/content/missions/Mission.h"
#include "server/trials/testing/ScheduleQuirks.h"
#include "server/trials/testing/Trial.h"
#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/paths/ValidateCellSchedSystem.h"

namespace zarn::server {
namespace {

Ref<AIComm> MoveAll(const BattleSide& side, int x, int y) {
    std::vector<int> ids;
    for (const Ref<Unit>& un : side.Units) {
        if (un && un->Life > 0) ids.push_back(un->Id);
    }
    const auto move = New<AICommUnitsMove>();
    move->SideId = side.Id;
    move->Units.Make(static_cast<int>(ids.size()));
    std::ranges::copy(ids, move->Units.begin());
    move->X = static_cast<std::int16_t>(x);
    move->Y = static_cast<std::int16_t>(y);
    return move;
}

/// Gives the number of ticks in which a worker was off his schedule. Any other report fails the test.
int RunAndWatch(Trial& trial, int lastTick) {
    int ticksOff = 0;
    for (; trial.Tick() < lastTick; trial.Step()) {
        ValidateCellSchedSystem::process(
            *trial);  // ahead of the tick, while the workers are as it finds them
        const std::vector<std::string> reports = trial.TakeScheduleReports();
        for (const std::string& report : reports)
            EXPECT_TRUE(IsAboutWorkerOffSchedule(*trial, report)) << report;
        ticksOff += !reports.empty();
    }
    return ticksOff;
}

/// The client's tests give such orders at ticks that depend on the machine's load, and put up with this one
/// report. A longer hunt: ZARN_FIRST=0 ZARN_BATTLES=2000, in the release build.
TEST(WorkerOrders, AtAnyTickLeaveOnlyAWorkerBrieflyOffHisSchedule) {
    constexpr int kBriefly = 10;
    const Mission duel("duel");
    const int first = SettingOr("ZARN_FIRST", 3);
    for (int seed = first; seed < first + SettingOr("ZARN_BATTLES", 2); ++seed) {
        SCOPED_TRACE(seed);
        Trial trial(duel.Build(seed));
        std::minstd_rand random(seed + 1);
        const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
        int ticksOff = 0;
        for (int due = 20; due <= 300; due += 20) {
            ticksOff += RunAndWatch(trial, due + below(12));
            const int x = 20 + below(7);
            const int y = 20 + below(11);
            ASSERT_EQ(trial.Perform(*MoveAll(*trial->OwnSide, x, y)), AICommErrorCodes::SUCCESS);
        }
        EXPECT_LT(ticksOff, kBriefly);
    }
}

}  // namespace
}  // namespace zarn::server
