/*
 * Keeps an advertising session open while something can be watched, and shows an advertisement on
 * request. MainAdsSessionStarter reacts to new data, expired waits and changes of the provider by
 * the same check. ShowAdsUIService plays the advertisement, has the server confirm it and then
 * asks the starter for the next session. The result is true just when the server has confirmed, so
 * callers can tie a reward to it.
 */
#include "client/meta/ads/AdsServices.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/ads/Installer.h"
#include "client/net/messages/OnNews.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn::ads {

void MainAdsSessionStarter::Initialize() {
    m_listening +=
        m_adsRepository->AdsAvailableByTimer.Subscribe(this, &MainAdsSessionStarter::OnAdsAvailableByTimer);
    m_listening +=
        m_adsProvider->AdsServiceChanged.Subscribe(this, &MainAdsSessionStarter::TryOpenAdsSession);
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_adsRepository);
}

void MainAdsSessionStarter::OnDataReady() {
    m_logger->Debug(AdsLine("MainAdsSessionStarter::OnDataReady"));
    TryOpenAdsSession();
}

void MainAdsSessionStarter::OnAdsAvailableByTimer(AdsType type) {
    m_logger->Debug(AdsLine("MainAdsSessionStarter::OnAdsAvailableByTimer: AdsType: {}", type));
    TryOpenAdsSession();
}

// Can be called at any time and repeatedly, because it compares what is wanted with what is there:
// nothing to watch closes the session, an open one is left alone, otherwise one is opened.
void MainAdsSessionStarter::TryOpenAdsSession() {
    const auto log = [this](std::string_view outcome) {
        m_logger->Debug(AdsLine("MainAdsSessionStarter::TryOpenAdsSession{}", outcome));
    };
    log("");
    if (!m_adsRepository->CanShowAds()) {
        log(" Cant show ads.");
        m_adsProvider->CloseAdsSession();
    } else if (m_adsProvider->HasOpenedAdSession()) {
        log(" Ads session already opened.");
    } else {
        m_adsProvider->OpenAdsSession();
        log(" Ads session opened.");
    }
}

void MainAdsSessionStarter::DisposeInternal() {
    m_adsProvider->CloseAdsSession();
    m_listening.Clear();
}

Task<bool> ShowAdsUIService::ShowAsync(ClientAdsInfo adsInfo, CancellationToken token) {
    if (m.Blocker && m.Blocker->CheckIfActionIsBlockedWithFeedback()) co_return false;
    if (m_isShowing) co_return false;  // the second tap of two
    // The caller's token ends the caller's waiting, while the show itself runs under the service's
    // own token. A screen that closes early therefore does not cancel the confirmation of an
    // advertisement already watched.
    co_return co_await WithCancellation(ShowAndConfirmAsync(adsInfo, Cts.Token()), std::move(token));
}

Task<bool> ShowAdsUIService::ShowAndConfirmAsync(ClientAdsInfo adsInfo, CancellationToken scene) {
    m_isShowing = true;
    // Resets the flag on every way out, exceptions and cancellation included; otherwise one failed
    // show would block all later ones.
    const Subscription end([this] { m_isShowing = false; });
    const HVAdShowResult result = co_await ShowAdvertAsync(scene);
    bool isConfirmed = false;
    if (result.Status == HVAdShowStatus::ContentShow) {
        isConfirmed = co_await TryConfirmAdsShown(adsInfo, scene);
        // TryConfirmAdsShown turns a cancellation into false. This check raises it again, so that
        // no new session is opened for a scene that has ended.
        scene.ThrowIfCancellationRequested();
    } else {
        m.Logger->Error(
            "ShowAdsUIService::ShowAsync: Ads show failed.",
            {{CEParamNameS::Status, result.Status}, {CEParamNameS::ErrorMessage, result.ErrorMessage}});
        // Who has closed it knows why there is no reward.
        if (m.Hints && result.Status != HVAdShowStatus::ContentDismiss)
            m.Hints->ShowHint({.DescriptionText = Localized(LocalizationStringIds::ADS_NOT_AVAILABLE)});
    }
    // The show has used its session up, and the server may send nothing that would open the next one.
    m.SessionStarter->TryOpenAdsSession();
    co_return isConfirmed;
}

/// While an advert covers the game, that stands still. So the limit is for a service that does not answer.
Task<HVAdShowResult> ShowAdsUIService::ShowAdvertAsync(CancellationToken scene) {
    constexpr Seconds kPatience{10}, kLongestFrame{0.1};  // the one after a standstill counts as any other
    // The show is started once here; the loop merely watches it, and the await at the end fetches
    // its result or its exception.
    const Task<HVAdShowResult> show = m.Provider->ShowAdsAsync();
    for (Seconds waited(0); !show.IsDone(); co_await NextFrame(scene)) {
        // A frame adds 0.1 seconds at most, so the limit takes about 100 frames or more. An
        // advertisement that holds the game up for 30 seconds costs 0.1 of the 10.
        waited += std::min(FrameLoop::Current().Delta(FrameClock::Unscaled), kLongestFrame);
        if (waited < kPatience) continue;
        // The unfinished show is not awaited any more. The timeout status leads the caller to the
        // error log and the hint.
        m.Provider->CloseAdsSession();
        co_return HVAdShowResult{HVAdShowStatus::Timeout, "The service does not answer"};
    }
    co_return co_await show;
}

// False stands for a refusal, a cancellation and a failed request alike; the last of these is also
// logged.
Task<bool> ShowAdsUIService::TryConfirmAdsShown(ClientAdsInfo adsInfo, CancellationToken scene) {
    const auto request = New<AdsShownRequest>();
    request->AdsType = adsInfo.Type;
    request->ObjectId = adsInfo.OptionalAdsId;
    try {
        co_return (co_await m.Messages->SendAndReceiveAsync<AdsShownAnswer>(request, scene))->Confirm();
    } catch (const OperationCanceledException&) {
    } catch (...) {
        m.Logger->Exception("ShowAdsUIService::TryConfirmAdsShown: ", std::current_exception());
    }
    co_return false;
}

void UseAds(Container& scene) {
    scene.BindInterfacesAndSelfTo<AdsRepository>();
    scene.BindInterfacesAndSelfTo<ShowAdsUIService>();
    // New configuration goes to the data source and not to AdsRepository, which follows that
    // source and becomes ready anew; this in turn makes the session starter check again.
    net::OnNews(scene, [](AdsUpdateNotification& news, AdsConfigurationDataSource& ads) {
        ads.SetData(news.AdsConfiguration);
    });
    scene.BindInterfacesAndSelfTo<MainAdsSessionStarter>();
}

}  // namespace zarn::ads
