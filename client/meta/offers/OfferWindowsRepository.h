#pragma once
#include "client/meta/offers/OfferBundlesDataSource.h"
#include "client/meta/offers/ShownOffersCachedData.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class Container;
class PersistentShownOfferSessionsRepository;
}  // namespace zarn

namespace zarn::offers {

class IActiveOffersSource;

/// The active offers that have a window, and which of them the player has been shown.
class OfferWindowsRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    using Offer = std::shared_ptr<ClientOffer>;
    struct Needs {
        std::shared_ptr<IActiveOffersSource> Offers;
        std::shared_ptr<OfferBundlesDataSource> Looks;
        std::shared_ptr<ShownOffersCachedData> Shown;
        std::shared_ptr<PersistentShownOfferSessionsRepository> Run;
    };

    explicit OfferWindowsRepository(Needs needs)
        : IAsyncDataSource({.Resettable = false}), m(std::move(needs)) {}
    void Initialize() override;

    std::vector<OfferWindowVisualData> Visuals() const;

    // Both throw until the repository is ready.

    /// For the window that opens by itself: one in each run, and each offer once. Null for none.
    Offer GetFirstUnseenOfferAndMarkAsShown();
    /// For an offer that the player chooses. Throws HVOfferSystemException where it is over.
    Offer GetOfferAndMarkAsShown(int offerId);

 private:
    void FindOffersWithWindows();
    void ForgetOldOffers();
    void MarkAsShown(int offerId);

    const Needs m;
    std::vector<Offer> m_offersWithWindows;
    ShownOffersCachedData::Ids m_shown;
};

/// Opens the first window that the player has not seen, as soon as he is on the main screen and nothing else
/// wants to be shown.
void UseAutomaticOffers(Container& scene);

}  // namespace zarn::offers
