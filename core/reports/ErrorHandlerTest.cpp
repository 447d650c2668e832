/*
 * Runs a real handler on a folder of its own and with a sender that merely keeps what it is given,
 * then logs and inspects the reports. The fixture starts the handler before the test body, so the
 * tests read the reports right after logging, without waiting. Tests about storage stop the
 * handler first, then load its folder or start a second handler on it, which stands for the next
 * run.
 */
#include "core/reports/ErrorHandler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>

#include "core/parameters/ParamNames.h"
#include "core/reports/StoredErrors.h"
#include "platform/diagnostics/CrashReports.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

// Keeps reports in the order of their arrival and delivers nothing. A test that needs a delivery
// raises OnEventSent itself, as HttpDataSender does after an upload.
class FakeSender : public IDataSender<ErrorData> {
 public:
    void SetUrl(std::string) override {}
    void SendData(ErrorDataRef error) override {
        // Errors may be logged on a thread other than the test's, so writing and reading share
        // this lock.
        const std::lock_guard lock(m_lock);
        m_sent.push_back(std::move(error));
    }
    std::vector<ErrorDataRef> Sent() {
        // The list is copied under the lock, which lets callers index the result after the lock is
        // released.
        const std::lock_guard lock(m_lock);
        return m_sent;
    }

 private:
    std::mutex m_lock;
    std::vector<ErrorDataRef> m_sent;
};

class ErrorHandlerTest : public testing::Test {
 protected:
    ErrorHandlerTest() {
        // In this style a death test runs the program anew for the child process instead of only
        // forking, which matters because other threads may exist by then.
        testing::FLAGS_gtest_death_test_style = "threadsafe";
        m_handler = Start();
    }
    // Some tests have disposed of the handler before, so Dispose has to bear a second call.
    ~ErrorHandlerTest() override { m_handler->Dispose(); }

    // A second call gives a new handler on the same folder and sender: it finds what the first one
    // stored, and its reports are added to the same list.
    std::shared_ptr<ErrorHandler> Start() {
        const auto client = std::make_shared<ContextInfoCollectorDefault>([] {
            ClientFacts info;
            info.AccountId = 42;
            return info;
        });
        auto handler = std::make_shared<ErrorHandler>(
            m_folder, std::make_shared<ContextInfoCollector>(client), m_sender);
        handler->Initialize();
        return handler;
    }
    // Throws if there is no such report, while a missing parameter gives "(none)", so tests can
    // also check that a parameter is absent.
    std::string Value(std::size_t error, std::string_view key) const {
        return m_sender->Sent().at(error)->Parameters.GetPairValueSafe(key, "(none)").Str();
    }

    // The order of these members matters: m_folder refers into m_testFolder, and the handler,
    // declared last, is released before the folder and the sender.
    const TestFolder m_testFolder;
    const std::filesystem::path& m_folder = m_testFolder.Path;
    const std::shared_ptr<FakeSender> m_sender = std::make_shared<FakeSender>();
    std::shared_ptr<ErrorHandler> m_handler;
};

TEST_F(ErrorHandlerTest, AReportCarriesArgumentsContextAndTheLinesSinceTheLastOne) {
    for (int i = 0; i < 250; ++i) HVLogger::InfoFmt("line {}", i);
    HVLogger::Error("Logon failed", {{CEParamNameS::LoginToken, "abc"}, {"attempt", 2}});
    HVLogger::Info("after");
    HVLogger::Error("Second");
    ASSERT_THAT(m_sender->Sent(), SizeIs(2));

    const ErrorData& first = *m_sender->Sent()[0];
    ASSERT_THAT(first.LogHistory, SizeIs(201));
    EXPECT_THAT(first.LogHistory.front(), EndsWith("line 50"));
    EXPECT_THAT(first.LogHistory.back(), EndsWith("Logon failed (loginToken=***, attempt=2)"));
    // The arguments of the call come first, with "Arg" and a capital letter in front, then the
    // context. The token is masked in the log line as well as here.
    EXPECT_THAT(first.Parameters.ToString(),
                StartsWith("ArgLoginToken='***', ArgAttempt=2, CpAccountId=42, CpAccountIdLast=0, "));
    // Lines are counted from 0 over the whole run, dropped ones included, so the error after 250
    // lines has index 250.
    EXPECT_EQ(Value(0, "EpLogEventFirstIndex"), "50");
    EXPECT_EQ(Value(0, "EpLogEventLastIndex"), "250");
    EXPECT_EQ(Value(0, "EpLogMessageShort"), "Logon failed");
    EXPECT_EQ(Value(0, "EpDomain"), "core/reports");
    EXPECT_THAT(m_sender->Sent()[1]->LogHistory, ElementsAre(EndsWith("after"), EndsWith("Second")));
}

TEST_F(ErrorHandlerTest, OneRunReportsThirtyErrorsAtMost) {
    for (int i = 0; i < 40; ++i) HVLogger::Error("Again");
    EXPECT_THAT(m_sender->Sent(), SizeIs(ErrorHandler::ERROR_MESSAGE_COUNT_MAX));
    // Indices start at 0, so the thirtieth and last report has 29.
    EXPECT_EQ(Value(29, "EpErrorIndex"), "29");
}

TEST_F(ErrorHandlerTest, ErrorsAreGroupedByTextsThatTheirMessagesContain) {
    // Characters must follow one another in the message but need not be adjacent. "tmo" fits
    // "TimeOut", while "mit" does not, as no "i" comes after the "m".
    m_handler->SetSubstringsForGroupedErrors({"mit", "tmo"});
    HVLogger::Error("Connection TimeOut: host");
    HVLogger::Error("Bad state");
    EXPECT_EQ(Value(0, "EpLogMessageShort"), "tmo");
    EXPECT_EQ(Value(1, "EpLogMessageShort"), "Bad state");
}

TEST_F(ErrorHandlerTest, ThePlatformsOwnMessagesAreErrorsToo) {
    m_handler->AddIgnoreErrors({"harmless"});
    m_handler->AddExpectedErrors({"no catalog"});
    // A warning makes no report, but its line waits in the history and shows up as the first line
    // of the next one.
    Console::Report(LogType::Warning, "watch out");
    // Ignoring disregards case and leaves no trace: neither a report nor a line in the history
    // that is checked below.
    Console::Report(LogType::Error, "A Harmless thing");
    // An expected error is still reported and differs by its mark only.
    Console::Report(LogType::Exception, "There is no catalog");
    ASSERT_THAT(m_sender->Sent(), SizeIs(1));
    EXPECT_THAT(m_sender->Sent()[0]->LogHistory,
                ElementsAre(StartsWith("[W "), EndsWith("] There is no catalog")));
    EXPECT_EQ(Value(0, "EpIsExpected"), "True");
    EXPECT_EQ(Value(0, "EpDomain"), "Unknown domain");
    EXPECT_THAT(Value(0, "EpStackTrace"), HasSubstr("testing.Test:Run()"));
    EXPECT_THAT(Value(0, "EpStackTrace"), testing::Not(HasSubstr("ErrorHandler:")));
}

TEST_F(ErrorHandlerTest, ReportsStayOnTheDeviceUntilTheyAreDelivered) {
    HVLogger::Error("Delivered");
    HVLogger::Error("Kept");
    HVLogger::Error("Never stored", {}, DebugOptions::DoNotStore);
    ASSERT_THAT(m_sender->Sent(), SizeIs(3));
    // Delivery removes the first report from the device. The third was never written, so the
    // second alone is left.
    m_sender->OnEventSent(m_sender->Sent()[0]);
    m_handler->Dispose();
    const std::vector<ErrorDataRef> stored = StoredErrors::Load(m_folder / "E");
    ASSERT_THAT(stored, SizeIs(1));
    EXPECT_EQ(stored[0]->ErrorId, m_sender->Sent()[1]->ErrorId);
}

TEST_F(ErrorHandlerTest, OnlyTheThreadOfASceneTellsItsContext) {
    SetThreadInfoCollector(std::make_shared<LogonInfoLogCollector>([] {
        LogonInfoLogCollector::Context context;
        context.LoadingStatus = "Logon.Connected";
        return context;
    }));
    HVLogger::Error("Main");
    // Joining at once makes the worker's report the second one and keeps the collector in place
    // until both errors are logged.
    std::thread([] { HVLogger::Error("Worker"); }).join();
    // The collector would otherwise stay with this thread and add its context to the errors of
    // later tests.
    SetThreadInfoCollector(nullptr);
    EXPECT_EQ(Value(0, "CpLoadingStatus"), "Logon.Connected");
    EXPECT_EQ(Value(0, "CpServerAddress"), "undefined");
    EXPECT_EQ(Value(1, "CpLoadingStatus"), "(none)");
    EXPECT_EQ(Value(1, "CpAccountId"), "42");
}

TEST_F(ErrorHandlerTest, TheSessionGoesToTheServiceButNotOntoTheDevice) {
    SetThreadInfoCollector(std::make_shared<LogonInfoLogCollector>([] {
        LogonInfoLogCollector::Context context;
        context.MainSessionId = "a1b2c3";
        return context;
    }));
    HVLogger::Error("Broken");
    SetThreadInfoCollector(nullptr);
    EXPECT_EQ(Value(0, "CpMainSessionId"), "a1b2c3");

    m_handler->Dispose();
    const std::vector<ErrorDataRef> stored = StoredErrors::Load(m_folder / "E");
    ASSERT_THAT(stored, SizeIs(1));
    // The copy on the device has the id masked, whereas the report that was sent keeps it. The
    // game session is not masked, and reading a report back requires it.
    EXPECT_EQ(stored[0]->Parameters.GetPairValue("CpMainSessionId"), "***");
    EXPECT_EQ(stored[0]->GameSessionId, m_sender->Sent()[0]->GameSessionId);
}

TEST_F(ErrorHandlerTest, TheNextRunReportsHowThisOneEnded) {
    // Each death happens in a child process, so this process goes on and its handler reports
    // nothing. The empty pattern accepts whatever the child prints.
    EXPECT_DEATH(std::raise(SIGSEGV), "");
    EXPECT_DEATH(std::thread([] { throw FormatException("Nobody reads this"); }).join(), "");
    m_handler->Dispose();
    m_handler = Start();
    m_handler->Dispose();  // by then all that was stored is loaded
    std::vector<std::string> messages;
    for (const ErrorDataRef& error : m_sender->Sent()) {
        messages.push_back(error->Parameters.GetPairValue("EpLogMessageShort"));
        EXPECT_EQ(error->Level, DebugLevel::Fatal);
    }
    // The order in which crashes and stored errors are picked up is left open. The exception is
    // grouped by its type and not by its text.
    EXPECT_THAT(messages, testing::UnorderedElementsAre("Crash Report", "FormatException"));
}

TEST_F(ErrorHandlerTest, ListenersLearnOfAnErrorWithItsLines) {
    std::vector<std::string> heard;
    // The listener writes to `heard` by reference, so `heard` is declared first and outlives the
    // subscription.
    const Subscription listening =
        m_handler->OnError.Subscribe([&](const PushedError& error, const std::vector<std::string>& history) {
            heard = history;
            heard.emplace_back(error.MessageShort);
        });
    HVLogger::Info("Before");
    HVLogger::Error("Broken", {{CEParamNameI::Count, 2}});
    // The history already includes the line of the error, with its arguments, while the short
    // message comes without them.
    EXPECT_THAT(heard,
                testing::ElementsAre(testing::EndsWith("Before"), testing::EndsWith("(count=2)"), "Broken"));
}

}  // namespace
}  // namespace zarn
