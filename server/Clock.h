#pragma once
#include <chrono>
#include <cstdint>

namespace zarn::server {

using Milliseconds = std::chrono::milliseconds;

/// The servers' time, since 1970. It never jumps.
inline Milliseconds Now() {
    using namespace std::chrono;
    static const auto offset =
        system_clock::now().time_since_epoch() - steady_clock::now().time_since_epoch();
    return floor<Milliseconds>(steady_clock::now().time_since_epoch() + offset);
}

}  // namespace zarn::server
