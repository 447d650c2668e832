/*
 * Tests the clock functions, the date patterns and the stopwatch against fixed values or, where
 * real time passes, against bounds. The synchronised server time is shared by the whole process,
 * so the fixture clears it after each test. The time zone test changes the environment of the
 * process and puts it back itself.
 */
#include "core/time/TimeUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <thread>

#include "core/time/DateText.h"
#include "core/time/HVStopwatch.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class TimeUtilsTest : public testing::Test {
 protected:
    // Runs even when an ASSERT leaves the test body early, so no synchronised time leaks into the
    // next test.
    ~TimeUtilsTest() override { TimeUtils::ClearServerTime(); }
};

TEST_F(TimeUtilsTest, ServerTimeIsTheDevicesUntilItIsSynchronised) {
    EXPECT_LT(TimeUtils::ServerDateTimeNow() - DateTime::UtcNow(), 1s);
    EXPECT_EQ(TimeUtils::GetDiffClientServerTime(), 0);

    const DateTime then = DateTime::FromUnixMilliseconds(1'700'000'000'000);
    std::vector<std::int64_t> seen;
    // Subscribing calls the observer at once, which gives the leading 0 in `seen`. The second
    // entry is the new difference, so SetServerTime must store the whole ServerTime before it
    // notifies the observers of the ping.
    const Subscription subscription =
        TimeUtils::Ping().Subscribe([&](int) { seen.push_back(TimeUtils::GetServerTime().DiffTime); });
    // The difference is milli ticks minus server time, so this makes the server's clock read
    // `then` at this moment.
    TimeUtils::SetServerTime(40, TimeUtils::GetMilliTicks() - then.ToUnixMilliseconds(), then);

    EXPECT_TRUE(TimeUtils::IsSynced());
    EXPECT_EQ(TimeUtils::GetServerTime().Ping, 40);
    EXPECT_EQ(TimeUtils::ServerMilliTimeToClientMilliTime(TimeUtils::ClientMilliTimeToServerMilliTime(5)), 5);
    EXPECT_GE(TimeUtils::ServerDateTimeNow(), then);
    EXPECT_LT(TimeUtils::ServerDateTimeNow() - then, 10s);
    EXPECT_THAT(seen, testing::ElementsAre(0, TimeUtils::GetDiffClientServerTime()));

    TimeUtils::ClearServerTime();
    EXPECT_FALSE(TimeUtils::IsSynced());
    EXPECT_EQ(TimeUtils::Ping().Value(), 0);
}

TEST_F(TimeUtilsTest, TextsCountHoursOn) {
    EXPECT_EQ(TimeUtils::FormattedTime(25 * 3'600'000 + 60'000 + 1001), "25:01:01.001");
    // The sign goes in front of the whole text: 1500 ms are 1 s and 500 ms.
    EXPECT_EQ(TimeUtils::FormattedTime(-1500), "-0:00:01.500");
    // The time of day in front depends on when the test runs, so only its shape is matched; 61'001
    // ms give 1 min, 1 s and 1 ms.
    EXPECT_THAT(TimeUtils::FormattedTimeWithNow(TimeUtils::MilliTicksToDateTime(61'001)),
                testing::MatchesRegex("..:..:..\\.... 0:01:01\\.001"));
}

TEST_F(TimeUtilsTest, DatesAreWrittenAndReadByPatterns) {
    const std::optional<DateTime> time = ParseIsoDate("2024-03-16T09:15:02.5Z");
    ASSERT_TRUE(time);
    EXPECT_EQ(FormatDate(*time, "yyyyMMdd_HHmmss"), "20240316_091502");
    EXPECT_EQ(DateText(*time), "2024.03.16 09:15:02");
    EXPECT_EQ(IsoDateText(*time), "2024-03-16T09:15:02.5Z");
    // A pattern without a date yields the first day of the year 1.
    EXPECT_EQ(ParseDate("09-15", "HH-mm"), ParseIsoDate("0001-01-01T09:15:00"));
}

TEST_F(TimeUtilsTest, BegunSecondsCount) {
    const struct {
        // Rounding goes up, towards positive infinity: 15 ticks are 1.5 s and give 2, while -15
        // ticks are -1.5 s and give -1.
        int Ticks, Seconds;
    } cases[] = {{15, 2}, {10, 1}, {0, 0}, {-15, -1}};
    for (const auto& [ticks, seconds] : cases) EXPECT_EQ(TimeUtils::ConvertTicksToSeconds(ticks), seconds);
    EXPECT_EQ(TimeUtils::ConvertTicksToSeconds(10.5f), 2);
    // -7 / 2 is -3 with remainder -1, so nothing is added.
    EXPECT_EQ(TimeUtils::DivCeiling(-7, 2), -3);
    EXPECT_EQ(TimeUtils::DivCeiling(7, -2), -2);
}

TEST_F(TimeUtilsTest, LocalTimesFollowTheZoneAndItsSummerTime) {
    // In POSIX notation the offset counts westwards, so CET-1 lies one hour ahead of UTC. Summer
    // time runs from the last Sunday of March to the last Sunday of October.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    // Either offset is right, depending on the season in which the test runs.
    EXPECT_THAT(TimeUtils::GetCurrentTimeZoneToUtcOffset(), testing::AnyOf(60, 120));
    const DateTime winter = DateTime::FromUnixMilliseconds(1'705'320'000'000);  // 2024-01-15 12:00
    // 180 days after 15 January 2024 is 13 July, well inside summer time.
    const DateTime summer = winter + std::chrono::days(180);
    EXPECT_EQ(TimeUtils::HVToLocalTime(winter) - winter, 1h);
    EXPECT_EQ(TimeUtils::HVToLocalTime(summer) - summer, 2h);
    EXPECT_EQ(TimeUtils::HVToUniversalTime(TimeUtils::HVToLocalTime(summer)), summer);
    unsetenv("TZ");
    // Makes the C library read the environment again, now without TZ.
    tzset();
}

TEST_F(TimeUtilsTest, ExpiryDatesStayInsideTheCalendar) {
    const DateTime epoch = DateTime::FromUnixMilliseconds(0);
    EXPECT_EQ(TimeUtils::GetExpireDateFromSeconds(-5), epoch);
    EXPECT_THROW(TimeUtils::GetExpireDateFromSeconds(INT64_MAX), ArgumentOutOfRangeException);
    // An end before the start leaves no time, not a negative span.
    EXPECT_EQ(TimeUtils::CalculateRemainingTime(epoch, epoch + 1s), 0s);
}

TEST_F(TimeUtilsTest, ScaledTicksStandStillWithTheGame) {
    FrameLoop loop;
    loop.RunFrame(16ms);
    loop.SetTimeScale(0);
    loop.RunFrame(16ms);
    EXPECT_EQ(TimeUtils::GetScaledMilliTicks(), 16);
}

TEST_F(TimeUtilsTest, AStopwatchCountsItsPeriods) {
    HVStopwatch stopwatch;
    EXPECT_EQ(stopwatch.Stop(), 0);
    stopwatch.Start();
    // Starting a running stopwatch does not count as another period, so StartCount is 2 after
    // three calls.
    stopwatch.Start();
    const std::int64_t first = stopwatch.Stop();
    stopwatch.Start();
    // Makes the second period the longer one, which the check of the maximum relies on.
    std::this_thread::sleep_for(2ms);
    const std::int64_t second = stopwatch.Stop();
    EXPECT_EQ(stopwatch.StartCount(), 2);
    EXPECT_EQ(stopwatch.TotalElapsedTicks(), first + second);
    EXPECT_EQ(stopwatch.MaxPeriodTicks(), second);
    EXPECT_GE(stopwatch.ElapsedMillisec(), 2);
    stopwatch.Reset();
    EXPECT_EQ(stopwatch.ToString(),
              "{elapsedMilliseconds=0, elapsedTicks=0, startCount=0, maxPeriodTicks=0}");
}

}  // namespace
}  // namespace zarn
