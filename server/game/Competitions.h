#pragma once
#include <optional>
#include <string>

#include "platform/values/DateTime.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::server {

class GameServer;
struct Outcome;

/// When those who join a competition's battles now meet. They may come only shortly before that, and not any
/// more once they have fought all their battles.
std::optional<DateTime> NextBattleOf(GameServer& server, int accountId, int competitionId,
                                     FactionEnum faction);
/// The outcome of that battle will count.
void EnterCompetition(GameServer& server, int accountId, const std::string& battleId);
bool IsOfCompetition(GameServer& server, const Outcome& outcome);

}  // namespace zarn::server
