#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/shop/ClientGoods.h"

namespace zarn::offers {

/// The offers that the player can still use. It is ready anew whenever they change.
class IActiveOffersSource : public IAsyncDataSource {
 public:
    using Interfaces = Types<IActiveOffersSource, IAsyncDataSource>;
    using Offers = std::vector<std::shared_ptr<ClientOffer>>;

    /// Once a second while there are offers, for whoever shows their time.
    Event<> OffersTimeChanged;

    // All throw until the source is ready.

    virtual const Offers& CurrentOffers() const = 0;
    /// Null where it is not active.
    std::shared_ptr<ClientOffer> TryGetActiveClientOffer(int offerId) const {
        const auto found = std::ranges::find(CurrentOffers(), offerId, &ClientOffer::Id);
        return found == CurrentOffers().end() ? nullptr : *found;
    }
    bool IsOfferActive(int offerId) const { return TryGetActiveClientOffer(offerId) != nullptr; }

 protected:
    using IAsyncDataSource::IAsyncDataSource;
};

}  // namespace zarn::offers
