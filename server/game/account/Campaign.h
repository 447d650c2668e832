#pragma once
#include "platform/values/Containers.h"

namespace zarn {
struct Account;
struct MissionDescription;
enum class FactionEnum : int;
}  // namespace zarn

// How far an account has come in the missions for one player.

namespace zarn::server {

class Content;

bool HasWon(const Account& account, const MissionDescription& mission);
/// Whether it is a mission for one player, who has won those before it.
bool IsOpenTo(const Account& account, const MissionDescription& mission);
/// The last mission that was won in each chapter, for others to see.
Map<int, int> LastVictoriesOf(const Account& account, FactionEnum faction, const Content& rules);

/// The arena begins with a battle against the computer, which is no mission of the campaign.
bool IsArenaTutorial(const MissionDescription& mission);
/// Also where the rules have no such battle.
bool HasFinishedArenaTutorial(const Account& account, const Content& rules);

}  // namespace zarn::server
