/*
 * Tests two sides of detecting a main thread that no longer responds. RecordingWatchDog takes the
 * controller's calls down as words, so that a test can compare exact sequences, and it keeps the
 * callback, so that a test can hand in a report itself. The LocalWatchDog test uses a real loop,
 * application and thread: the test thread counts as the main thread and hangs until the report
 * arrives. That test depends on real time, so its sleep must stay longer than the timeout.
 */
#include "core/watchdog/ANRWatchDog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "core/watchdog/LocalWatchDog.h"
#include "platform/device/Application.h"
#include "platform/diagnostics/StackTrace.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class RecordingWatchDog : public IANRWatchDog {
 public:
    void RegisterCallback(std::function<void(const ANRReport&)> callback) override {
        Calls.push_back("register");
        Callback = std::move(callback);
    }
    void SetReportSettings(const ANRReportSettings&) override { Calls.push_back("report"); }
    void StartWatchDogThread(const ANRThreadSettings&) override { Calls.push_back("start"); }
    void StopWatchDogThread() override { Calls.push_back("stop"); }
    // Throws so that the first test can show that the controller keeps this exception from its
    // caller.
    void TestANR(int, int) override { throw InvalidOperationException("There is no plugin"); }

    // Empties the list while returning it, so each expectation sees just the calls made since the
    // one before.
    std::vector<std::string> Take() { return std::exchange(Calls, {}); }
    std::vector<std::string> Calls;
    std::function<void(const ANRReport&)> Callback;
};

TEST(ANRWatchDogTest, OnlyWhatChangedIsToldToTheWatchDog) {
    TestLog log;
    const auto dog = std::make_shared<RecordingWatchDog>();
    ANRWatchDogController controller(dog);
    controller.Init();
    EXPECT_THAT(dog->Take(), ElementsAre("register", "report", "start"));
    // A repeated Init neither calls the dog nor logs; the expected entries below hold no second
    // start for it.
    controller.Init();
    EXPECT_THAT(dog->Take(), IsEmpty());

    ANRWatchDogSettings settings = ANRWatchDogController::GetSettings();
    // This value belongs to the report settings alone, so the running thread is not started anew.
    // TimeoutInterval below is a thread setting and has the opposite effect.
    settings.DispatchTouchEventTimeout = 1;
    controller.OnSettingsChanged(settings);
    EXPECT_THAT(dog->Take(), ElementsAre("report"));
    settings.TimeoutInterval = 1;
    controller.OnSettingsChanged(settings);
    EXPECT_THAT(dog->Take(), ElementsAre("start"));
    controller.OnSettingsChanged(std::nullopt);
    controller.OnSettingsChanged(std::nullopt);
    EXPECT_THAT(dog->Take(), ElementsAre("stop"));
    const std::string prefix = "I ANRWatchDogController::OnSettingsChanged() ";
    EXPECT_THAT(log.Entries,
                ElementsAre(prefix + "Start watch dog thread.", prefix + "Update watch dog parameters.",
                            prefix + "Start watch dog thread.", prefix + "Stop watch dog thread."));
    EXPECT_NO_THROW(controller.TestAnr(1, 2));
    EXPECT_THAT(settings.ToString(), HasSubstr("(TimeoutInterval = 1, IsReportMainThreadOnly = False, "));
}

TEST(ANRWatchDogTest, EveryCauseIsAnEntry) {
    const auto dog = std::make_shared<RecordingWatchDog>();
    ANRWatchDogController controller(dog);
    controller.Init();
    // Made after Init, whose own "Start watch dog thread." entry would otherwise come first.
    TestLog log;
    // The error text is cut before each "Caused by: " and the pieces keep their line ends. The
    // first field, "it hangs", shows up in no entry.
    dog->Callback({"it hangs", "report", "a\nb\nCaused by: c\nCaused by: d\ne", "", ""});
    EXPECT_THAT(log.Entries, ElementsAre("I ============== ANR Report ==============\nreport",
                                         "I ======== Error and stack traces ========\na\nb\n",
                                         "I Caused by: c\n", "I Caused by: d\ne\n", "E ANR Detected"));
}

}  // namespace

/// Has a name in stack traces.
[[gnu::noinline]] void HangForATest(const std::atomic<bool>& end) {
    while (!end) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

namespace {

TEST(LocalWatchDogTest, TellsWhereTheMainThreadHangs) {
    const TestFolder folder;
    FrameLoop loop;
    Application application("test", folder.Path);
    // The constructor uses the current loop and application, so both must exist by now.
    LocalWatchDog dog;
    std::vector<ANRReport> reports;
    std::atomic<bool> isReported = false;
    dog.RegisterCallback([&](const ANRReport& report) {
        reports.push_back(report);
        isReported = true;
    });
    application.SetPaused(true);  // no frames are expected now
    dog.StartWatchDogThread({.TimeoutInterval = 200});
    // 300 ms is beyond the timeout of 200 ms, so a dog that ignored the pause would report here.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_FALSE(isReported);
    application.SetPaused(false);

    // No frame runs after the resume, so the silence grows past 200 ms. The callback then sets the
    // flag from the dog's thread, which ends the hang.
    HangForATest(isReported);
    // Joins the dog's thread, after which the list can be read without a lock.
    dog.StopWatchDogThread();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0].Error, HasSubstr("HangForATest"));
    EXPECT_THAT(reports[0].Report, HasSubstr("Memory: "));
}

}  // namespace
}  // namespace zarn
