/*
 * Checks how error reports are written to files and how they come back, through
 * StoredErrors::Load, ErrorRecordFile and DataRecorderToFile. The fixture makes reports and puts
 * them into a temporary folder under the names that FileOf gives, and the tests load them and look
 * at what is left. Load deletes what it refuses, so the number of files after loading is part of
 * the result, and anything to be counted beforehand must be counted before LoadIds.
 */
#include "core/reports/StoredErrors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <fstream>

#include "core/parameters/ParamNames.h"
#include "core/reports/DataRecorderToFile.h"
#include "core/reports/ErrorRecordFile.h"
#include "core/reports/ErrorSerializer.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class StoredErrorsTest : public testing::Test {
 protected:
    static ErrorData MakeError(const std::string& id, DebugLevel level = DebugLevel::Error, int index = 0,
                               DateTime time = DateTime::UtcNow()) {
        // The history holds a letter outside ASCII, so that a loss in encoding shows when it is
        // compared.
        ErrorData error{id,       level,     time, "session", index,
                        "5.6.18", "Android", 0,    {},        {"first", "l\u00E4st"}};
        // These repeat the fields of the report under their keys. The two must agree, as a loaded
        // report is compared with this list.
        error.Parameters = {{"ArgUrl", "a/b"},
                            {"ArgTime", time},
                            {"ArgSpeed", 5.0},
                            {CEParamNameS::Text, "x"},
                            {"CpGameSessionId", error.GameSessionId},
                            {"CpClientBundleVersion", error.BuildVersion},
                            {"CpPlatform", error.Platform},
                            {"EpErrorId", id},
                            {"EpClientTime", time},
                            {"EpErrorLevel", static_cast<int>(level)},
                            {"EpIsFromCache", false},
                            {"EpErrorIndex", index},
                            {"EpObfuscationState", 0}};
        return error;
    }
    void Put(const ErrorData& error) const {
        std::filesystem::create_directories(m_folder);
        std::ofstream(StoredErrors::FileOf(m_folder, error), std::ios::binary)
            << ErrorRecordFile::Write(error);
    }
    std::vector<std::string> LoadIds() const {
        std::vector<std::string> ids;
        for (const ErrorDataRef& error : StoredErrors::Load(m_folder)) ids.push_back(error->ErrorId);
        return ids;
    }
    int CountFiles() const {
        // Counts every entry, unfinished files included. The empty braces stand for the end
        // iterator.
        return static_cast<int>(std::distance(std::filesystem::directory_iterator(m_folder), {}));
    }

    const TestFolder m_testFolder;
    // Refers into m_testFolder, which therefore has to be declared before it.
    const std::filesystem::path& m_folder = m_testFolder.Path;
};

TEST_F(StoredErrorsTest, AReportComesBackAsItWasSaveForItsOrigin) {
    const ErrorData error = MakeError("id1", DebugLevel::Critical, 7);
    Put(error);
    const std::vector<ErrorDataRef> loaded = StoredErrors::Load(m_folder);
    ASSERT_EQ(loaded.size(), 1);
    EXPECT_EQ(loaded[0]->Level, DebugLevel::Critical);
    EXPECT_EQ(loaded[0]->ErrorIndex, 7);
    EXPECT_EQ(loaded[0]->GameSessionId, "session");
    EXPECT_EQ(loaded[0]->Platform, "Android");
    EXPECT_EQ(loaded[0]->LogHistory, error.LogHistory);
    ParamsPairList expected = error.Parameters;
    // The one parameter that changes on the way: written as false, it comes back as "True". The
    // result of find is used unchecked because MakeError puts the key in.
    std::ranges::find(expected, "EpIsFromCache", &ParamsPair::Key)->Value = "True";
    EXPECT_EQ(loaded[0]->Parameters, expected);
}

TEST_F(StoredErrorsTest, TheFileHasItsFixedForm) {
    const ErrorData error = MakeError("id1", DebugLevel::Fatal, 2, {0x0123456789ABCDEF});
    const std::string file = ErrorRecordFile::Write(error);
    const std::string body = ErrorSerializer::Serialize(error);
    // The length is given because the text holds a zero byte, at which a plain literal would end.
    EXPECT_EQ(file.substr(0, 4), std::string("\x01\0\x1E\x04", 4));
    // The description takes the 30 bytes from offset 8, with every bit inverted, so the body
    // starts at 38.
    std::string description = file.substr(8, 30);
    for (char& byte : description) byte = ~byte;
    // Numbers are stored with the lowest byte first: the time 0x0123456789ABCDEF starts with EF
    // CD, and its top byte 01 appears as 41. The session follows behind its length of 7, then the
    // index 2 in four bytes.
    EXPECT_EQ(description.substr(0, 22),
              std::string("\x06\xEF\xCD\xAB\x89\x67\x45\x23\x41\x07session\x02\0\0\0\x04", 22));
    EXPECT_EQ(file.substr(38), body + "j");
}

TEST_F(StoredErrorsTest, NoDamageGoesUnnoticed) {
    const std::string good = ErrorRecordFile::Write(MakeError("id1"));
    const auto read = [](std::string_view file) {
        ErrorRecordFile::ReadError(file, ErrorRecordFile::ReadDescription(file, DateTime::UtcNow()));
    };
    EXPECT_NO_THROW(read(good));
    // Each position is tried with one bit flipped and with the file ending right before it; at 0
    // the cut leaves nothing at all.
    for (std::size_t i = 0; i < good.size(); ++i) {
        std::string changed = good;
        changed[i] ^= 0x10;
        constexpr std::size_t kReservedByte = 1;
        // A flipped bit may surface as any HVException, whereas a cut has to give the kind that
        // ReportFailure logs as a mere warning. The reserved byte is the one place where a change
        // is not noticed.
        if (i != kReservedByte) EXPECT_THROW(read(changed), HVException) << "changed at " << i;
        EXPECT_THROW(read(std::string_view(good).substr(0, i)), ErrorRecorderIgnoreException)
            << "cut at " << i;
    }
}

TEST_F(StoredErrorsTest, UselessFilesAreDeletedAndNeverPassedOn) {
    const std::string good = ErrorRecordFile::Write(MakeError("id1"));
    // Each file has a flaw of its own: cut short, a name that does not fit its ErrorId, one byte
    // too large, left over from writing, three weeks old, three weeks ahead.
    WriteFile(StoredErrors::FileOf(m_folder, MakeError("id1")), good.substr(0, 100));
    WriteFile(m_folder / "eother.hve", good);
    WriteFile(m_folder / "elarge.hve", std::string(ErrorRecordFile::FILE_SIZE_LIMIT + 1, 'x'));
    WriteFile(m_folder / "ecut.hve.new", good);
    Put(MakeError("old", DebugLevel::Fatal, 0, DateTime::UtcNow() - 24h * 21));
    Put(MakeError("future", DebugLevel::Fatal, 0, DateTime::UtcNow() + 24h * 21));
    EXPECT_THAT(LoadIds(), IsEmpty());
    EXPECT_EQ(CountFiles(), 0);
}

TEST_F(StoredErrorsTest, TheGravestReportsAreKept) {
    for (int i = 0; i < 60; ++i) {
        // Six reports are critical and all share one session, so the order is 0, 10 to 50, then
        // the errors by index. The limit of 50 leaves room for 44 of those, and the ten with the
        // highest index go.
        Put(MakeError(std::to_string(i), i % 10 == 0 ? DebugLevel::Critical : DebugLevel::Error, i));
    }
    const std::vector<std::string> ids = LoadIds();
    ASSERT_EQ(ids.size(), StoredErrors::FILE_COUNT_LIMIT);
    EXPECT_THAT(std::span(ids).first(8), ElementsAre("0", "10", "20", "30", "40", "50", "1", "2"));
    EXPECT_EQ(CountFiles(), StoredErrors::FILE_COUNT_LIMIT);

    // These 101 files join the 50 that were kept. That makes 151, one more than
    // FILE_COUNT_CRITICAL, so Load removes the folder itself.
    for (int i = 100; i < 201; ++i) Put(MakeError(std::to_string(i)));
    EXPECT_THAT(LoadIds(), IsEmpty());
    EXPECT_FALSE(std::filesystem::exists(m_folder));
}

TEST_F(StoredErrorsTest, TheRecorderKeepsReportsUntilTheyAreRemoved) {
    const auto share = [](const ErrorData& error) { return std::make_shared<const ErrorData>(error); };
    const ErrorDataRef kept = share(MakeError("kept")), sent = share(MakeError("sent")),
                       unwritten = share(MakeError("unwritten"));
    {
        DataRecorderToFile recorder(m_folder);
        // Added before Initiate, so the recorder has to hold them until then. The doubled report
        // makes one file and the one removed in time makes none, which leaves two.
        for (const ErrorDataRef& error : {kept, kept, sent, unwritten}) recorder.EventAdd(error);
        recorder.EventRemove(unwritten);
        recorder.Initiate([](const ErrorDataRef&) { ADD_FAILURE(); });
        recorder.WaitUntilStored(10s);
        EXPECT_EQ(CountFiles(), 2);
        recorder.EventRemove(sent);
        // Added right before the recorder is destroyed; the second recorder finds it only if the
        // first one still writes it out.
        recorder.EventAdd(share(MakeError("last")));
    }
    std::vector<std::string> loaded;
    {
        DataRecorderToFile recorder(m_folder);
        recorder.Initiate([&](const ErrorDataRef& error) {
            loaded.push_back(error->ErrorId);
            recorder.EventRemove(error);
        });
        // Waits up to ten seconds, as the files may be deleted some time after EventRemove.
        for (int i = 0; i < 1000 && CountFiles() > 0; ++i) std::this_thread::sleep_for(10ms);
    }
    // Both reports have the same level, session and index, so their order is not fixed.
    EXPECT_THAT(loaded, testing::UnorderedElementsAre("kept", "last"));
    EXPECT_EQ(CountFiles(), 0);
}

TEST_F(StoredErrorsTest, AKillLeavesOnlyWholeReports) {
    // This style runs the death test in a newly started process instead of a bare fork, which
    // matters as threads are in use.
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    const auto storeUntilKilled = [this](int count) {
        DataRecorderToFile recorder(m_folder);
        recorder.Initiate([](const ErrorDataRef&) {});
        for (int i = 0; i < 40; ++i) {
            recorder.EventAdd(std::make_shared<const ErrorData>(MakeError(fmt::format("{}_{}", count, i))));
        }
        // Spins without sleeping, so that the kill comes soon after the wanted number of files
        // appears, while others of the 40 may still be on their way.
        while (CountFiles() < count) {
        }
        std::raise(SIGKILL);
    };
    for (const int count : {3, 20}) {
        EXPECT_EXIT(storeUntilKilled(count), testing::KilledBySignal(SIGKILL), "");
        const auto isReport = [](const auto& file) { return file.path().extension() == ".hve"; };
        // Counted before LoadIds, which would delete damaged files. At most 40 are there, so the
        // limit of 50 removes none, and each one counted must load.
        const auto stored = std::ranges::count_if(std::filesystem::directory_iterator(m_folder), isReport);
        EXPECT_THAT(LoadIds(), testing::SizeIs(stored));
        std::filesystem::remove_all(m_folder);
        std::filesystem::create_directories(m_folder);
    }
}

}  // namespace
}  // namespace zarn
