#pragma once
#include <optional>
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ParamNames.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/competitions/Competition.h"

namespace zarn {

class CompetitionConfigurationDataSource;

class CompetitionNotFoundException : public HVException {
 public:
    TYPE_NAME("CompetitionNotFoundException")
    explicit CompetitionNotFoundException(int competitionId)
        : HVException("", {{CEParamNameI::CompetitionId, competitionId}}) {}
};
class CompetitionStageNotFoundException : public HVException {
 public:
    TYPE_NAME("CompetitionStageNotFoundException")
    explicit CompetitionStageNotFoundException(int competitionStageIndex)
        : HVException("", {{CEParamNameI::CompetitionStageIndex, competitionStageIndex}}) {}
};

ENUM(ClientCompetitionStageState, NotStarted, WaitingForFirstMatching, Active, CalculatingRewards, Ended)

/// A stage of one faction, with the player's place in it.
struct ClientCompetitionStageData {
    ClientCompetitionStageData(int stageIndex, const CompetitionStageInfo& stage);

    const int StageIndex;  // among those of the faction
    const Ref<const CompetitionStageData> Dates;
    ReactiveProperty<int> Position, Points, BattlesPlayed;
    ReactiveProperty<ClientCompetitionStageState> CurrentState;  // as of the last Refresh

    void UpdateStageProgress(const CompetitionStageProgress& progress);
    static ClientCompetitionStageState CalculateStageState(DateTime now, const CompetitionStageData& dates);
};

/// What it knows of time is as of the last Refresh: call that before you look, with the server's time.
class ClientCompetitionData {
 public:
    using Stage = std::shared_ptr<ClientCompetitionStageData>;

    explicit ClientCompetitionData(const Competition& competition);

    const int CompetitionId, NameStringId, MatchingIntervalMinutes;

    int GetStagesCount(FactionEnum faction) const { return static_cast<int>(StagesOf(faction).size()); }
    /// Throws CompetitionStageNotFoundException.
    Stage GetStageDataByIndex(FactionEnum faction, int stageIndex) const;
    /// The closest stage of that faction, or its last one where it has fewer; null for a faction without any.
    Stage GetClosestStage(FactionEnum faction) const;

    void Refresh(DateTime now);
    /// The first that has not ended, or the last. The light stages decide for both factions.
    IReadOnlyReactiveProperty<int>& ClosestStageIndex() const { return m_closestStageIndex; }
    /// Refreshes, and gives the next moment at which a stage finds opponents; none after the last.
    std::optional<DateTime> GetClosestMatchingTime(DateTime now);
    /// It has begun, and is not over yet.
    bool IsOn(DateTime now) const;

    static DateTime CalculateNextIntervalDate(DateTime current, DateTime start, int intervalMinutes);

 private:
    const std::vector<Stage>& StagesOf(FactionEnum faction) const {
        return faction == FactionEnum::DARK ? m_dark : m_light;
    }

    std::vector<Stage> m_light, m_dark;
    ReactiveProperty<int> m_closestStageIndex;
};

/// The competitions that are open to the player, and those that follow them.
class PersistentCompetitionsRepository final : public IAsyncDataSource,
                                               public IInitializable,
                                               public DisposableWithCts {
 public:
    using CompetitionPtr = std::shared_ptr<ClientCompetitionData>;

    explicit PersistentCompetitionsRepository(
        std::shared_ptr<CompetitionConfigurationDataSource> configuration)
        : IAsyncDataSource({.Resettable = false}), m_configuration(std::move(configuration)) {}
    void Initialize() override;

    // Both throw until the repository is ready. A new logon brings new objects.

    const std::vector<CompetitionPtr>& ActiveCompetitions() const;
    /// Throws CompetitionNotFoundException.
    CompetitionPtr GetCompetitionDataById(int competitionId) const;

 private:
    void OnDataReady();

    const std::shared_ptr<CompetitionConfigurationDataSource> m_configuration;
    std::vector<CompetitionPtr> m_activeCompetitions;
};

}  // namespace zarn
