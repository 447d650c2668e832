/*
 * Checks the files that FileLogger leaves on disk: their lines, their names and which old ones are
 * deleted. The loggers live in inner scopes, because the file is complete and the cleaning
 * finished only once they are gone.
 */
#include "core/logging/FileLogger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::MatchesRegex;
using testing::UnorderedElementsAre;

class FileLoggerTest : public testing::Test {
 protected:
    std::vector<std::string> Files() const {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(m_folder)) {
            names.push_back(entry.path().filename());
        }
        return names;
    }

    const TestFolder m_testFolder;
    const std::filesystem::path& m_folder = m_testFolder.Path;
};

TEST_F(FileLoggerTest, WritesEveryEntryAsALine) {
    const std::string longText(5000, 'x');
    {
        const FileLogger logger(m_folder, "run7");
        HVLogger::Info(longText);
        HVLogger::Error("Failed", {{CEParamNameI::Count, 3}});
    }
    // The logger has ended its subscriptions, so this line must be missing. The pattern below has
    // to match the whole file and would fail on it.
    HVLogger::Info("too late");
    EXPECT_THAT(ReadFile(m_folder / "run7.log").value_or(""), MatchesRegex(R"(\[I [^]]*\] x+)"
                                                                           "\n"
                                                                           R"(\[E [^]]*\] Failed \(count=3\))"
                                                                           "\n"));
}

TEST_F(FileLoggerTest, ACrashLosesNothing) {
    // In this style the child process starts the test anew instead of going on from a fork, which
    // matters as loggers use threads. The child builds its own fixture, so the parent finds the
    // log only if both get the same folder.
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    const auto crash = [this] {
        const FileLogger logger(m_folder, "crash");
        for (int i = 0; i < 1000; ++i) HVLogger::InfoFmt("line {}", i);
        HVLogger::Error("The last words");
        // Runs no destructors, so the logger has no chance to finish its work on the way out.
        std::abort();
    };
    EXPECT_DEATH(crash(), "");
    const std::string log = ReadFile(m_folder / "crash.log").value_or("");
    // The 1000 numbered lines and the error.
    EXPECT_EQ(std::ranges::count(log, '\n'), 1001);
    EXPECT_THAT(log, testing::EndsWith("The last words\n"));
}

TEST_F(FileLoggerTest, NamesAreNeverUsedTwiceAndOldFilesGo) {
    const auto now = std::filesystem::file_time_type::clock::now();
    // One day on either side of the limit of ten days.
    for (const auto& [name, age] : {std::pair("old.log", 24h * 11), std::pair("young.log", 24h * 9)}) {
        WriteFile(m_folder / name, "");
        std::filesystem::last_write_time(m_folder / name, now - age);
    }
    {
        // The second "run7" has to take another name while the first is in use. At the end of the
        // scope each logger waits for its cleaning thread, so the folder can be listed right
        // after.
        const FileLogger first(m_folder, "run7"), second(m_folder, "run7"), unnamed(m_folder);
    }
    EXPECT_THAT(Files(), UnorderedElementsAre("young.log", "run7.log", "run7 (1).log",
                                              MatchesRegex("[0-9]{8}_[0-9]{6}.log")));
}

}  // namespace
}  // namespace zarn
