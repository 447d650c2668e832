#pragma once
#include <chrono>
#include <cstdint>
#include <ratio>

namespace zarn {

/// A length of time in steps of 100 nanoseconds.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

/// A moment in universal time, counted in steps of 100 nanoseconds from the start of the year 1. A date that
/// was never set is that start.
struct DateTime {
    static constexpr std::int64_t TicksAtEpoch = 621'355'968'000'000'000;
    static constexpr std::int64_t TicksPerMillisecond = 10'000;

    std::int64_t Ticks = 0;

    static DateTime UtcNow() {
        using namespace std::chrono;
        return {TicksAtEpoch + duration_cast<TimeSpan>(system_clock::now().time_since_epoch()).count()};
    }
    static constexpr DateTime FromUnixMilliseconds(std::int64_t milliseconds) {
        return {milliseconds * TicksPerMillisecond + TicksAtEpoch};
    }
    /// Parts of a millisecond are dropped, toward 1970.
    constexpr std::int64_t ToUnixMilliseconds() const { return (Ticks - TicksAtEpoch) / TicksPerMillisecond; }

    friend constexpr auto operator<=>(const DateTime&, const DateTime&) = default;
    friend constexpr DateTime operator+(DateTime date, TimeSpan span) { return {date.Ticks + span.count()}; }
    friend constexpr DateTime operator-(DateTime date, TimeSpan span) { return {date.Ticks - span.count()}; }
    friend constexpr TimeSpan operator-(DateTime one, DateTime other) {
        return TimeSpan(one.Ticks - other.Ticks);
    }
};

}  // namespace zarn
