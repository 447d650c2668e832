/*
 * Checks what is left on disk after a crash and after an orderly close. The crashes happen in the
 * child process of a death test, while the parent reads the log and the reports afterwards. Both
 * sides meet only in the files of the test folder, so nothing the child held in memory can make a
 * test pass.
 */
#include "platform/diagnostics/CrashReports.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include "platform/device/Files.h"
#include "platform/diagnostics/BackgroundFile.h"
#include "platform/testing/TestFolder.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string Read(const std::filesystem::path& path) { return ReadFile(path).value_or(""); }

class CrashReportsTest : public testing::Test {
 protected:
    // This style starts the program anew for the child. A plain fork would carry over only the
    // calling thread, and not the one that writes background files.
    CrashReportsTest() { testing::FLAGS_gtest_death_test_style = "threadsafe"; }

    BackgroundFile Open() {
        // Built directly in the caller's variable: the class cannot be copied, and the background
        // writer keeps the object's address.
        return BackgroundFile(open((m_folder / "log").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600));
    }
    std::vector<std::string> Reports() {
        std::vector<std::string> reports;
        CrashReports::Process(m_folder, [&](const std::string& text) { reports.push_back(text); });
        return reports;
    }

    const TestFolder m_testFolder;
    const std::filesystem::path& m_folder = m_testFolder.Path;
};

TEST_F(CrashReportsTest, ACrashLosesNoTextAndLeavesAReport) {
    const auto crash = [this] {
        BackgroundFile log = Open();
        CrashReports::Watch(m_folder);
        for (int i = 0; i < 50'000; ++i) log.Write("line ", std::to_string(i), "\n");
        std::raise(SIGSEGV);
    };
    EXPECT_DEATH(crash(), "");
    EXPECT_THAT(Read(m_folder / "log"), testing::EndsWith("line 49998\nline 49999\n"));
    EXPECT_THAT(Reports(), ElementsAre(testing::StartsWith("Signal 11 (SEGV)\n")));
    // Reading the reports has deleted them, so a second look finds none.
    EXPECT_THAT(Reports(), ElementsAre());
}

TEST_F(CrashReportsTest, AnExceptionThatNobodyCatchesReachesTheListener) {
    const auto crash = [this] {
        BackgroundFile log = Open();
        CrashReports::Watch(m_folder);
        CrashReports::SetUnhandledListener(
            [&log](const std::exception_ptr& failure) { log.Write(DescribeException(failure)); });
        // An exception that leaves a thread's function calls std::terminate on that thread, so
        // join does not return.
        std::thread([] { throw FormatException("Nobody reads this"); }).join();
    };
    EXPECT_DEATH(crash(), "");
    EXPECT_EQ(Read(m_folder / "log"), "FormatException: Nobody reads this");
    // The listener returned normally, which turned the report off before the abort signal came.
    EXPECT_THAT(Reports(), ElementsAre());
}

TEST_F(CrashReportsTest, TextsOfAllThreadsAreInTheFileWhenItIsClosed) {
    {
        BackgroundFile log = Open();
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread) {
            threads.emplace_back([&log] {
                for (int i = 0; i < 5'000; ++i) log.Write("whole ", "line", "\n");
            });
        }
        // Joins the threads before the file closes; 4 threads with 5,000 lines each make the
        // 20,000 expected below.
        threads.clear();
    }
    std::string expected;
    for (int i = 0; i < 20'000; ++i) expected += "whole line\n";
    EXPECT_EQ(Read(m_folder / "log"), expected);
}

}  // namespace
}  // namespace zarn
