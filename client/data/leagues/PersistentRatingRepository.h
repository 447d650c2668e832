#pragma once
#include <optional>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/values/Containers.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class MetaDictionaryDataSource;
class PersistentFeatureToggleRepository;

/// A step of the rating track.
struct VprStepData {
    int Id = 0, DivisionId = 0;
    int VprAmount = 0;  // from which it is reached
};

struct DivisionData {
    int Id = 0, LeagueId = 0;
    Text Name;
    int Position = 0;      // in its league, from 1
    int MinVprAmount = 0;  // that of its lowest step
};

struct LeagueData {
    int Id = 0;
    FactionEnum Faction{};
    Text Name;
    int Position = 0;  // in its faction, from 1
};

/// The ladder of the new leagues: leagues, divisions in them, and steps in those. It is never ready while
/// that feature is off. Steps decide where a division begins; one without steps is left out.
class PersistentRatingRepository final : public IAsyncDataSource,
                                         public IInitializable,
                                         public DisposableWithCts {
 public:
    PersistentRatingRepository(std::shared_ptr<MetaDictionaryDataSource> meta,
                               std::shared_ptr<PersistentFeatureToggleRepository> features)
        : IAsyncDataSource({.Resettable = false}), m_meta(std::move(meta)), m_features(std::move(features)) {}
    void Initialize() override;

    // By their ids, the lower ones of a league or a faction before the higher ones.

    const Map<int, DivisionData>& DivisionsData() const { return m_divisions; }
    const Map<int, LeagueData>& LeaguesData() const { return m_leagues; }
    const Map<int, VprStepData>& VprStepsData() const { return m_steps; }

    // What a rating has reached; none below the lowest division. They throw until the repository is ready.

    std::optional<VprStepData> GetVprStepByVprAmount(int vprAmount, FactionEnum faction) const;
    std::optional<DivisionData> GetDivisionByVprAmount(int vprAmount, FactionEnum faction) const;
    std::optional<LeagueData> GetLeagueByVprAmount(int vprAmount, FactionEnum faction) const;

 private:
    void OnDataReady();
    void AddDivisionsData();
    void AddLeagueDataByFaction(FactionEnum faction);

    const std::shared_ptr<MetaDictionaryDataSource> m_meta;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_features;
    Map<int, DivisionData> m_divisions;
    Map<int, LeagueData> m_leagues;
    Map<int, VprStepData> m_steps;
};

}  // namespace zarn
