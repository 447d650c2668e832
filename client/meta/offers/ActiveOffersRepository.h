#pragma once
#include "client/meta/offers/IActiveOffersSource.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"

namespace zarn {
class ITimeSource;
class PersistentOffersDataSource;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::offers {

/// Of the offers that the server has told, those that have not ended and are not sold out. When one of them
/// is over, it goes at once, and the server is asked for new ones.
class ActiveOffersRepository final : public IActiveOffersSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    static constexpr Seconds OFFER_TIMERS_INTERVAL_SECOND{1};
    struct Needs {
        std::shared_ptr<PersistentOffersDataSource> All;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit ActiveOffersRepository(Needs needs)
        : IActiveOffersSource({.Resettable = false}), m(std::move(needs)) {}
    void Initialize() override;

    const Offers& CurrentOffers() const override;

 private:
    Offers FilterActiveOffers(const Offers& offers) const;
    void SetCurrentOffers(Offers offers);
    void DropWhatIsOver();
    void HandleSecondInterval();
    Task<> SendOffersUpdateRequestAsync() const;

    const Needs m;
    Offers m_currentOffers;
    Period m_purchases;  // of their goods
};

}  // namespace zarn::offers
