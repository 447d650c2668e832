#include "client/battle/logic/reports/LogicProfilers.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "shared/protocol/battle/BattleFlowMessages.h"

namespace zarn::view {
namespace {

constexpr int kIntervalTicks = 8, kIntervalLength = 800;

/// Plays ten intervals that the server makes in time, each after one of these delays, and gives the
/// correction that follows.
int PlayIntervals(const std::vector<int>& delays, int correction = 0) {
    LogicExecutionIntervalProfiler profiler;
    profiler.Enable();
    for (int i = 0; i < 10; ++i) {
        const int created = i * kIntervalLength, due = created + ComplexBattleMessage::kLead;
        MessageMeta meta;
        meta.EndReceivingTimestamp = created + delays[i % delays.size()];
        EXPECT_FALSE(profiler.TyrGetLags());
        profiler.AddLatency(i * kIntervalTicks, created, meta);
        profiler.AddOutrun(i * kIntervalTicks, due + correction, meta);
        profiler.AddLegacyLag(i * kIntervalTicks, due, meta);
    }
    return profiler.TyrGetLags().value().NextTimeCorrection;
}

TEST(LogicProfilersTest, TheClientRunsEarlierOnlyAsFarAsIntervalsAreThereInTime) {
    struct Line {
        std::vector<int> Delays;
        int Correction;
    };
    for (const Line& line : {
             Line{{30}, 0},
             Line{{100}, -60},
             Line{{200}, -10},
             Line{{400}, 190},
             Line{{100, 100, 300, 100, 300}, 90},
             // It stood still for a moment.
             Line{{30, 30, 30, 3000, 2200, 1400, 600, 30, 30, 30}, 0},
             Line{{400, 400, 400, 400, 400, 400, 400, 400, 3000, 2200}, 190},
             // The battle was loaded again.
             Line{{7000, 6200, 5400, 4600, 3800, 3000, 2200, 1400, 600, 30}, 0},
             Line{{7600, 6800, 6000, 5200, 4400, 3600, 2800, 2000, 1200, 400}, 0},
             Line{{9000}, 1000},
         }) {
        const int correction = PlayIntervals(line.Delays);
        EXPECT_EQ(correction, line.Correction) << testing::PrintToString(line.Delays);
        EXPECT_EQ(PlayIntervals(line.Delays, correction), correction) << "It has to settle";
    }
}

}  // namespace
}  // namespace zarn::view
