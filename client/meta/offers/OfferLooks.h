#pragma once
#include <string>
#include <vector>

#include "client/app/data/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/shop/ShopGroupType.h"

namespace zarn {
class ClientOffer;
class DataFields;
class PersistentOffersDataSource;
}  // namespace zarn

namespace zarn::offers {

class OfferBundlesDataSource;
struct ClientOfferWithVisual;

/// How the shop shows one sale of an offer.
struct ShopContentModule {
    std::string Template;  // of a cell: "Goods/Cell"
    ShopGroupType Group{};
    void DataParts(DataFields& data);
};

/// How an offer looks: the resource "Offers/" with its `ClientOfferId`.
struct ClientOfferConfig {
    std::vector<ShopContentModule> ShopContentModules;  // for the sales by position
    void DataParts(DataFields& data);
};

/// Finds the looks of the offers that come with the application. An offer without any is logged, and the
/// player does not see it.
class OfferLooksLoader final : public IInitializable, public DisposableWithCts {
 public:
    OfferLooksLoader(std::shared_ptr<PersistentOffersDataSource> offers,
                     std::shared_ptr<OfferBundlesDataSource> looks)
        : m_offers(std::move(offers)), m_looks(std::move(looks)) {}
    void Initialize() override;

 private:
    void LoadAll() const;
    static ClientOfferWithVisual LoadLooks(const ClientOffer& offer);

    const std::shared_ptr<PersistentOffersDataSource> m_offers;
    const std::shared_ptr<OfferBundlesDataSource> m_looks;
};

}  // namespace zarn::offers
