#pragma once
#include <time.h>

#include <atomic>
#include <chrono>
#include <cstdint>

namespace zarn::server {

using Milliseconds = std::chrono::milliseconds;

/// By how much all servers of the process are ahead of this machine's time. To be set before they start.
inline std::atomic<Milliseconds> clockIsAhead{Milliseconds(0)};

/// The servers' time, since 1970. It never jumps.
inline Milliseconds Now() {
    using namespace std::chrono;
    static const auto offset =
        system_clock::now().time_since_epoch() - steady_clock::now().time_since_epoch();
    return floor<Milliseconds>(steady_clock::now().time_since_epoch() + offset) + clockIsAhead.load();
}

/// For how long this machine has slept since the first call. Now() has stood still meanwhile.
inline Milliseconds Slept() {
    const auto timeWithSleep = [] {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
    };
    const auto slept = [&] { return timeWithSleep() - std::chrono::steady_clock::now().time_since_epoch(); };
    static const auto before = slept();
    return std::chrono::round<std::chrono::seconds>(slept() - before);
}

}  // namespace zarn::server
