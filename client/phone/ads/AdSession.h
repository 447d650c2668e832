#pragma once
#include "client/phone/ads/AdsProvider.h"
#include "platform/device/Ads.h"

namespace zarn {

struct HVAdMediationSettings {
    std::string AccountId, SdkAppKey;
    bool IsManualRewardedVideoLoad = true;
    bool IsRewardedVideoAvailable = true, IsInterstitialEnabled = true;
    /// An advertisement counts as watched however early it is closed.
    bool IsCheatRewardOn = false;
};

/// Loads one advertisement and shows it once.
class HVAdMediationAdSession {
 public:
    /// How long the reward may take to come after the advertisement was closed.
    static constexpr Seconds kRewardGrace{3};

    HVAdMediationAdSession(AdFormat format, std::shared_ptr<const HVAdMediationSettings> settings,
                           std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_format(format), m_settings(std::move(settings)), m_logger(std::move(logger)) {}

    void Open();
    bool IsAdLoaded() const;
    bool HasLoadFailed() const { return m_hasLoadFailed; }
    /// Goes on to its end when the session is closed meanwhile: the player is watching.
    Task<HVAdShowResult> ShowAdAsync();
    void Close();

 private:
    void OnLoadEvent(const AdEvent& event);

    const AdFormat m_format;
    const std::shared_ptr<const HVAdMediationSettings> m_settings;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    Subscription m_loading;
    bool m_hasLoadFailed = false;
};

}  // namespace zarn
