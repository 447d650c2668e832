#pragma once
#include "shared/protocol/account/AccountBalance.h"

namespace zarn {
struct Account;
struct Products;
}  // namespace zarn

// How much an account can earn of some currencies in a day, and has earned.

namespace zarn::server {

class GameServer;
class Player;
struct PendingReward;

/// Lets them begin anew where a day has. The client does not know that by itself, and is told.
void RenewLimits(GameServer& server, Account& account);
/// Leaves no more points for the battle pass than can still be earned today.
void LimitPoints(GameServer& server, Account& account, Products& products);
/// As the player knows them: a client counts the points of a battle when it shows the result.
Map<Ref<Currency>, Ref<AccountLimitCurrency>> LimitsAsSeen(GameServer& server, const Account& account);
/// For who has just seen that result of a battle.
void TellLimits(Player& player, const PendingReward& result);

}  // namespace zarn::server
