#pragma once
#include <optional>
#include <set>

#include "client/meta/offers/OfferBundlesDataSource.h"

namespace zarn {
class AssetCatalogCdnLinkOverrider;
class Container;
class PersistentFeatureToggleRepository;
class TrackableResourcesLoaderProxy;
}  // namespace zarn

namespace zarn::offers {

/// The window in which an offer is shown.
struct OfferWindowModule {
    std::string Template;  // the key of the asset: "Offers/ChestFair"
    std::shared_ptr<const Sprite> Icon;
    void DataParts(DataFields& data);
};

/// How the shop shows one sale of an offer.
struct ShopContentModule {
    std::string Template;  // of a cell: "Goods/Cell"
    ShopGroupType Group{};
    void DataParts(DataFields& data);
};

/// How an offer looks: the asset whose key is the `ClientOfferId`. An offer may be in the shop, have a
/// window, or both.
struct ClientOfferConfig {
    std::optional<offers::OfferWindowModule> OfferWindowModule;
    std::optional<std::vector<ShopContentModule>> ShopContentModules;  // for the sales by position
    void DataParts(DataFields& data);
};

/// Gets the looks of offers, from whichever content host has them. Where that has failed, the offer counts as
/// not there until the next main scene.
class OfferBundlesLoader {
 public:
    struct Needs {
        std::shared_ptr<TrackableResourcesLoaderProxy> Resources;
        std::shared_ptr<AssetCatalogCdnLinkOverrider> Link;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
    };

    explicit OfferBundlesLoader(Needs needs) : m(std::move(needs)) {}

    using Offer = std::shared_ptr<ClientOffer>;

    /// None where the offer cannot be shown; the reason is logged. Testers get a plain window then.
    Task<std::optional<ClientOfferWithVisual>> LoadOfferVisualAsync(Offer offer, CancellationToken token);

 private:
    Task<ClientOfferWithVisual> LoadFromAnyLink(Offer offer, CancellationToken token) const;
    Task<ClientOfferWithVisual> TryLoadOfferVisualData(Offer offer, CancellationToken token) const;
    Task<Live<OfferWindowAbstract>> LoadWindow(Offer offer, std::string key, CancellationToken token) const;
    Task<ClientOfferWithVisual::ShopViews> LoadShopViews(Offer offer, std::vector<ShopContentModule> modules,
                                                         CancellationToken token) const;
    std::optional<ClientOfferWithVisual> TryToGetDebugOffer() const;

    const Needs m;
    std::set<int> m_clientOffersWithError;  // by their ids
};

/// Loads the looks of whatever offers the server tells.
void UseOfferBundles(Container& scene);

}  // namespace zarn::offers
