#pragma once
#include "platform/values/Ref.h"

namespace zarn {
struct Letter;
}

namespace zarn::server {

class GameServer;

/// Puts a letter into the account's mail, and says so. Its id and date are given here; it is deleted when it
/// expires.
void SendLetter(GameServer& server, int accountId, const Ref<Letter>& letter);

}  // namespace zarn::server
