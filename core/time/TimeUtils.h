#pragma once
#include <cstdint>
#include <string>

#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/DateTime.h"

/// The clock of the client. Durations are measured in milli ticks: milliseconds since the process started,
/// which never go back. Any thread may read it.
namespace zarn::TimeUtils {

inline constexpr int LOGIC_TICKS_PER_SECOND = 10;
inline constexpr int HOURS_PER_DAY = 24;
inline constexpr int MINUTES_PER_HOUR = 60;
inline constexpr int MINUTES_PER_DAY = 1440;
inline constexpr int SECONDS_PER_MINUTE = 60;
inline constexpr int SECONDS_PER_HOUR = 3600;
inline constexpr int SECONDS_PER_DAY = 86'400;
inline constexpr int MILLISECONDS_PER_SECOND = 1000;
inline constexpr int MILLISECONDS_PER_MINUTE = 60'000;
inline constexpr int MILLISECONDS_PER_HOUR = 3'600'000;
inline constexpr int MILLISECONDS_PER_DAY = 86'400'000;
inline constexpr std::int64_t DATE_TIME_TICKS_PER_MILLISECOND = DateTime::TicksPerMillisecond;
inline constexpr std::int64_t DATE_TIME_TICKS_PER_SECOND = 10'000'000;
inline constexpr std::int64_t DATE_TIME_TICKS_PER_MINUTE = 600'000'000;
inline constexpr std::int64_t DATE_TIME_TICKS_PER_HOUR = 36'000'000'000;
inline constexpr std::int64_t DATE_TIME_TICKS_PER_DAY = 864'000'000'000;

/// The clock in steps of 100 nanoseconds.
std::int64_t GetNanoTicks();
std::int64_t GetMilliTicks();
/// Starts again at 0 every 25 days.
int GetMilliTicksInt();
constexpr std::int64_t TickToMilliseconds(std::int64_t nanoTicks) {
    return nanoTicks / DATE_TIME_TICKS_PER_MILLISECOND;
}
/// Game time, which stands still while the game is paused. Main thread only.
std::int64_t GetScaledMilliTicks();

// Dates. A local time is a date whose ticks tell what the device's clocks show.

/// The time since the start, as a date in the year 1.
DateTime GetDateTimeSinceStartup();
/// Follows the milli ticks, not what is done to the device's clock meanwhile.
DateTime GetDateTimeUtc();
DateTime GetDateTime();
DateTime HVToLocalTime(DateTime universal);
DateTime HVToUniversalTime(DateTime local);
/// A negative count gives the start of the year 1.
DateTime MilliTicksToDateTime(std::int64_t milliseconds);
/// The date that lies so many seconds after the start of 1970.
DateTime GetExpireDateFromSeconds(std::int64_t seconds);
TimeSpan CalculateRemainingTime(DateTime endTime, DateTime startTime);
int GetCurrentTimeZoneToUtcOffset();  // in minutes
int GetCurrentTimeZoneToUtcOffsetInSeconds();

// The server's time in milliseconds since 1970, once the logon has synchronised it.

struct ServerTime {
    int Ping = 0;
    std::int64_t DiffTime = 0;  // milli ticks minus server time
    DateTime SyncSystemTime;    // what the device's clock showed when they were compared
};

/// These two belong to the main thread: observers of the ping run inside them.
void SetServerTime(int ping, std::int64_t diffTime, DateTime syncSystemTime);
void ClearServerTime();
ServerTime GetServerTime();
bool IsSynced();
IReadOnlyReactiveProperty<int>& Ping();

std::int64_t GetDiffClientServerTime();
std::int64_t GetServerMilliTicks();
std::int64_t ServerMilliTimeToClientMilliTime(std::int64_t serverTime);
std::int64_t ClientMilliTimeToServerMilliTime(std::int64_t clientTime);
/// The device's own date until the time is synchronised.
DateTime ServerDateTimeNow();

// The ticks of the battle logic, ten a second.

/// Begun seconds count.
int ConvertTicksToSeconds(int ticks);
int ConvertTicksToSeconds(float ticks);
constexpr int ConvertTicksToMilliSeconds(int ticks) {
    return ticks * (MILLISECONDS_PER_SECOND / LOGIC_TICKS_PER_SECOND);
}
constexpr int DivCeiling(int dividend, int divider) {
    return dividend / divider + (dividend % divider >= 1 ? 1 : 0);
}
/// Moves the start of a wait forward, so that time spent paused does not count against its time-out.
std::int64_t ShiftStartTime(std::int64_t startTime, int timeout, std::int64_t additionalTime);

// Texts for logs: "25:01:01.001", the hours not wrapped.

std::string FormattedTime(DateTime dateTime);
std::string FormattedTime(std::int64_t milliseconds);
/// The local time of day in front.
std::string FormattedTimeWithNow(DateTime dateTime);

}  // namespace zarn::TimeUtils
