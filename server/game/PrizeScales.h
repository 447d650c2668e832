#pragma once
#include "platform/values/DateTime.h"
#include "platform/values/Ref.h"

namespace zarn {
struct AccountPrizeScale;
enum class FactionEnum : int;
struct PrizeScaleType;
}  // namespace zarn

// Rows of prizes that players reach with points: the steps of the battle pass, and the prizes of the arena.

namespace zarn::server {

class Content;
class GameServer;
class Player;

/// A scale that begins with that date, and with none of its steps reached. The steps of the free track come
/// first, the easiest before the others.
Ref<AccountPrizeScale> BeginScale(const Content& rules, const PrizeScaleType& rule, DateTime start);

/// The currency in which the arena counts for that army.
int ArenaPointsOf(FactionEnum faction);
/// Gives the player new prizes for the arena where there are none, or their time is over. Of the points only
/// the new ones remain.
void RenewArenaPrizes(GameServer& server, int accountId, const PrizeScaleType& rule, int newPoints = 0);
/// For testers: gives the points that a prize of the arena still takes. Says no where there is no such prize
/// to reach.
bool ReachArenaPrize(Player& player, int stepId);

}  // namespace zarn::server
