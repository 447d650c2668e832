/*
 * Starts the phone's advertising service once an account is there, and offers rewarded and
 * interstitial advertisements. PersistentAdsInitService waits for the account, fills in the
 * settings and calls the adapter. The adapter listens to the advertising service, starts it and,
 * on success, gives the provider a service for each wanted format. Those services open, show and
 * close sessions through the model they share.
 */
#include "client/phone/ads/AdMediation.h"

#include "platform/device/Phone.h"
#include "shared/protocol/account/Account.h"

namespace zarn {
namespace {

// Serves one format, but works on the session in the shared model: opening or closing here also
// closes a session that the other format has opened.
class HVAdMediationService final : public IHVAdsService {
 public:
    HVAdMediationService(AdFormat format, std::shared_ptr<HVAdMediationSettings> settings,
                         std::shared_ptr<HVAdMediationAdapterModel> model,
                         std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_format(format),
          m_settings(std::move(settings)),
          m_model(std::move(model)),
          m_logger(std::move(logger)) {}

    std::string ServiceId() const override {
        return m_format == AdFormat::Rewarded ? HVAdMediationAdapter::AD_MEDIATION_REWARDED_VIDEO_SERVICE
                                              : HVAdMediationAdapter::AD_MEDIATION_INTERSTITIAL_SERVICE;
    }
    /// One that has found no advertisement is of no use any more, and the next one may find some.
    bool HasOpenedAdSession() const override {
        return m_model->CurrentSession && !m_model->CurrentSession->HasLoadFailed();
    }

    void OpenAdSession() override {
        m_logger->Debug(Line("OpenAdSession"));
        CloseAdSession();
        m_model->CurrentSession = std::make_shared<HVAdMediationAdSession>(m_format, m_settings, m_logger);
        m_model->CurrentSession->Open();
    }

    void CloseAdSession() override {
        if (!m_model->CurrentSession) return;
        m_logger->Debug(Line("CloseAdSession"));
        // The model is emptied before Close runs, so a call back into this service finds no
        // session to close twice. The temporary pointer keeps the session alive until Close
        // returns.
        std::exchange(m_model->CurrentSession, nullptr)->Close();
    }

    void Close() override { CloseAdSession(); }

    Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams) override {
        m_logger->Debug(Line("ShowAdsAsync Start showing ads"));
        // This copy keeps the session alive during the wait below, even if the model lets go of it
        // meanwhile.
        const auto session = m_model->CurrentSession;
        if (!session) {
            m_logger->Error(Line("ShowAdsAsync Session is not created"));
            co_return HVAdShowResult{HVAdShowStatus::NotReady, "Session is not opened"};
        }
        if (!session->IsAdLoaded()) {
            m_logger->Debug(Line("ShowAdsAsync Ad is not loaded yet"));
            co_return HVAdShowResult{HVAdShowStatus::NotReady, "Ad is not loaded yet"};
        }
        const HVAdShowResult result = co_await session->ShowAdAsync();
        // Another session may have been opened while the ad was showing, and the comparison leaves
        // that one alone. After a close the next ad needs OpenAdSession again.
        if (session == m_model->CurrentSession) CloseAdSession();
        co_return result;
    }

 private:
    std::string Line(std::string_view text) const { return AdsLine("HV{}::{}", ServiceId(), text); }

    const AdFormat m_format;
    const std::shared_ptr<HVAdMediationSettings> m_settings;
    const std::shared_ptr<HVAdMediationAdapterModel> m_model;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
};

}  // namespace

void HVAdMediationAdapter::Initialize() {
    IAdService& ads = Phone::Current().Ads();
    ads.ValidateIntegration();
    ads.SetManualLoading(AdFormat::Rewarded, m_settings->IsManualRewardedVideoLoad);
    // Both subscriptions come before Start, so that an event raised during that call is not
    // missed.
    m_listening += ads.SegmentReceived().Subscribe([this](const std::string& segment) {
        m_logger->Info(AdsLine("HVAdMediationAdapter::OnSegmentReceivedEvent() Segment: {}", segment));
    });
    m_listening += ads.Started().Subscribe([this](const AdStartResult& result) { OnStarted(result); });
    ads.Start(m_settings->SdkAppKey, m_settings->AccountId, GetAvailableFormats());
}

std::vector<AdFormat> HVAdMediationAdapter::GetAvailableFormats() const {
    // The rewarded format is requested whatever IsRewardedVideoAvailable says; that setting only
    // decides in AddServices whether its service is added.
    if (m_settings->IsInterstitialEnabled) return {AdFormat::Rewarded, AdFormat::Interstitial};
    return {AdFormat::Rewarded};
}

void HVAdMediationAdapter::OnStarted(const AdStartResult& result) {
    m_adapterModel->Initialized = result.Success;
    if (!result.Success) {
        return m_logger->Info(
            AdsLine("HVAdMediationAdapter::OnInitFailed() Received initialization failed event. "
                    "Error: {} {}",
                    result.ErrorCode, result.ErrorMessage));
    }
    m_logger->Info(AdsLine("HVAdMediationAdapter::OnInitSuccess() Received initialization completed event."));
    AddServices();
}

void HVAdMediationAdapter::AddServices() {
    const auto add = [this](AdFormat format, std::string_view name) {
        m_adsProvider->AddService(
            std::make_shared<HVAdMediationService>(format, m_settings, m_adapterModel, m_logger));
        m_logger->Info(AdsLine("HVAdMediationAdapter::AddServices() {} service added.", name));
    };
    if (m_settings->IsRewardedVideoAvailable) add(AdFormat::Rewarded, "Rewarded video");
    if (m_settings->IsInterstitialEnabled) add(AdFormat::Interstitial, "Interstitial");
}

void PersistentAdsInitService::Initialize() {
    SubscribeToAllDataReady([this] { SetupAdMediation(); }, Cts.Token(), m.Account);
}

void PersistentAdsInitService::SetupAdMediation() {
    // The callback can run again for a later logon, and the flag then keeps the setup of the first
    // account.
    if (m_adMediationInitialized) return;
    if (!NeedToSetupAdMediation())
        return m.Logger->Debug(AdsLine("PersistentAdsInitService: No mediation is required."));
    // The id and the key must be in the settings before Initialize, which passes them to the
    // advertising service.
    m.Settings->AccountId = std::to_string(m.Account->Account()->Id);
    m.Settings->SdkAppKey = GetSdkAppKey();
    m.Adapter->Initialize();
    // Set last, so an exception above leaves it false and the next call tries again. A failure
    // reported later to OnStarted does not clear it.
    m_adMediationInitialized = true;
}

}  // namespace zarn
