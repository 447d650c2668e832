// Ready, but nothing makes one yet.
#pragma once
#include <cstdint>
#include <string>

namespace zarn {

/// A newer build that the player should install.
struct UpdateClientInfo {
    std::string Url, AvailableVersion;
    std::int8_t Status = 0;
};

}  // namespace zarn
