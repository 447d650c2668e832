#pragma once
#include "client/app/sources/SessionDataSources.h"
#include "client/phone/PhoneKeys.h"
#include "client/phone/ads/AdSession.h"
#include "core/tasks/Disposable.h"

namespace zarn {

/// The services of both formats share it: there is one session at most.
struct HVAdMediationAdapterModel {
    bool Initialized = false;
    std::shared_ptr<HVAdMediationAdSession> CurrentSession;
};

/// Starts the phone's advertising service, and then gives the provider a service for each wanted format.
class HVAdMediationAdapter {
 public:
    static constexpr const char* AD_MEDIATION_REWARDED_VIDEO_SERVICE = "AdMediationRewardedVideoService";
    static constexpr const char* AD_MEDIATION_INTERSTITIAL_SERVICE = "AdMediationInterstitialService";

    HVAdMediationAdapter(std::shared_ptr<HVAdsProvider> provider,
                         std::shared_ptr<HVAdMediationSettings> settings,
                         std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_adsProvider(std::move(provider)), m_settings(std::move(settings)), m_logger(std::move(logger)) {}

    /// A start that fails is not tried again.
    void Initialize();

 private:
    std::vector<AdFormat> GetAvailableFormats() const;
    void OnStarted(const AdStartResult& result);
    void AddServices();

    const std::shared_ptr<HVAdsProvider> m_adsProvider;
    const std::shared_ptr<HVAdMediationSettings> m_settings;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::shared_ptr<HVAdMediationAdapterModel> m_adapterModel =
        std::make_shared<HVAdMediationAdapterModel>();
    CompositeDisposable m_listening;
};

/// Starts the advertisements for the first account that logs on in this run.
class PersistentAdsInitService : public IInitializable, public DisposableWithCts {
 public:
    PersistentAdsInitService(std::shared_ptr<AccountDataSource> account, std::shared_ptr<PhoneKeys> keys,
                             std::shared_ptr<HVAdMediationSettings> settings,
                             std::shared_ptr<HVAdMediationAdapter> adapter,
                             std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_account(std::move(account)),
          m_keys(std::move(keys)),
          m_settings(std::move(settings)),
          m_adapter(std::move(adapter)),
          m_logger(std::move(logger)) {}

    void Initialize() override;
    bool AdMediationInitialized() const { return m_adMediationInitialized; }
    bool NeedToSetupAdMediation() const {
        return m_settings->IsRewardedVideoAvailable || m_settings->IsInterstitialEnabled;
    }
    const std::string& GetSdkAppKey() const { return m_keys->AdMediation.Current(); }

 private:
    void SetupAdMediation();

    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<PhoneKeys> m_keys;
    const std::shared_ptr<HVAdMediationSettings> m_settings;
    const std::shared_ptr<HVAdMediationAdapter> m_adapter;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    bool m_adMediationInitialized = false;
};

}  // namespace zarn
