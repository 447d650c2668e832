#pragma once
#include <map>

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "core/logging/PackagesLogger.h"
#include "core/tasks/Period.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/economy/Ads.h"

namespace zarn::ads {

ENUM(AdsAvailableState, Available, Unavailable, UnavailableByTime)

/// A screen's copy of what it may offer.
struct ClientAdsInfo {
    AdsType Type;
    int RewardCount = 0;
    std::optional<DateTime> NextAdsAvailableDate = {};
    /// What the advertisement is watched for, such as a quest; the screen sets it.
    int OptionalAdsId = 0;
};

/// Where the server lets the player watch an advertisement, and from when on. It is ready anew after each
/// change.
class AdsRepository : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Listener = Event<>::HandlerType;

    AdsRepository(std::shared_ptr<AdsConfigurationDataSource> configuration,
                  std::shared_ptr<PersistentFeatureToggleRepository> features,
                  std::shared_ptr<ITimeSource> timeSource, std::shared_ptr<HVPackagesLoggerAdapter> logger);
    void Initialize() override;

    /// Also while advertisements are switched off.
    std::optional<ClientAdsInfo> GetAdsInfo(AdsType type) const;
    AdsAvailableState GetAdsAvailableState(AdsType type) const;
    bool CanShowAds() const;

    /// It is called when the wait for that kind is over: `AddListener(type, {this, &View::Refresh})`.
    void AddListener(AdsType type, const Listener& listener);
    void RemoveListener(AdsType type, const Listener& listener);
    /// Only for kinds that have a listener.
    Event<AdsType> AdsAvailableByTimer;

 private:
    void OnDataReady();
    void DisposeInternal() override;
    bool IsSwitchedOn() const;
    bool HasDataForAdsType(AdsType type) const;
    AdsAvailableState StateByTime(const AdsInfo& info) const;
    void TryStartTimer(AdsType type);
    Task<> WaitAndNotifyListeners(AdsType type, CancellationToken token);

    const std::shared_ptr<AdsConfigurationDataSource> m_configuration;
    const std::shared_ptr<PersistentFeatureToggleRepository> m_features;
    const std::shared_ptr<ITimeSource> m_timeSource;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    Map<AdsType, Ref<AdsInfo>> m_adsInfo;
    std::map<AdsType, Event<>> m_adsInfoListeners;
    std::map<AdsType, Period> m_timers;
};

/// Calls the function now, and whenever what can be watched of these kinds may have changed.
Subscription FollowAdverts(const std::shared_ptr<AdsRepository>& adverts, std::vector<AdsType> types,
                           std::function<void()> update);

}  // namespace zarn::ads
