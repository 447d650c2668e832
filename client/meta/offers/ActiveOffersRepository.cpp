#include "client/meta/offers/ActiveOffersRepository.h"

#include "client/data/shop/OffersData.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/tasks/Timers.h"
#include "shared/protocol/shop/OfferMessages.h"

namespace zarn::offers {

void ActiveOffersRepository::Initialize() {
    SubscribeToAllDataReady([this] { SetCurrentOffers(FilterActiveOffers(m.All->Offers())); }, Cts.Token(),
                            m.All);
    Subscriptions +=
        RunEvery(OFFER_TIMERS_INTERVAL_SECOND, [this] { HandleSecondInterval(); }, FrameClock::Unscaled);
}

const IActiveOffersSource::Offers& ActiveOffersRepository::CurrentOffers() const {
    ThrowIfDataNotReady();
    return m_currentOffers;
}

IActiveOffersSource::Offers ActiveOffersRepository::FilterActiveOffers(const Offers& offers) const {
    Offers active;
    std::ranges::copy_if(
        offers, std::back_inserter(active),
        [now = m.Time->GetDateTimeNow()](const auto& offer) { return offer->NeedToSpawn(now); });
    return active;
}

/// A purchase may be the last that an offer allows. Then nothing else of it can be bought, either.
void ActiveOffersRepository::SetCurrentOffers(Offers offers) {
    m_currentOffers = std::move(offers);
    m_purchases.BeginAnew({Cts.Token()});
    for (const auto& offer : m_currentOffers) {
        for (const auto& goods : offer->ClientGoods)
            m_purchases += goods->PurchaseCountLeft().Changes().Subscribe([this](int) { DropWhatIsOver(); });
    }
    SetDataReady();
}

void ActiveOffersRepository::DropWhatIsOver() {
    Offers active = FilterActiveOffers(m_currentOffers);
    if (active.size() == m_currentOffers.size()) return;
    TaskUtils::HVForgetWithCancelling(SendOffersUpdateRequestAsync());
    SetCurrentOffers(std::move(active));
}

void ActiveOffersRepository::HandleSecondInterval() {
    if (!IsReady() || m_currentOffers.empty()) return;
    DropWhatIsOver();
    OffersTimeChanged.Raise();
}

/// The offers themselves come as news.
Task<> ActiveOffersRepository::SendOffersUpdateRequestAsync() const {
    const auto answer = co_await m.Messages->Ask(New<OffersUpdateRequest>(), Cts.Token());
    MessageHelper::ThrowIfNotConfirmed(*answer);
}

}  // namespace zarn::offers
