#pragma once
#include "client/meta/ads/AdsRepository.h"
#include "client/phone/ads/AdsProvider.h"

namespace zarn {
class RichHintUIService;
}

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
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        Optional<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
        std::shared_ptr<HVAdsProvider> Provider;
        std::shared_ptr<MainAdsSessionStarter> SessionStarter;
        Optional<RichHintUIService> Hints;
    };

    explicit ShowAdsUIService(Needs needs) : m(std::move(needs)) {}

    /// True when it was watched to its end and the server has agreed to the reward. The token ends only the
    /// wait: whoever has closed a window meanwhile has watched it all the same.
    Task<bool> ShowAsync(ClientAdsInfo adsInfo, CancellationToken token);
    bool IsShowing() const { return m_isShowing; }

 private:
    Task<bool> ShowAndConfirmAsync(ClientAdsInfo adsInfo, CancellationToken scene);
    Task<HVAdShowResult> ShowAdvertAsync(CancellationToken scene);
    Task<bool> TryConfirmAdsShown(ClientAdsInfo adsInfo, CancellationToken scene);

    const Needs m;
    bool m_isShowing = false;
};

}  // namespace zarn::ads
