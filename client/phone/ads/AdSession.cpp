/*
 * Loads one advertisement of a given format and shows it, turning the device's stream of events
 * into a single result. Open subscribes to the load events and asks for a load. ShowAdAsync builds
 * a handler for the one show, which makes its own subscription, starts the show and waits on flags
 * that OnEvent sets. As the two subscriptions are separate, Close ends the listening for loads
 * without cutting off a show that is running.
 */
#include "client/phone/ads/AdSession.h"

#include "platform/device/Phone.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

IAdService& Ads() { return Phone::Current().Ads(); }

/// Follows one show. The reward and the closing come in either order.
class HVAdMediationAdShowHandler {
 public:
    // With the cheat on, the reward flag starts as true, so closing the advertisement is enough
    // for ContentShow and the grace time is not waited out.
    HVAdMediationAdShowHandler(AdFormat format, bool isCheatRewardOn, const HVPackagesLoggerAdapter& logger)
        : m_format(format), m_logger(logger), m_isAdRewarded(isCheatRewardOn) {}

    Task<HVAdShowResult> ShowAsync() {
        Log("ShowAsync Setup listeners");
        // Subscribed before Show, so that an event raised during that call is not lost. The
        // coroutine holds the subscription until it ends, because Outcome depends on the flags
        // that OnEvent sets.
        const Subscription events =
            Ads().Events().Subscribe([this](const AdEvent& event) { OnEvent(event); });
        Log("ShowAsync Start show Ad");
        Ads().Show(m_format);
        const HVAdShowResult result{co_await Outcome()};
        Log("ShowAsync Ad showed with result = " + result.ToString());
        Log("Close Show handler closed");
        co_return result;
    }

 private:
    Task<HVAdShowStatus> Outcome() {
        co_await WaitUntil([this] { return m_hasFailed || m_isAdClosed; });
        // The grace time runs from the closing, as the reward may come after it. With the closing
        // at second 10 and a grace of 3, a reward at 12 gives ContentShow, while none by 13 gives
        // ContentDismiss.
        const Seconds end = UnscaledTime() + HVAdMediationAdSession::kRewardGrace;
        co_await WaitUntil([&] { return m_hasFailed || m_isAdRewarded || UnscaledTime() >= end; });
        // Failure is tested first and so outweighs a reward, even one preset by the cheat.
        if (m_hasFailed) co_return HVAdShowStatus::Failed;
        if (!m_isAdRewarded) co_return HVAdShowStatus::ContentDismiss;
        co_await WaitActivityChangeEventAndComplete();
        co_return HVAdShowStatus::ContentShow;
    }

    /// The game needs a moment to be in front again.
    Task<> WaitActivityChangeEventAndComplete() {
        Log("WaitActivityChangeEventAndComplete Wait activity changed");
        co_await DelayFrames(2);
        Log("WaitActivityChangeEventAndComplete Result after showing ad");
    }

    void OnEvent(const AdEvent& event) {
        // Events of another format must not move the flags of this show.
        if (event.Format != m_format) return;
        switch (event.Kind) {
            case AdEventKind::Opened:
                return Log("OnAdOpenedEvent Video opened \n adInfo = " + event.Info);
            case AdEventKind::Closed:
                m_isAdClosed = true;
                return Log("OnAdClosedEvent Video closed \n adInfo = " + event.Info);
            case AdEventKind::Rewarded:
                m_isAdRewarded = true;
                return Log(fmt::format("OnAdRewardedEvent Video rewarded \n placement = {} \n adInfo = {}",
                                       event.Placement, event.Info));
            case AdEventKind::ShowFailed:
                m_hasFailed = true;
                Log(fmt::format("OnAdShowFailedEvent Video show failed \n error = {} \n adInfo = {}",
                                event.ErrorCode, event.Info));
                return Log("OnAdShowFailedEvent Result after showing ad error");
            default:
                return;
        }
    }

    void Log(std::string_view line) const { m_logger.Debug(AdsLine("HVAdMediationAdShowHandler::{}", line)); }

    const AdFormat m_format;
    const HVPackagesLoggerAdapter& m_logger;
    // These flags are raised but not lowered again, so a handler serves a single show.
    bool m_isAdRewarded, m_isAdClosed = false, m_hasFailed = false;
};

}  // namespace

bool HVAdMediationAdSession::IsAdLoaded() const { return Ads().IsReady(m_format); }

void HVAdMediationAdSession::Open() {
    m_logger->Debug(AdsLine("HVAdMediationAdSession::Open"));
    if (IsAdLoaded()) return;
    m_logger->Debug(AdsLine("HVAdMediationAdSession::LoadAds"));
    // Listening starts before the load is asked for, so that an early answer still reaches
    // OnLoadEvent.
    m_loading = Ads().Events().Subscribe([this](const AdEvent& event) { OnLoadEvent(event); });
    Ads().Load(m_format);
}

/// A load that failed is not tried again before the next session.
void HVAdMediationAdSession::OnLoadEvent(const AdEvent& event) {
    if (event.Format != m_format) return;
    if (event.Kind == AdEventKind::Ready) {
        m_logger->Debug(
            AdsLine("HVAdMediationAdLoadHandler::OnAdReadyEvent ad loaded. \n adInfo: {}", event.Info));
    } else if (event.Kind == AdEventKind::LoadFailed) {
        m_hasLoadFailed = true;
        m_logger->Debug(
            AdsLine("HVAdMediationAdLoadHandler::OnAdLoadFailedEvent failed. \n Error: {}", event.ErrorCode));
        m_logger->Error(AdsLine("HVAdMediationAdSession OnAdLoadingStatusChanged ad loading failed {}",
                                HVAdLoadingStatus::Failed));
    }
}

Task<HVAdShowResult> HVAdMediationAdSession::ShowAdAsync() {
    // The handler lives in this coroutine's frame and borrows the session's logger, so the session
    // object has to outlive the task, even after Close.
    HVAdMediationAdShowHandler handler(m_format, m_settings->IsCheatRewardOn, *m_logger);
    const HVAdShowResult result = co_await handler.ShowAsync();
    if (result.Status != HVAdShowStatus::ContentShow)
        m_logger->Error(AdsLine("HVAdMediationAdSession ShowAdAsync ad show failed {}", result.Status));
    co_return result;
}

void HVAdMediationAdSession::Close() {
    m_loading.Dispose();
    m_logger->Debug(AdsLine("HVAdMediationAdLoadHandler::Close loader is closed"));
}

}  // namespace zarn
