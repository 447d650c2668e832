#pragma once
#include "client/meta/ads/AdsRepository.h"
#include "client/phone/ads/AdsProvider.h"

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::view {
class MatchingActionsBlocker;
}

namespace zarn::ads {

/// Has an advertisement loaded whenever the player could ask for one.
class MainAdsSessionStarter : public IInitializable, public DisposableWithCts {
 public:
    MainAdsSessionStarter(std::shared_ptr<AdsRepository> repository, std::shared_ptr<HVAdsProvider> provider,
                          std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_adsRepository(std::move(repository)),
          m_adsProvider(std::move(provider)),
          m_logger(std::move(logger)) {}
    void Initialize() override;
    void TryOpenAdsSession();

 private:
    void OnDataReady();
    void OnAdsAvailableByTimer(AdsType type);
    void DisposeInternal() override;

    const std::shared_ptr<AdsRepository> m_adsRepository;
    const std::shared_ptr<HVAdsProvider> m_adsProvider;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    CompositeDisposable m_listening;
};

class ShowAdsUIService : public DisposableWithCts {
 public:
    ShowAdsUIService(std::shared_ptr<net::IServerMessagesService> sms,
                     Optional<view::MatchingActionsBlocker> matchingActionsBlocker,
                     std::shared_ptr<HVPackagesLoggerAdapter> logger, std::shared_ptr<HVAdsProvider> provider,
                     std::shared_ptr<MainAdsSessionStarter> sessionStarter)
        : m_sms(std::move(sms)),
          m_matchingActionsBlocker(std::move(matchingActionsBlocker)),
          m_logger(std::move(logger)),
          m_adsProvider(std::move(provider)),
          m_sessionStarter(std::move(sessionStarter)) {}

    /// True when it was watched to its end and the server has agreed to the reward. The token ends only the
    /// wait: whoever has closed a window meanwhile has watched it all the same.
    Task<bool> ShowAsync(ClientAdsInfo adsInfo, CancellationToken token);
    bool IsShowing() const { return m_isShowing; }

 private:
    Task<bool> ShowAndConfirmAsync(ClientAdsInfo adsInfo, CancellationToken scene);
    Task<bool> TryConfirmAdsShown(ClientAdsInfo adsInfo, CancellationToken scene);

    const std::shared_ptr<net::IServerMessagesService> m_sms;
    const std::shared_ptr<view::MatchingActionsBlocker> m_matchingActionsBlocker;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::shared_ptr<HVAdsProvider> m_adsProvider;
    const std::shared_ptr<MainAdsSessionStarter> m_sessionStarter;
    bool m_isShowing = false;
};

}  // namespace zarn::ads
