/*
 * Answers whether an advertisement of some kind can be watched now and tells listeners when a wait
 * is over. The configuration and the feature switches feed OnDataReady, which replaces the infos
 * and restarts the timers; a timer exists just for a kind that has listeners and a date still
 * ahead. FollowAdverts joins both sources of change, new data and elapsed time, in one
 * subscription.
 */
#include "client/meta/ads/AdsRepository.h"

#include "client/meta/ParamNames.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::ads {

AdsRepository::AdsRepository(std::shared_ptr<AdsConfigurationDataSource> configuration,
                             std::shared_ptr<PersistentFeatureToggleRepository> features,
                             std::shared_ptr<ITimeSource> timeSource,
                             std::shared_ptr<HVPackagesLoggerAdapter> logger)
    : IAsyncDataSource({.Resettable = false}),
      m_configuration(std::move(configuration)),
      m_features(std::move(features)),
      m_timeSource(std::move(timeSource)),
      m_logger(std::move(logger)) {}

void AdsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_configuration, m_features);
}

void AdsRepository::OnDataReady() {
    // The order counts. Old timers wait for old dates, so they go first, and SetDataReady must
    // come before TryStartTimer, which starts nothing while the repository is not ready.
    m_adsInfo = m_configuration->AdsInfos();
    m_timers.clear();
    SetDataReady();
    for (const auto& [type, listeners] : m_adsInfoListeners) TryStartTimer(type);
}

void AdsRepository::DisposeInternal() {
    m_timers.clear();
    m_adsInfoListeners.clear();
}

bool AdsRepository::IsSwitchedOn() const {
    return m_features->IsFeatureEnabledSafe(CommonFeature::ADS_SYSTEM);
}

// A missing kind and an empty entry are treated alike. The warning is left out while data is not
// ready or advertisements are off, since a missing kind means nothing then.
bool AdsRepository::HasDataForAdsType(AdsType type) const {
    if (!IsReady() || !IsSwitchedOn()) return false;
    if (m_adsInfo.GetOr(type, nullptr)) return true;
    m_logger->Warning("Try to get ads available state for not existing ads type",
                      {{CEParamNameS::AdsAvailableState, type}});
    return false;
}

AdsAvailableState AdsRepository::StateByTime(const AdsInfo& info) const {
    // The date itself already counts as available, which matches the condition that ends the wait
    // in WaitAndNotifyListeners.
    return m_timeSource->GetDateTimeNow() < info.NextAdsAvailableDate ? AdsAvailableState::UnavailableByTime
                                                                      : AdsAvailableState::Available;
}

AdsAvailableState AdsRepository::GetAdsAvailableState(AdsType type) const {
    return HasDataForAdsType(type) ? StateByTime(*m_adsInfo[type]) : AdsAvailableState::Unavailable;
}

// Readiness needs no check here: the infos are empty until the first data arrives, so the answer
// is false.
bool AdsRepository::CanShowAds() const {
    return IsSwitchedOn() && std::ranges::any_of(m_adsInfo, [this](const auto& entry) {
               return entry.second && StateByTime(*entry.second) == AdsAvailableState::Available;
           });
}

std::optional<ClientAdsInfo> AdsRepository::GetAdsInfo(AdsType type) const {
    const Ref<AdsInfo> info = m_adsInfo.GetOr(type, nullptr);
    if (!info) return std::nullopt;
    return ClientAdsInfo{type, info->RewardCount, info->NextAdsAvailableDate};
}

void AdsRepository::AddListener(AdsType type, const Listener& listener) {
    Event<>& listeners = m_adsInfoListeners[type];
    // The same listener added twice is kept once, so it is called once and a single removal is
    // enough.
    if (listeners.Contains(listener)) return;
    listeners.Add(listener);
    TryStartTimer(type);
}

void AdsRepository::RemoveListener(AdsType type, const Listener& listener) {
    const auto found = m_adsInfoListeners.find(type);
    if (found == m_adsInfoListeners.end()) return;
    found->second.Remove(listener);
    // The last listener takes the event and the timer with it. WaitAndNotifyListeners counts on
    // this, because it looks up the event with at, which throws for a missing kind.
    if (!found->second.IsEmpty()) return;
    m_adsInfoListeners.erase(found);
    m_timers.erase(type);
}

void AdsRepository::TryStartTimer(AdsType type) {
    // One timer per kind, however many listeners there are. Its entry stays after the wait has
    // ended, until new data comes or the last listener leaves.
    if (m_timers.contains(type) || GetAdsAvailableState(type) != AdsAvailableState::UnavailableByTime) return;
    TaskUtils::HVForgetWithCancelling(WaitAndNotifyListeners(type, m_timers[type].BeginAnew()));
}

/// It goes by the server's clock, which runs on while the game is in the background.
Task<> AdsRepository::WaitAndNotifyListeners(AdsType type, CancellationToken token) {
    // The date is copied before the first suspension, so the wait does not depend on the infos,
    // which new data replaces.
    const DateTime date = m_adsInfo[type]->NextAdsAvailableDate;
    // Listeners are thus not called from within AddListener or the loop in OnDataReady, where one
    // that removes itself would change the map being walked.
    co_await NextFrame(token);
    co_await WaitUntil([this, date] { return m_timeSource->GetDateTimeNow() >= date; }, token);
    m_adsInfoListeners.at(type).RaiseGuarded("A listener of advertisements failed");
    AdsAvailableByTimer.Raise(type);
}

Subscription FollowAdverts(const std::shared_ptr<AdsRepository>& adverts, std::vector<AdsType> types,
                           std::function<void()> update) {
    // The value of the char is irrelevant: the pointer serves as the owner that a listener needs,
    // and the returned subscription keeps it alive.
    const std::shared_ptr<const void> life = std::make_shared<char>();
    // The function is copied here because it is needed a second time below, where it is moved.
    const AdsRepository::Listener listener(life, update);
    for (const AdsType type : types) adverts->AddListener(type, listener);
    const auto changes = std::make_shared<Subscription>(SubscribeToAllDataReady(std::move(update), adverts));
    // The closure keeps the very listener that was added, so RemoveListener can find it again for
    // each kind.
    return Subscription([life, listener, changes, adverts, types = std::move(types)] {
        changes->Dispose();
        for (const AdsType type : types) adverts->RemoveListener(type, listener);
    });
}

}  // namespace zarn::ads
