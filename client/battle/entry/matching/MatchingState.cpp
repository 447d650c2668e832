#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::view {

MatchingParams MatchingParams::CreatePve(bool canBeCancelled, Mission mission) {
    return CreatePveWithGai(canBeCancelled, std::move(mission), {});
}

MatchingParams MatchingParams::CreatePveWithGai(bool canBeCancelled, Mission mission, Text gaiName) {
    return {MatchingMode::Pve, canBeCancelled, {}, 0, std::move(mission), {}, std::move(gaiName)};
}

MatchingParams MatchingParams::CreatePvP(bool canBeCancelled, FactionEnum faction) {
    return {MatchingMode::Pvp1X1, canBeCancelled, faction};
}

MatchingParams MatchingParams::CreatePvPWithBot(bool canBeCancelled, FactionEnum faction) {
    return CreatePvPWithBotWithGai(canBeCancelled, faction, nullptr, {});
}

MatchingParams MatchingParams::CreatePvPWithBotWithGai(bool canBeCancelled, FactionEnum faction,
                                                       Mission mission, Text gaiName) {
    return {MatchingMode::Pvp1X1,           canBeCancelled,    faction, 0, std::move(mission),
            MissionPlayersConfigEnum::C1x0, std::move(gaiName)};
}

MatchingParams MatchingParams::CreatePvPTeams() { return {MatchingMode::PvpTeams}; }

MatchingParams MatchingParams::CreateArena(bool canBeCancelled, FactionEnum faction,
                                           MissionPlayersConfigEnum playersConfig) {
    return {MatchingMode::Arena, canBeCancelled, faction, 0, nullptr, playersConfig};
}

MatchingParams MatchingParams::CreateCompetition(FactionEnum faction, int competitionId) {
    return {MatchingMode::Competition, true, faction, competitionId};
}

void MatchingStateModel::OnReceivedBattleStartTime(DateTime time) {
    ReceivedBattleStartTime.OnNext(time);
    m_isWaitWhileBattleStart = true;
}

void MatchingStateModel::OnBattleFound() {
    FoundBattle.Raise();
    m_isWaitWhileBattleStart = false;
}

void MatchingStateModel::ClearMatchingMode() {
    m_isWaitWhileBattleStart = false;
    CurrentMatchingParams = std::optional<MatchingParams>();
}

bool MatchingActionsBlocker::CheckIfActionIsBlockedWithFeedback() const {
    return m_model->IsOnMatching() &&
           Refuse(LocalizationStringIds::THIS_ACTION_IS_UNAVAILABLE_DURING_MATCHING);
}

bool MatchingActionsBlocker::CheckIfActionIsBlockedWhenBattleStarting() const {
    return m_model->IsWaitWhileBattleStart() &&
           Refuse(LocalizationStringIds::THIS_ACTION_IS_UNAVAILABLE_DURING_BATTLE_STARTING);
}

bool MatchingActionsBlocker::Refuse(LocalizationStringIds reason) const {
    PlaySound(SoundEventType::UINotAvailable);
    RichHintData hint;
    hint.DescriptionText = Localized(reason);
    m_hints->ShowHint(hint);
    return true;
}

}  // namespace zarn::view
