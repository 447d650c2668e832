/*
 * Tests the error capture, the lookup of marked objects and the commands of the automation server.
 * The capture tests fill two configurations, call Start, write to the real logger and compare what
 * the provider has kept. The object tests build small scenes from JSON templates. The server tests
 * send real HTTP requests to an Automation in the same process and run frames until the answer is
 * there.
 */
#include "client/gui/testing/TestScreen.h"
#include "client/gui/windows/DialogWindowView.h"
#include "client/tools/automation/Automation.h"
#include "client/tools/automation/TestableObjects.h"
#include "core/analytics/EventSendingSystem.h"
#include "core/json/Json.h"
#include "core/logging/Sinks.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn::tools {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A test sets Config and SendingConfig first and then calls Start, which copies both; a later
// change to them does not reach the provider. The console is limited to fatal entries meanwhile,
// since these tests log errors on purpose, and the destructor sets it to Debug.
class ErrorCaptureTest : public testing::Test {
 protected:
    ErrorCaptureTest() { SetConsoleLevel(DebugLevel::Fatal); }
    ~ErrorCaptureTest() override { SetConsoleLevel(DebugLevel::Debug); }

    void Start() {
        m_errors =
            std::make_shared<ZarnCustomErrorProvider>(std::make_shared<ZarnCustomErrorProviderConfig>(Config),
                                                      std::make_shared<SendingErrorsConfig>(SendingConfig));
        m_errors->Start();
    }
    // Empties the provider as it reads, so a second call returns just what was logged in between.
    std::vector<std::string> Taken() {
        std::vector<std::string> texts;
        for (const auto& error : m_errors->GetAllCustomError()) texts.push_back(error.Text);
        m_errors->ClearCustomError();
        return texts;
    }

    ZarnCustomErrorProviderConfig Config;
    SendingErrorsConfig SendingConfig;
    std::shared_ptr<ZarnCustomErrorProvider> m_errors;
};

// The info line matches no list and is dropped, while the warning counts because of "lost the
// way". "A known fault again" contains a known text whose stack trace is left empty, and "of the
// network" is ignored by its message. "Half known" still counts: its entry also demands
// "NoSuchFunction" in the stack trace.
TEST_F(ErrorCaptureTest, ErrorsCountAndSoDoesWhateverIsOnTheBlackList) {
    Config.FailTestsIfLogContains = {"lost the way"};
    Config.DoNotFailTestsErrors = {{"A known fault", ""}, {"Half known", "NoSuchFunction"}};
    SendingConfig.CompleteIgnoreErrors = {"of the network"};
    Start();
    HVLogger::Info("A unit stands");
    HVLogger::Warning("A unit lost the way");  // the report of this one names it again
    HVLogger::Error("A known fault again");
    HVLogger::Error("A fault of the network");
    HVLogger::Error("Half known");
    HVLogger::Error("News");
    EXPECT_THAT(Taken(), ElementsAre(HasSubstr("lost the way"), "error:unknownError.Half known",
                                     "error:unknownError.News"));
}

// An answer carries errors if sending is on, something is kept and the command is not among the
// excluded ones, as "getPNGScreenshot" is by default. An error logged before the driver asked is
// still there afterwards.
TEST_F(ErrorCaptureTest, TheDriverGetsThemOnceItHasAsked) {
    Start();
    EXPECT_FALSE(m_errors->IsNeedSendError("tap"));
    HVLogger::Error("News");
    EXPECT_FALSE(m_errors->IsNeedSendError("tap"));
    m_errors->SetIsNeedSending(true);
    EXPECT_TRUE(m_errors->IsNeedSendError("tap"));
    EXPECT_FALSE(m_errors->IsNeedSendError("getPNGScreenshot"));
    m_errors->ClearCustomError();
    EXPECT_FALSE(m_errors->IsNeedSendError("tap"));

    // Five more than the limit: of 305 errors the first five are pushed out and 300 remain.
    for (std::size_t i = 0; i < ZarnCustomErrorProvider::kMostErrors + 5; ++i) HVLogger::Error("News");
    EXPECT_EQ(Taken().size(), ZarnCustomErrorProvider::kMostErrors);
}

// The blank text makes the provider drop the whole configuration, after which errors are captured
// without it. Its complaint about that is logged in the constructor, before Start subscribes, and
// so is not among the errors taken.
TEST_F(ErrorCaptureTest, AListThatWouldFitEverythingDoesNotCount) {
    Config.DoNotFailTestsErrors = {{" ", ""}};
    Start();
    HVLogger::Error("News");
    EXPECT_THAT(Taken(), ElementsAre("error:unknownError.News"));
}

// Turning off the driver's side leaves the list empty but not the report. The one line expected in
// the log is the repeated warning; the error itself reaches the provider through OnErrorPushed.
TEST_F(ErrorCaptureTest, ErrorsMayOnlyBeReported) {
    Config.SendingCustomErrorToAutomationClient = false;
    std::vector<std::string> lines;
    const Subscription log =
        HVLogger::OnLogPushed().Subscribe([&](std::string_view line) { lines.emplace_back(line); });
    Start();
    HVLogger::Error("News");
    EXPECT_THAT(Taken(), IsEmpty());
    EXPECT_THAT(lines, ElementsAre(HasSubstr("Message from log: News")));
}

class TestableObjectsTest : public GuiTest {};

TEST_F(TestableObjectsTest, TestsFindWhatIsMarkedWhereverItStands) {
    MakeFrom(R"({"Use": "Element", "Children": {
        "Play": {"Use": "GreenButton", "TestableObjectComponent": {"ID": "ToBattle"}},
        "Row": {"Use": "Element", "TestableObjectsList": {"ID": "Prices", "List": {"Price": ["./Gems", "./Gold"]}},
                "Children": {"Gems": {"Use": "Label"}, "Gold": {"Use": "Label"}}}
    }})");
    // "ToBattle" comes from a component on the object itself, "Price" from the list of its parent,
    // where the first of two objects wins, and "Prices" is the id of the list and so means the
    // Row.
    EXPECT_EQ(FindTestableObject("ToBattle"), Find("Play"));
    EXPECT_EQ(FindTestableObject("Price"), Find("Gems"));
    EXPECT_EQ(FindTestableObject("Prices"), Find("Row"));
    EXPECT_EQ(FindTestableObject("Nothing"), nullptr);
    const JSON paths = JSON::parse(GetPathsDictionaryAsJson());
    EXPECT_EQ(paths["ToBattle"].size(), 1);
    EXPECT_THAT(paths["ToBattle"][0].get<std::string>(), testing::EndsWith("/Made/Play"));
    EXPECT_EQ(paths["Price"].size(), 2);

    // An inactive object of a list is left out of the search, so the next one with the same id
    // takes its place.
    Find("Gems")->SetActive(false);
    EXPECT_EQ(FindTestableObject("Price"), Find("Gold"));
}

class AutomationToolsTest : public GuiTest {
 protected:
    // Sends the arguments as the body, with & between them. Frames have to run while it waits, or
    // the transfer would not finish.
    std::string Ask(const Automation& automation, const std::string& command,
                    const std::string& arguments = "") {
        const auto transfer =
            App.Platform.Http.Send({.Url = fmt::format("http://127.0.0.1:{}/{}", automation.Port(), command),
                                    .Method = "POST",
                                    .Body = arguments});
        EXPECT_TRUE(RunFramesUntil(App.Platform.Loop, [&] { return transfer->IsDone(); }));
        return transfer->Response().Body;
    }
};

// The object at x 3.5 and z 7.5 lies in cell 3, 7. Port 0 lets the system choose a free port,
// which Ask then reads from the object. No battle runs here, so the cell's coordinates are refused
// for the scene before the point itself is looked at.
TEST_F(AutomationToolsTest, ADriverAsksForMoreThanTheScreen) {
    MakeFrom(R"({"Use": "GreenButton", "TestableObjectComponent": {"ID": "ToBattle"}})")
        .GetTransform()
        .SetPosition({3.5f, 0, 7.5f});
    const Automation automation(0);
    const std::string id = Ask(automation, "findTestableObject", "ToBattle");
    EXPECT_EQ(Ask(automation, "getCellUnderObject", id), R"({"X":3,"Y":7})");
    EXPECT_EQ(Ask(automation, "getCellUnderObject", "99"), "error:notFound");
    EXPECT_EQ(Ask(automation, "getBattleCellScreenCoordinates", "100&100"), "error:errorWrongScene");
    EXPECT_EQ(Ask(automation, "isSnapshotInProcess"), "False");
    EXPECT_EQ(Ask(automation, "getCustomErrors"), "[]");
    EXPECT_THAT(Ask(automation, "startProfilerRecord", "../escape"), testing::StartsWith("error:"));
}

// "day" occurs in neither text, so the dialog stays. "rest" is in the header and "hour" in the
// message: both match, hence two log entries for one dialog.
TEST_F(AutomationToolsTest, DialogsThatNobodyNeedsCloseByThemselves) {
    Start();
    auto& dialog = Get<DialogWindowView>();
    Get<IDialogWindowUIService>().ShowMessage("The servers rest", "Come back in an hour");
    Wait(1);
    SkipDialog(dialog, {"day"});
    EXPECT_TRUE(dialog.Object().IsActive());
    SkipDialog(dialog, {"rest", "hour"});
    Wait(1);
    EXPECT_FALSE(dialog.Object().IsActive());
    EXPECT_EQ(std::ranges::count_if(
                  Log.Entries, [](const std::string& entry) { return entry.contains("window skipped"); }),
              2);
}

}  // namespace
}  // namespace zarn::tools
