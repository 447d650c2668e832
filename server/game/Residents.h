#pragma once
#include <vector>

namespace zarn {
enum class FactionEnum : int;
}

namespace zarn::server {

class GameServer;

/// Accounts that no client has, so that who plays alone meets somebody. They are always online, accept
/// requests, and the servers play for them. Their ids.
std::vector<int> Residents(GameServer& server);
/// Those who come nearest to a rating first.
std::vector<int> ResidentsByRating(GameServer& server, FactionEnum faction, int rating);

}  // namespace zarn::server
