#pragma once
#include "client/battle/entry/loading/BattleLoadingService.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "platform/injection/Container.h"

namespace zarn {
class FeatureToggleDataSource;
class AnalyticsAdaptersMediator;
struct SocialProfile;
}  // namespace zarn

namespace zarn::net {

class SocialProfilePrefsDataManager;

/// Leads a player whose client ended during a battle back into it, without any login.
class BattleResumption {
 public:
    BattleResumption(std::shared_ptr<SocialProfilePrefsDataManager> socialProfilePrefsDataManager,
                     std::shared_ptr<FeatureToggleDataSource> featureToggleDataSource,
                     std::shared_ptr<AnalyticsAdaptersMediator> analyticsMediator,
                     std::shared_ptr<PersistentFeaturePacksRepository> persistentFeaturePacksRepository,
                     Optional<view::IBattleLoadingService> battleLoadingService);

    /// Whether a stored battle would be this player's. `socialProfile` may be null.
    bool CheckBattleResumptionAvailable(const SocialProfile* socialProfile) const;
    /// Begins to load the battle where one is stored that is not too old; else deletes what is stored.
    bool TryResume();
    static void Delete();

 private:
    std::shared_ptr<view::ToBattleData> Load();

    const std::shared_ptr<SocialProfilePrefsDataManager> m_socialProfilePrefsDataManager;
    const std::shared_ptr<FeatureToggleDataSource> m_featureToggleDataSource;
    const std::shared_ptr<AnalyticsAdaptersMediator> m_analyticsMediator;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_persistentFeaturePacksRepository;
    const std::shared_ptr<view::IBattleLoadingService> m_battleLoadingService;
};

}  // namespace zarn::net
