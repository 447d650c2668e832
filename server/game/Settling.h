#pragma once
#include "shared/protocol/rewards/Products.h"

namespace zarn {
struct Account;
struct CardType;
struct League;
}  // namespace zarn

// What goods are to one player: whether he can use them, and what chance and his league make of them.

namespace zarn::server {

class Content;
class GameServer;

/// Whether the player has that army, and in it what the card is for.
bool CanUse(const GameServer& server, const Account& account, const CardType& card);
/// The same of a scroll, of what soldiers wear, and of a chest of one army. Cards have to be for a level that
/// the player has not paid yet; a random one may turn out to be such a one. Everybody can use all else.
bool CanUse(const GameServer& server, const Account& account, const ProductItem& item);
/// Whether he can use all of them.
bool CanUse(const GameServer& server, const Account& account, const zarn::Products& products);
/// Whether it will be another card for each player.
bool IsRandomCard(const Content& rules, const ProductItem& item);

/// The league that counts for a reward of that faction; NONE takes the lower one.
const League& LeagueForReward(const Account& account, FactionEnum faction);
/// What a universal reward is in the leagues of that level; null where it is nothing there.
const Products* RewardInLeague(const Content& rules, int universalRewardId, int leagueLevel);
/// What the products are for that player: rewards that depend on the league and random cards are replaced.
/// Chests stay.
Ref<zarn::Products> Settle(GameServer& server, const Account& account, const zarn::Products& products);

}  // namespace zarn::server
