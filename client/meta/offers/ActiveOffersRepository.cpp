#include "client/meta/offers/ActiveOffersRepository.h"

#include "client/app/data/shop/OffersData.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/tasks/Timers.h"
#include "shared/protocol/shop/OfferMessages.h"

namespace zarn::offers {

void ActiveOffersRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            m_currentOffers = FilterActiveOffers(m.All->Offers());
            SetDataReady();
        },
        Cts.Token(), m.All);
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

void ActiveOffersRepository::HandleSecondInterval() {
    if (!IsReady() || m_currentOffers.empty()) return;
    if (Offers active = FilterActiveOffers(m_currentOffers); active.size() != m_currentOffers.size()) {
        m_currentOffers = std::move(active);
        TaskUtils::HVForgetWithCancelling(SendOffersUpdateRequestAsync());
        SetDataReady();
    }
    OffersTimeChanged.Raise();
}

/// The offers themselves come as news.
Task<> ActiveOffersRepository::SendOffersUpdateRequestAsync() const {
    const auto answer = co_await m.Messages->Ask(New<OffersUpdateRequest>(), Cts.Token());
    MessageHelper::ThrowIfNotConfirmed(*answer);
}

}  // namespace zarn::offers
