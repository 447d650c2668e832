#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "server/content/PlannedResidents.h"

namespace zarn {
enum class FactionEnum : int;
}

namespace zarn::server {

class GameServer;

/// Accounts that no client has, so that who plays alone meets somebody. They are always online, accept
/// requests, and the servers play for them. Their ids.
std::vector<int> Residents(GameServer& server);
/// From the lowest rating on.
std::vector<int> ResidentsByRating(GameServer& server, FactionEnum faction);
/// Chance takes one of the dozen who are free and come nearest to a rating: whoever always met the nearest
/// would know nobody else. 0 where none is free.
int ResidentNear(GameServer& server, FactionEnum faction, int rating, const std::function<bool(int)>& isFree);

/// All who are planned and not there yet, and their clans. They come before any player does: the chat's rooms
/// begin with what they have said.
void MoveResidentsIn(GameServer& server);
/// Makes a resident of somebody, and gives the number of the account.
int MoveIn(GameServer& server, const Person& person);
/// 0 where nobody has that name.
int ResidentNamed(GameServer& server, std::string_view name);

}  // namespace zarn::server
