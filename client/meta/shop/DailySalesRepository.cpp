/*
 * Keeps the offers of the day fresh by looking once a second whether they are out of date and
 * asking the server until new ones arrive. The answer does not come back from the request: it
 * arrives as a separate DailyOffersUpdate message that changes the model, and the request waits
 * for the model's pointer to change. Renewal starts only after the first data is ready, and a flag
 * keeps the timer from starting a second loop while one runs.
 */
#include "client/meta/shop/DailySalesRepository.h"

#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/data/shop/OffersData.h"
#include "client/meta/ads/AdsServices.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/tasks/Timers.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/shop/OfferMessages.h"

namespace zarn::shop {

void DailySalesRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Model, m.Packs);
    m.Messages->Subscribe<DailyOffersUpdate>(
        [this](const DailyOffersUpdate& news) {
            if (m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::DailyOffers))
                m.Model->UpdateProperties(news.Sales);
        },
        Cts.Token());
    // The unscaled clock keeps the check going at its pace even when game time is slowed or
    // stopped.
    Subscriptions += RunEvery(Seconds(1), [this] { RenewIfDue(); }, FrameClock::Unscaled);
}

// This refers to the model's own pointer, so copy it before a suspension if the old offers are
// still needed.
const std::shared_ptr<const DailyOffersData>& DailySalesRepository::DailyOffers() const {
    return m.Model->DailyOffers().Value();
}

void DailySalesRepository::OnDataReady() {
    if (!m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::DailyOffers)) return;
    // One free offer that is not sold out is enough, and an empty list gives false. It is set
    // before readiness is announced, so listeners find it up to date.
    m_hasAvailableFreeRewards = std::ranges::any_of(DailyOffers()->Dailies, [](const auto& goods) {
        return !goods->IsSoldOut() && GoodsUtils::IsFree(*goods);
    });
    SetDataReady();
}

// Readiness is tested first, because the offers are dereferenced last. The very moment of
// NextUpdateTime already counts as due.
bool DailySalesRepository::IsDue() const {
    // Who watches one for an offer of the old day still gets that.
    return IsReady() && !m.Adverts->IsShowing() && m.Time->GetDateTimeNow() >= DailyOffers()->NextUpdateTime;
}

void DailySalesRepository::RenewIfDue() {
    // Without the flag a new loop would start at each tick while one is still waiting for its
    // answer.
    if (!m_isRenewing && IsDue()) TaskUtils::HVForgetWithCancelling(RenewAsync());
}

/// Until it succeeds. The server's day may begin a little later than the client's.
Task<> DailySalesRepository::RenewAsync() {
    m_isRenewing = true;
    m_isDailyOffersUpdateInProgress = true;
    // The loop also ends when an advert starts; the timer then begins a new one after it.
    while (IsDue()) {
        try {
            co_await RequestNewOffersAsync();
        } catch (const std::exception&) {
            HVLogger::Exception("DailySalesRepository::RequestNewOffersAsync", std::current_exception());
        }
        // Lowered after the first try, whether that worked or failed, so later tries run without
        // the shop showing an update.
        m_isDailyOffersUpdateInProgress = false;
        // With a timeout of 35 seconds and this pause of 20, a silent server is asked about every
        // 55 seconds. After a success that is no longer due, there is no pause.
        if (IsDue()) co_await Delay(kPause, Cts.Token());
    }
    m_isRenewing = false;
}

Task<> DailySalesRepository::RequestNewOffersAsync() const {
    // A copy, which also keeps the old object alive, so new offers cannot land at the same address
    // and look unchanged.
    const auto before = DailyOffers();
    co_await m.Messages->SendNotMandatoryAsync(New<DailyOffersRequest>(), Cts.Token());
    // The date may jump meanwhile, when the clocks are compared again.
    const FrameLoop& loop = FrameLoop::Current();
    const Seconds end = loop.Now(FrameClock::Game) + kTimeout;
    co_await WaitUntil([&] { return DailyOffers() != before || loop.Now(FrameClock::Game) >= end; },
                       Cts.Token());
    // Either condition may have ended the wait, so look at the offers again: an update in the last
    // frame still counts as success.
    if (DailyOffers() == before)
        throw HVException("DailyOffersRequest was send, but DailyOffers not updated");
}

}  // namespace zarn::shop
