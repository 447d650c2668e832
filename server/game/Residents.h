#pragma once
#include <string>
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

struct Person {
    std::string Name, Face;
    int LightRating = 0, DarkRating = 0, Battles = 0, Victories = 0;
};
/// Makes a resident of somebody, and gives the number of the account.
int MoveIn(GameServer& server, const Person& person);
/// 0 where nobody has that name.
int ResidentNamed(GameServer& server, std::string_view name);

}  // namespace zarn::server
