#pragma once
#include "server/game/GameServer.h"

namespace zarn::server {

/// Says of things that they are kept under the number of their account, and end with it:
///
///     const GoesWithAccount<KeptPeaks> kKeptPeaks;
template <class T>
class GoesWithAccount final : Feature {
 public:
    explicit GoesWithAccount(std::source_location place = std::source_location::current())
        : Feature({.OnDelete = [](GameServer& server, int accountId) { server.Kept.Remove<T>(accountId); }},
                  place) {}
};

}  // namespace zarn::server
