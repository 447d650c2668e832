#pragma once
#include "platform/values/DateTime.h"
#include "platform/values/Ref.h"

namespace zarn {
struct Account;
struct AccountPrizeScale;
enum class FactionEnum : int;
struct PrizeScaleType;
struct Products;
}  // namespace zarn

namespace zarn::inline battle {
enum class PrizeScaleTypeEnum : int;
}

// Rows of prizes that players reach with points: the steps of the battle pass, and the prizes of the arena.

namespace zarn::server {

class GameServer;
class Player;

/// A scale that begins with that date, and with none of its steps reached. The steps of the free track come
/// first, the easiest before the others. Of several that take the same points, the account gets the first
/// that has no portrait which it owns already, or is about to get: `justWon` is not promised yet.
Ref<AccountPrizeScale> BeginScale(GameServer& server, const Account& account, const PrizeScaleType& rule,
                                  DateTime start, const Products& justWon);

DateTime EndOf(const AccountPrizeScale& scale);
/// Until when further points bring the account nothing, as it has reached all steps; the past where some are
/// left. The scales of the battle pass have no army.
DateTime PointsAreUselessUntil(const Account& account, PrizeScaleTypeEnum type, FactionEnum faction);

/// The currency in which the arena counts for that army.
int ArenaPointsOf(FactionEnum faction);
/// Gives the player new prizes for the arena where there are none, or their time is over. Of the points only
/// the new ones remain.
void RenewArenaPrizes(GameServer& server, int accountId, const PrizeScaleType& rule, int newPoints = 0);
/// For testers: gives the points that a prize of the arena still takes. Says no where there is no such prize
/// to reach.
bool ReachArenaPrize(Player& player, int stepId);

}  // namespace zarn::server
