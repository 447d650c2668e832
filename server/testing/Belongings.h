#pragma once
#include <map>
#include <string>

namespace zarn::server {

class GameServer;
class Player;

/// How much there is of each thing: the currencies that last, cards and scrolls of any kind, and so on.
using Belongings = std::map<std::string, int>;

/// For tests: what the account has, together with what it has earned and not collected yet. A chest counts as
/// one, also once it is open; what was in it comes on top.
Belongings BelongingsOf(GameServer& server, int accountId);

/// For tests, in a step: does what the quests and the battle pass ask for outside of battles, and collects
/// nothing.
void EarnWithoutCollecting(Player& player);

/// What is there no more, or not as much of it, in words. Empty where all is well.
std::string Lost(const Belongings& before, const Belongings& after);

}  // namespace zarn::server
