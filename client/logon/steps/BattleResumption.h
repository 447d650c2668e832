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
    struct Needs {
        std::shared_ptr<SocialProfilePrefsDataManager> SocialProfiles;
        std::shared_ptr<FeatureToggleDataSource> Toggles;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        Optional<view::IBattleLoadingService> Loading;
    };

    explicit BattleResumption(Needs needs) : m(std::move(needs)) {}

    /// Whether a stored battle would be this player's. `socialProfile` may be null.
    bool CheckBattleResumptionAvailable(const SocialProfile* socialProfile) const;
    /// Begins to load the battle where one is stored that is not too old; else deletes what is stored.
    bool TryResume();
    static void Delete();

 private:
    std::shared_ptr<view::ToBattleData> Load();

    const Needs m;
};

}  // namespace zarn::net
