#pragma once
#include <string_view>

#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct Account;
struct AccountFactionInfo;
enum class FeaturePackEffectEnum : int;
}  // namespace zarn

// The ladder that players climb with each faction. There are two systems, of which the servers use one: the
// old leagues reward each division, the new ones have a track of steps that open parts of the game.

namespace zarn::server {

class Content;
class GameServer;
class Player;

/// Where an account stands with a faction.
AccountFactionInfo& StandingOf(const Account& account, FactionEnum faction);
/// The highest rating that the account has ever had with a faction.
int HighestRating(GameServer& server, const Account& account, FactionEnum faction);
/// Gives it the rating, and the division and the league to which that belongs.
void Place(AccountFactionInfo& standing, int rating, const Content& rules);
/// Moves a player on the ladder. What they reach for the first time is shown to them, and rewarded. Gives the
/// change itself, as nobody falls below 0.
int ChangeRating(GameServer& server, int accountId, FactionEnum faction, int change);
/// Tells the client of it.
void TellStanding(Player& player);
/// Whether the player has never come as far on the track as where that pack waits.
bool IsAheadOnTrack(GameServer& server, const Account& account, FeaturePackEffectEnum effect);
/// The same of a place to which quests and letters lead, such as "Academy;121". It is called as its pack is.
bool IsAheadOnTrack(GameServer& server, const Account& account, std::string_view place);

}  // namespace zarn::server
