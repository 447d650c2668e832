#pragma once
#include <optional>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "platform/values/Containers.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class MetaDictionaryDataSource;
class PersistentCurrencyRepository;
class PersistentRatingRepository;
}  // namespace zarn

// What the rating track consists of, and where the player stands on it.
namespace zarn::leagues {

/// A place on the track of a faction.
struct RatingData {
    FactionEnum Faction{};
    int VprAmount = 0;  // points
    int VprStepId = 0;  // the highest step that they reach
    int DivisionId = 0, LeagueId = 0;

    friend bool operator==(const RatingData&, const RatingData&) = default;
};

/// The player's points with each faction. None for points below all divisions.
class RatingRepository final : public IInitializable, public DisposableWithCts {
 public:
    using Rating = std::optional<RatingData>;

    RatingRepository(std::shared_ptr<PersistentCurrencyRepository> currencies,
                     std::shared_ptr<PersistentRatingRepository> ladder)
        : m_currencies(std::move(currencies)), m_ladder(std::move(ladder)) {}
    void Initialize() override;

    /// Throws ArgumentOutOfRangeException without a faction.
    IReadOnlyReactiveProperty<Rating>& RatingOf(FactionEnum faction) const;

 private:
    void OnDataReady();
    void UpdateRatingData(int vprAmount, FactionEnum faction, ReactiveProperty<Rating>& target) const;

    const std::shared_ptr<PersistentCurrencyRepository> m_currencies;
    const std::shared_ptr<PersistentRatingRepository> m_ladder;
    ReactiveProperty<Rating> m_lightFactionRatingData, m_darkFactionRatingData;
    Period m_following;
};

struct VprStepItemData {
    RatingData Rating;
    std::vector<FeaturePackEffectEnum> Features;  // that it opens
};

/// The steps of each faction, the lowest first. It is ready again whenever what it shows has changed.
class VprStepsRepositoryFacade final : public IAsyncDataSource,
                                       public IInitializable,
                                       public DisposableWithCts {
 public:
    using Steps = std::vector<VprStepItemData>;

    VprStepsRepositoryFacade(std::shared_ptr<PersistentRatingRepository> ladder,
                             std::shared_ptr<MetaDictionaryDataSource> meta)
        : IAsyncDataSource({.Resettable = false}), m_ladder(std::move(ladder)), m_meta(std::move(meta)) {}
    void Initialize() override;

    /// Throws ArgumentOutOfRangeException without a faction.
    const Steps& StepsOf(FactionEnum faction) const;

 private:
    void OnAllDataReady();
    void AddFeature(const FeaturePackType& pack, FactionEnum faction);

    const std::shared_ptr<PersistentRatingRepository> m_ladder;
    const std::shared_ptr<MetaDictionaryDataSource> m_meta;
    Steps m_lightSteps, m_darkSteps;
};

}  // namespace zarn::leagues
