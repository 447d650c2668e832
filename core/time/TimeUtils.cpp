/*
 * Supplies the clocks of the program: ticks since the start, universal and local dates, and an
 * estimate of the server's time. Everything but the wall clock derives from one steady start
 * point, paired with the date at that moment, to which skipped time is added. The server's time is
 * the client's milli ticks minus a stored difference, which is replaced as a whole at each
 * synchronisation. Until the first one, or after clearing, that difference is 0 and server dates
 * fall back to the device's clock.
 */
#include "core/time/TimeUtils.h"

#include <fmt/format.h>

#include <atomic>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <limits>
#include <mutex>

#include "core/time/ClockSkip.h"
#include "core/time/DateText.h"
#include "platform/tasks/FrameTime.h"
#include "platform/values/Exception.h"

namespace zarn::TimeUtils {
namespace {

using Clock = std::chrono::steady_clock;

// Both clocks are read together at first use, so that steady ticks can later be turned into dates.
struct Start {
    Clock::time_point Timestamp = Clock::now();
    DateTime Date = DateTime::UtcNow();
};

const Start& GetStart() {
    static const Start start;
    return start;
}

std::atomic<std::int64_t> skippedTicks = 0;

// The lock guards Time and keeps the two atomics in step with each other; a reader that needs just
// one of them can go without it.
struct Synchronisation {
    std::mutex Lock;
    ServerTime Time;
    std::atomic<std::int64_t> DiffTime{0};  // the same as in Time, for those who need nothing else
    std::atomic<bool> IsSynced{false};
    ReactiveProperty<int> Ping;
};

Synchronisation& Sync() {
    static Synchronisation synchronisation;
    return synchronisation;
}

void StoreServerTime(bool isSynced, const ServerTime& time) {
    Synchronisation& sync = Sync();
    {
        const std::scoped_lock lock(sync.Lock);
        sync.Time = time;
        sync.DiffTime = time.DiffTime;
        sync.IsSynced = isSynced;
    }
    sync.Ping = time.Ping;  // outside of the lock: an observer may read the time
}

/// Local time minus universal time at that moment.
std::int64_t OffsetSeconds(DateTime universal) {
    const std::time_t time = (universal.Ticks - DateTime::TicksAtEpoch) / DATE_TIME_TICKS_PER_SECOND;
    std::tm local{};
    localtime_r(&time, &local);
    // Seconds east of Greenwich, with summer time included if it applies at that moment.
    return local.tm_gmtoff;
}

/// "23:59.999"
std::string MinutesText(const Calendar& calendar) {
    return fmt::format("{:02}:{:02}.{:03}", calendar.Time.minutes().count(), calendar.Time.seconds().count(),
                       calendar.Time.subseconds().count() / DATE_TIME_TICKS_PER_MILLISECOND);
}

}  // namespace

void Skip(std::chrono::milliseconds time) { skippedTicks += TimeSpan(time).count(); }

std::int64_t GetNanoTicks() {
    // The start has to be fetched before the clock is read; otherwise the first call would create
    // it afterwards and get a negative span.
    const Clock::time_point start = GetStart().Timestamp;
    return std::chrono::duration_cast<TimeSpan>(Clock::now() - start).count() +
           skippedTicks.load(std::memory_order_relaxed);
}

std::int64_t GetMilliTicks() { return TickToMilliseconds(GetNanoTicks()); }

// Keeps the low 31 bits, so the value is never negative but jumps back to 0 after 2^31
// milliseconds, about 24.9 days. Compare differences with that in mind.
int GetMilliTicksInt() { return static_cast<int>(GetMilliTicks() & std::numeric_limits<int>::max()); }

std::int64_t GetScaledMilliTicks() { return std::llrint(GameTime().count() * MILLISECONDS_PER_SECOND); }

// A span dressed as a date: tick 0 is the start, not a calendar day.
DateTime GetDateTimeSinceStartup() { return {GetNanoTicks()}; }

DateTime GetDateTimeUtc() {
    // Counts on from the start date, so later changes to the device's clock don't show here. It
    // moves in whole milliseconds and includes skipped time.
    return GetStart().Date + TimeSpan(GetMilliTicks() * DATE_TIME_TICKS_PER_MILLISECOND);
}

DateTime GetDateTime() { return HVToLocalTime(GetDateTimeUtc()); }

DateTime HVToLocalTime(DateTime universal) {
    return {universal.Ticks + OffsetSeconds(universal) * DATE_TIME_TICKS_PER_SECOND};
}

DateTime HVToUniversalTime(DateTime local) {
    // The offset at a moment near by leads to the moment itself, but for the hour in which the clocks change.
    const DateTime near{local.Ticks - OffsetSeconds(local) * DATE_TIME_TICKS_PER_SECOND};
    // For 12:00 local at two hours ahead, the first guess gives 10:00, and the offset that holds
    // then is the one taken off.
    return {local.Ticks - OffsetSeconds(near) * DATE_TIME_TICKS_PER_SECOND};
}

DateTime MilliTicksToDateTime(std::int64_t milliseconds) {
    // Negative times become tick 0, which is why FormattedTime writes the sign itself.
    return {std::max<std::int64_t>(milliseconds, 0) * DATE_TIME_TICKS_PER_MILLISECOND};
}

DateTime GetExpireDateFromSeconds(std::int64_t seconds) {
    constexpr std::int64_t kSecondsToYear10000 = 253'402'300'800;
    // The last second accepted is 253402300799; negative values are raised to 1970 below.
    if (seconds >= kSecondsToYear10000) {
        throw ArgumentOutOfRangeException(fmt::format("No date lies {} seconds after 1970", seconds));
    }
    return {DateTime::TicksAtEpoch + std::max<std::int64_t>(seconds, 0) * DATE_TIME_TICKS_PER_SECOND};
}

TimeSpan CalculateRemainingTime(DateTime endTime, DateTime startTime) {
    return std::max(endTime - startTime, TimeSpan(0));
}

// The division drops odd seconds: 19800 gives 330 minutes.
int GetCurrentTimeZoneToUtcOffset() { return GetCurrentTimeZoneToUtcOffsetInSeconds() / SECONDS_PER_MINUTE; }

int GetCurrentTimeZoneToUtcOffsetInSeconds() {
    tzset();  // the player may have travelled
    return static_cast<int>(OffsetSeconds(DateTime::UtcNow()));
}

void SetServerTime(int ping, std::int64_t diffTime, DateTime syncSystemTime) {
    StoreServerTime(true, {ping, diffTime, syncSystemTime});
}

void ClearServerTime() { StoreServerTime(false, {0, 0, DateTime::UtcNow()}); }

ServerTime GetServerTime() {
    const std::scoped_lock lock(Sync().Lock);
    return Sync().Time;
}

bool IsSynced() { return Sync().IsSynced; }

IReadOnlyReactiveProperty<int>& Ping() { return Sync().Ping; }

std::int64_t GetDiffClientServerTime() { return Sync().DiffTime; }

std::int64_t GetServerMilliTicks() { return ClientMilliTimeToServerMilliTime(GetMilliTicks()); }

std::int64_t ServerMilliTimeToClientMilliTime(std::int64_t serverTime) {
    // The difference is client minus server: with -2000, server time 7000 is client time 5000.
    return serverTime + GetDiffClientServerTime();
}

std::int64_t ClientMilliTimeToServerMilliTime(std::int64_t clientTime) {
    return clientTime - GetDiffClientServerTime();
}

DateTime ServerDateTimeNow() {
    // Everything called below reads only the atomics. A call to GetServerTime here would lock the
    // same mutex again, which std::mutex doesn't allow.
    const std::scoped_lock lock(Sync().Lock);  // the difference goes with the flag
    return IsSynced() ? DateTime::FromUnixMilliseconds(GetServerMilliTicks()) : DateTime::UtcNow();
}

// A started second counts as whole, so a countdown shows 0 only when no ticks remain.
int ConvertTicksToSeconds(int ticks) { return DivCeiling(ticks, LOGIC_TICKS_PER_SECOND); }

int ConvertTicksToSeconds(float ticks) { return static_cast<int>(std::ceil(ticks / LOGIC_TICKS_PER_SECOND)); }

std::int64_t ShiftStartTime(std::int64_t startTime, int timeout, std::int64_t additionalTime) {
    // Moves a start forward so that at least `additionalTime` of the timeout is left. At 10000
    // with a timeout of 3000 and 500 extra, a start of 6000 becomes 7500 and runs out at 10500; a
    // start of 9000 stays.
    return std::max(startTime, GetMilliTicks() - timeout + additionalTime);
}

std::string FormattedTime(DateTime dateTime) {
    // Hours are the total and don't wrap at a day: 25 hours give "25:00:00.000".
    return fmt::format("{}:{}", dateTime.Ticks / DATE_TIME_TICKS_PER_HOUR, MinutesText(Calendar(dateTime)));
}

std::string FormattedTime(std::int64_t milliseconds) {
    // -1500 gives "-0:00:01.500".
    return (milliseconds < 0 ? "-" : "") + FormattedTime(MilliTicksToDateTime(std::abs(milliseconds)));
}

std::string FormattedTimeWithNow(DateTime dateTime) {
    // Reads the device's clock directly, so skipped time does not shift this stamp.
    const Calendar now(HVToLocalTime(DateTime::UtcNow()));
    return fmt::format("{:02}:{} {}", now.Time.hours().count(), MinutesText(now), FormattedTime(dateTime));
}

}  // namespace zarn::TimeUtils
