#pragma once
#include <vector>

namespace zarn::server {

class GameServer;

/// Accounts that no client has, so that who plays alone meets somebody. They are always online, accept
/// requests, and the servers play for them. Their ids.
std::vector<int> Residents(GameServer& server);

}  // namespace zarn::server
