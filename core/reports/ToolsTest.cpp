/*
 * Tries out two diagnostic tools on a small platform of its own: the profiler, which writes
 * recordings and snapshots as files, and a component that logs how a download goes. The tests run
 * frames by hand and then check the files or the log.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/performance/HVRuntimeProfiler.h"
#include "core/reports/DownloadingTests.h"
#include "core/testing/TestLog.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::StartsWith;

class DiagnosticToolsTest : public testing::Test {
 protected:
    TestLog m_log;
    TestFolder m_folder;
    Platform m_platform{"test", m_folder.Path};
};

TEST_F(DiagnosticToolsTest, TheProfilerWritesIntoItsFolder) {
    const std::filesystem::path data = HVRuntimeProfiler::ProfilerDataPath();
    HVRuntimeProfiler::StartRecord("b");
    HVRuntimeProfiler::StartRecord("a");  // one at a time
    HVRuntimeProfiler::TakeSnapshot("one");
    // Asked for while the first snapshot is still in process, so no file comes of it.
    HVRuntimeProfiler::TakeSnapshot("two");
    // The 0.02 seconds of this frame appear as 20000 in the duration column.
    m_platform.Loop.RunFrame(Seconds(0.02));
    m_platform.Loop.RunFrame();
    HVRuntimeProfiler::StopRecord();
    EXPECT_THAT(ReadFile(data / "b.raw").value(), StartsWith("frame,duration,busy\n1,20000,"));
    EXPECT_THAT(ReadFile(data / "one.snap").value(), HasSubstr("[stack]"));
    EXPECT_FALSE(std::filesystem::exists(data / "a.raw"));
    EXPECT_FALSE(std::filesystem::exists(data / "two.snap"));
    EXPECT_FALSE(HVRuntimeProfiler::IsSnapshotInProcess());
    // A name that leads out of the folder is refused.
    EXPECT_THROW(HVRuntimeProfiler::StartRecord("../a"), ArgumentException);

    HVRuntimeProfiler::ClearProfilerData();
    EXPECT_FALSE(std::filesystem::exists(data));
    HVRuntimeProfiler::StartRecord();
    HVRuntimeProfiler::StopRecord();
    // The folder was cleared before, so its first entry is the recording that got its name from
    // the profiler.
    const std::string name = std::filesystem::directory_iterator(data)->path().filename();
    EXPECT_THAT(name, MatchesRegex("Profiler_[0-9]+-[0-9]+-[0-9]+_[0-9]+-[0-9]+-[0-9]+.raw"));
}

TEST_F(DiagnosticToolsTest, ADownloadTellsHowItGoes) {
    TestHttpServer server;
    server.Answers["/file"] = {.Body = "12345", .Delay = std::chrono::milliseconds(100)};
    SceneObject& object = SceneObject::Create("Download");
    // Switched off while the component is added, so that it does not start before its Url is set.
    object.SetActive(false);
    object.AddComponent<DownloadingTests>().Url = server.Url("/file");
    object.SetActive(true);
    for (int i = 0; i < 3; ++i) m_platform.Loop.RunFrame(Seconds(0.5));
    ASSERT_TRUE(RunFramesUntil(m_platform.Loop, [&] { return m_log.Entries.size() == 2; }));
    EXPECT_THAT(m_log.Entries, ElementsAre("D DOWNLOADING PROGRESS Progress: 0 Bytes: 0",
                                           MatchesRegex("D <b>DOWNLOADED</b> 5  [0-9]+ms")));
}

}  // namespace
}  // namespace zarn
