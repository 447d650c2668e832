#include "client/data/leagues/CompetitionsRepository.h"

#include "client/app/sources/SessionDataSources.h"

namespace zarn {

ClientCompetitionStageData::ClientCompetitionStageData(int stageIndex, const CompetitionStageInfo& stage)
    : StageIndex(stageIndex), Dates(stage.StageData) {
    UpdateStageProgress(*stage.StageProgress);
}

void ClientCompetitionStageData::UpdateStageProgress(const CompetitionStageProgress& progress) {
    Position = progress.Position;
    Points = progress.Points;
    BattlesPlayed = progress.BattlesPlayed;
}

ClientCompetitionStageState ClientCompetitionStageData::CalculateStageState(
    DateTime now, const CompetitionStageData& dates) {
    using enum ClientCompetitionStageState;
    if (now > dates.StageFinishDate) return Ended;
    if (now > dates.MatchingFinishDate) return CalculatingRewards;
    if (now > dates.MatchingStartDate) return Active;
    if (now > dates.StageStartDate) return WaitingForFirstMatching;
    return NotStarted;
}

ClientCompetitionData::ClientCompetitionData(const Competition& competition)
    : CompetitionId(competition.CompetitionData->CompetitionId),
      NameStringId(competition.CompetitionData->NameStringId),
      MatchingIntervalMinutes(competition.MatchingIntervalMinutes) {
    for (const Ref<CompetitionStageInfo>& stage : competition.Stages) {
        if (stage->Faction != FactionEnum::LIGHT && stage->Faction != FactionEnum::DARK) continue;
        std::vector<Stage>& stages = stage->Faction == FactionEnum::DARK ? m_dark : m_light;
        stages.push_back(
            std::make_shared<ClientCompetitionStageData>(static_cast<int>(stages.size()), *stage));
    }
}

auto ClientCompetitionData::GetStageDataByIndex(FactionEnum faction, int stageIndex) const -> Stage {
    if (stageIndex < 0 || stageIndex >= GetStagesCount(faction))
        throw CompetitionStageNotFoundException(stageIndex);
    return StagesOf(faction)[stageIndex];
}

auto ClientCompetitionData::GetClosestStage(FactionEnum faction) const -> Stage {
    const int count = GetStagesCount(faction);
    return count == 0 ? nullptr : StagesOf(faction)[std::min(m_closestStageIndex.Value(), count - 1)];
}

void ClientCompetitionData::Refresh(DateTime now) {
    for (const auto* stages : {&m_light, &m_dark}) {
        for (const Stage& stage : *stages)
            stage->CurrentState = ClientCompetitionStageData::CalculateStageState(now, *stage->Dates);
    }
    const auto open = std::ranges::find_if(m_light, [](const Stage& stage) {
        return stage->CurrentState.Value() != ClientCompetitionStageState::Ended;
    });
    const int index = static_cast<int>(open - m_light.begin());
    m_closestStageIndex = std::max(0, std::min(index, GetStagesCount(FactionEnum::LIGHT) - 1));
}

std::optional<DateTime> ClientCompetitionData::GetClosestMatchingTime(DateTime now) {
    Refresh(now);
    for (const Stage& stage : m_light) {
        if (stage->CurrentState.Value() == ClientCompetitionStageState::Ended) continue;
        const DateTime next =
            CalculateNextIntervalDate(now, stage->Dates->MatchingStartDate, MatchingIntervalMinutes);
        if (next <= stage->Dates->MatchingFinishDate) return next;
    }
    return std::nullopt;
}

bool ClientCompetitionData::IsOn(DateTime now) const {
    for (const auto* stages : {&m_light, &m_dark}) {
        if (!stages->empty() && now >= stages->front()->Dates->StageStartDate &&
            now < stages->back()->Dates->StageFinishDate)
            return true;
    }
    return false;
}

DateTime ClientCompetitionData::CalculateNextIntervalDate(DateTime current, DateTime start,
                                                          int intervalMinutes) {
    const TimeSpan elapsed = current - start, interval = std::chrono::minutes(intervalMinutes);
    if (elapsed <= TimeSpan(0) || interval <= TimeSpan(0)) return start;
    const std::int64_t begun = (elapsed + interval - TimeSpan(1)) / interval;
    return start + begun * interval;
}

void PersistentCompetitionsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_configuration);
}

void PersistentCompetitionsRepository::OnDataReady() {
    m_activeCompetitions.clear();
    if (const auto& configuration = m_configuration->CompetitionConfiguration()) {
        for (const Ref<Competition>& competition : configuration->ActiveCompetitions)
            m_activeCompetitions.push_back(std::make_shared<ClientCompetitionData>(*competition));
    }
    SetDataReady();
}

auto PersistentCompetitionsRepository::ActiveCompetitions() const -> const std::vector<CompetitionPtr>& {
    ThrowIfDataNotReady();
    return m_activeCompetitions;
}

auto PersistentCompetitionsRepository::GetCompetitionDataById(int competitionId) const -> CompetitionPtr {
    for (const CompetitionPtr& competition : ActiveCompetitions()) {
        if (competition->CompetitionId == competitionId) return competition;
    }
    throw CompetitionNotFoundException(competitionId);
}

}  // namespace zarn
