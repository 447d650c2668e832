#pragma once
#include <optional>
#include <string>

#include "platform/values/Containers.h"
#include "platform/values/DateTime.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct Competition;
struct CompetitionAccountRatingInfo;
struct CompetitionStageProgress;
}  // namespace zarn

// There is always a competition: when one is over, the next begins. Both armies have stages of their own, at
// the same time.

namespace zarn::server {

class GameServer;
struct Outcome;

struct StageOfArmy {
    DateTime Start;
    FactionEnum Faction{};

    friend bool operator==(const StageOfArmy&, const StageOfArmy&) = default;
};

/// Of the present competition, the last or the next one. None where a client asks for one that there is not.
std::optional<StageOfArmy> FindStage(const GameServer& server, int competitionId, int index,
                                     FactionEnum faction);
/// The present one, and the next for who plays on until then; with how far the account is in each stage.
List<Ref<Competition>> CompetitionsFor(GameServer& server, int accountId);
/// Of those who have fought, in any order.
List<Ref<CompetitionAccountRatingInfo>> RatingOf(GameServer& server, const StageOfArmy& stage);
Ref<CompetitionStageProgress> ProgressOf(GameServer& server, int accountId, const StageOfArmy& stage);

/// When those who join a competition's battles now meet. They may come only shortly before that, and not any
/// more once they have fought all their battles.
std::optional<DateTime> NextBattleOf(GameServer& server, int accountId, int competitionId,
                                     FactionEnum faction);
/// The outcome of that battle will count.
void EnterCompetition(GameServer& server, int accountId, const std::string& battleId);
bool IsOfCompetition(GameServer& server, const Outcome& outcome);
/// A letter with crowns for each stage that has ended since the last time.
void RewardStages(GameServer& server, int accountId);
/// Does nothing for other battles.
void CountInCompetition(GameServer& server, const Outcome& outcome);
/// Who was called to one of its battles and did not come has fought it, without points.
void CountAbsence(GameServer& server, int accountId, const std::string& battleId, FactionEnum faction);

}  // namespace zarn::server
