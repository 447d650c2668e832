/*
 * Tests the sample window of the recorders, the counting of frames, and the profiler together with
 * its display. The tests run frames of a given length, so the expected rates follow from those
 * lengths and not from the speed of the machine.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/performance/PerformanceProfiler.h"
#include "platform/Platform.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

TEST(PerformanceRecordersTest, TheLatestSamplesCount) {
    MomentumPerformanceRecorder recorder;
    for (const int sample : {10, 20, 30}) recorder.AddNext(sample);
    EXPECT_EQ(recorder.AverageValue(), 20);
    EXPECT_EQ(recorder.MinValue(), 10);
    EXPECT_EQ(recorder.MaxValue(), 30);
    // With the three above this makes 1025 samples, one more than the ring holds, so the 10 is
    // overwritten and 20 is the smallest left.
    for (int i = 0; i < 1022; ++i) recorder.AddNext(40);
    EXPECT_EQ(recorder.MinValue(), 20);

    EXPECT_EQ(ContinuousProfilerRecorder::ListToString({60, 8, 59}), "60,8!,59");
    EXPECT_EQ(ContinuousProfilerRecorder::ListToString({}), "0");
}

class PerformanceTest : public testing::Test {
 protected:
    // Must stand before the platform, whose initializer uses its path.
    TestFolder m_folder;
    Platform m_platform{"test", m_folder.Path, FrameLoop::RealTime::Frames};
};

TEST_F(PerformanceTest, FramesAreCounted) {
    FpsPerformanceModule fps;
    const auto runSecond = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            // The frames add up to 1.001 seconds, so that rounding cannot leave the sum just short
            // of a full second.
            m_platform.Loop.RunFrame(Seconds(1.001 / frames));
            fps.Update();
        }
    };
    runSecond(58);
    EXPECT_EQ(fps.CurrentFps(), 58);
    EXPECT_EQ(fps.MinimalFps(), 58);
    runSecond(30);
    EXPECT_EQ(fps.CurrentFps(), 30);
    // The mean of the two seconds: (58 + 30) / 2.
    EXPECT_EQ(fps.AverageFps(), 44);
}

TEST_F(PerformanceTest, TheProfilerRecordsAndTheDisplayShows) {
    const auto& display = SceneObject::Create("Display").AddComponent<UIPerformanceDisplay>();
    m_platform.Loop.RunFrame();
    EXPECT_EQ(display.DisplayString(), "Waiting for PerformanceProfiler...");

    m_platform.Application.TargetFrameRate = 30;
    const auto& profiler = SceneObject::Create("Profiler").AddComponent<PerformanceProfiler>();
    // Frames of 0.01 seconds would be 100 a second, but the highest sample is expected to be the
    // target rate of 30.
    for (int i = 0; i < 110; ++i) m_platform.Loop.RunFrame(Seconds(0.01));
    EXPECT_EQ(profiler.AccumulatedData().MomentumFps.MaxValue(), 30);
    m_platform.Loop.RunFrame(Seconds(0.04));
    EXPECT_EQ(profiler.AccumulatedData().MomentumFps.CurrentValue(), 25);
    // Only about 1.14 seconds have passed of an interval of 5, so the note of the first update is
    // the only one.
    EXPECT_EQ(profiler.AccumulatedData().ContinuousFps.GetMaxValuesAsString(), "30");
    EXPECT_GT(profiler.AccumulatedData().MomentumAllocatedRam.CurrentValue(), 0);

    EXPECT_FALSE(display.IsShown());
    m_platform.Input.KeyDown(Key::F8);
    // This frame is as long as the last, so the text says 25 whether the display or the profiler
    // is updated first.
    m_platform.Loop.RunFrame(Seconds(0.04));
    EXPECT_TRUE(display.IsShown());
    EXPECT_THAT(display.DisplayString(), StartsWith("Frames a second: 25 (average "));
}

}  // namespace
}  // namespace zarn
