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
    struct Needs {
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PhoneKeys> Keys;
        std::shared_ptr<HVAdMediationSettings> Settings;
        std::shared_ptr<HVAdMediationAdapter> Adapter;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
    };

    explicit PersistentAdsInitService(Needs needs) : m(std::move(needs)) {}

    void Initialize() override;
    bool AdMediationInitialized() const { return m_adMediationInitialized; }
    bool NeedToSetupAdMediation() const {
        return m.Settings->IsRewardedVideoAvailable || m.Settings->IsInterstitialEnabled;
    }
    const std::string& GetSdkAppKey() const { return m.Keys->AdMediation.Current(); }

 private:
    void SetupAdMediation();

    const Needs m;
    bool m_adMediationInitialized = false;
};

}  // namespace zarn
