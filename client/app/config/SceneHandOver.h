#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "platform/values/Enum.h"
#include "shared/wire/frames/NetworkAddress.h"

// What a scene that leads to the main scene binds into that one's container.

namespace zarn {

class LoadingWindowProgressCalculator;

namespace net {
class Network;
}

/// How the main scene was entered.
ENUM(MainStartMode, Cold, Warm, FromBattle, FromBattleReplay, FromFailedBattle)

struct FromLogonToMainData {
    /// The connection on which the player logged in; the main scene goes on using it.
    std::shared_ptr<net::Network> Network;
    zarn::MainStartMode MainStartMode = zarn::MainStartMode::Cold;
    std::optional<net::NetworkAddress> ServerAddress;
    /// For restoring the session.
    std::vector<std::uint8_t> SessionKey;
    /// Of the logon's loading window, for the next one.
    std::shared_ptr<LoadingWindowProgressCalculator> Progress;
};

struct FromBattleToMainData {
    const zarn::MainStartMode MainStartMode{};
};

}  // namespace zarn
