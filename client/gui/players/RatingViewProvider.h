#pragma once
#include <memory>

#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class FactionInfoViewDataFactory;
class PersistentFeatureToggleRepository;
class PersistentLeaguesRepository;
class UIAccountFactionInfoView;

/// Fills rating badges, which show the division that a rating has reached. A screen's template has them where
/// it wants them, as "Players/League" or "Players/RatingBadge", without the parts that it does not want.
class RatingViewProvider {
 public:
    RatingViewProvider(std::shared_ptr<PersistentLeaguesRepository> leagues,
                       std::shared_ptr<PersistentFeatureToggleRepository> features,
                       std::shared_ptr<FactionInfoViewDataFactory> factions)
        : m_leagues(std::move(leagues)), m_features(std::move(features)), m_factions(std::move(factions)) {}

    /// The badge is hidden where no division is reached, and while the new leagues are on, which have none.
    /// The additional rating is what the player has just won or lost.
    void Build(int vprAmount, FactionEnum faction, const UIAccountFactionInfoView& badge,
               int additionalRating = 0) const;

 private:
    const std::shared_ptr<PersistentLeaguesRepository> m_leagues;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_features;
    const std::shared_ptr<FactionInfoViewDataFactory> m_factions;
};

}  // namespace zarn
