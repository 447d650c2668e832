/*
 * Tests the memory figures, the low memory chain from the application to the features, and the
 * frame rate setting. Files are written to a temporary folder that stands for the root of the
 * system. The low memory test sends signals through a real handler and controller, and reads the
 * outcome from the calls a fake feature records and from the log.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/app/FpsLockController.h"
#include "core/memory/LowMemory.h"
#include "core/memory/MemoryInfo.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// Megabytes round down, so one byte short of a megabyte is 0. The last two cases lie at the limit
// of int: 2^51 bytes are 2^31 MB, one more than fits.
TEST(MemoryInfoTest, Megabytes) {
    const std::int64_t mb = 1 << 20;
    for (const auto& [bytes, expected] : std::vector<std::pair<std::int64_t, int>>{
             {0, 0}, {-1, -1}, {mb - 1, 0}, {mb, 1}, {(mb << 31) - 1, 2147483647}, {mb << 31, -1}}) {
        EXPECT_EQ(MemoryInfo::ValueInMb(bytes), expected) << bytes;
    }
}

TEST(MemoryInfoTest, WhatTheSystemDoesNotTellIsMissing) {
    const TestFolder folder;
    const std::string root = folder.Path.string() + "/";
    TestLog log;
    EXPECT_EQ(MemoryInfo::GetMemoryInfo(root).Total, -1);
    EXPECT_THAT(log.Entries, testing::SizeIs(1));

    // The line without a unit stands before MemAvailable to show that it does not stop the
    // reading. The threshold has a file of its own, absent here, so it stays -1.
    WriteFile(root + "proc/meminfo",
              "MemTotal:       2048 kB\nMemFree: 1 kB\nHugePages_Total:       0\n"
              "MemAvailable:    1024 kB\n");
    const MemoryInfo info = MemoryInfo::GetMemoryInfo(root);
    EXPECT_EQ(info.TotalInMb(), 2);
    EXPECT_EQ(info.AvailableInMb(), 1);
    EXPECT_EQ(info.ThresholdInMb(), -1);
}

struct Feature : IMemoryPrepareable, IMemoryPreCleanable, IMemoryCleanable {
    void Prepare() override { Calls.push_back("prepare"); }
    void PreFreeMemory() override { Calls.push_back("pre free"); }
    void FreeMemory() override {
        // Recorded before the throw, so a failing call counts too.
        Calls.push_back("free");
        if (Fails) throw InvalidOperationException("It is in use");
    }
    std::vector<std::string> Calls;
    bool Fails = false;
};

TEST(MemoryAnalyzeControllerTest, FeaturesPrepareAndFreeMemory) {
    const TestFolder folder;
    FrameLoop loop;
    Application application("test", folder.Path);
    TestLog log;
    // Just below the minimum and exactly on it; the latter already counts as enough.
    for (const int memory : {2047, 2048}) {
        application.Device.SystemMemorySize = memory;
        const auto feature = std::make_shared<Feature>();
        // Has to come after the memory size is set, since the repository reads it once, on
        // construction.
        const auto repository = std::make_shared<MemoryAnalyzeRepository>();
        // The feature is listed twice as cleanable, so a failure in the first call can be seen to
        // keep the second from running.
        MemoryAnalyzeController controller({feature}, {feature, feature}, {feature}, repository);
        PersistentLowMemoryHandler handler;
        handler.Initialize();
        controller.Initialize();
        EXPECT_EQ(feature->Calls.size(), memory == 2048 ? 1u : 0u);

        feature->Calls.clear();
        application.ReportLowMemory();
        EXPECT_THAT(feature->Calls, ElementsAre("pre free", "free", "free"));
        feature->Fails = true;
        application.ReportLowMemory();
        // Three calls from before, then "pre free" and the one "free" that throws.
        EXPECT_EQ(feature->Calls.size(), 5u);

        controller.Dispose();
        handler.Dispose();
        application.ReportLowMemory();
        EXPECT_EQ(feature->Calls.size(), 5u);
    }
    const std::vector<std::string> once{"I Started freeing up memory...", "I Done freeing up memory.",
                                        "I Started freeing up memory...", "E InvalidOperationException"};
    // Each of the two rounds logs four entries. The failing signal has no "Done" line, as the
    // error cuts it short.
    EXPECT_EQ(log.Entries.size(), 8u);
    log.Entries.resize(4);
    EXPECT_EQ(log.Entries, once);
}

TEST(FpsLockControllerTest, TheFrameLoopFollowsTheSetting) {
    struct Quality : IPersistentDeviceQualityRepository {
        IReadOnlyReactiveProperty<int>& TargetFrameRate() const override { return Rate; }
        ReactiveProperty<int> Rate{30};
    };
    const TestFolder folder;
    FrameLoop loop;
    Application application("test", folder.Path);
    const auto quality = std::make_shared<Quality>();
    FpsLockController controller(quality);
    controller.Initialize();
    // The value present at the start is applied without waiting for a change.
    EXPECT_EQ(application.TargetFrameRate, 30);
    quality->Rate = 60;
    EXPECT_EQ(application.TargetFrameRate, 60);
}

}  // namespace
}  // namespace zarn
