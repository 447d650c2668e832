#pragma once
#include <map>
#include <optional>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/shop/ClientGoods.h"
#include "client/meta/goods/ClientGoodsView.h"
#include "client/meta/offers/OfferWindowAbstract.h"
#include "shared/protocol/shop/ShopGroupType.h"

// How offers look. All views here are templates, to be copied.

namespace zarn::offers {

/// The cell of one of an offer's sales in the shop.
struct ShopContentViewData {
    Live<goods::ClientGoodsView> View;
    ShopGroupType Group{};
};

/// What was downloaded for an offer.
struct ClientOfferWithVisual {
    using ShopViews = std::vector<ShopContentViewData>;

    /// One for each sale, in their order; absent where the shop does not show the offer.
    std::optional<ShopViews> ShopContentViewDatas;
    Live<OfferWindowAbstract> OfferWindow;  // absent where it has no window
    std::shared_ptr<const Sprite> OfferIcon;
};

struct OfferWindowVisualData {
    std::shared_ptr<zarn::ClientOffer> ClientOffer;
    Live<OfferWindowAbstract> OfferWindow;
    std::shared_ptr<const Sprite> OfferIcon;
};

/// A cell of the shop, of an offer or of the sales of the day.
struct ShopGoodsData {
    Live<goods::ClientGoodsView> View;
    std::shared_ptr<zarn::ClientGoods> ClientGoods;
    ShopGroupType Group{};
    DateTime BeginTime;

    std::string Identifier() const { return ClientGoods->Identifier(); }
    /// Packs stand in the order in which they came, all else in that of the goods.
    bool StandsBefore(const ShopGoodsData& other) const {
        return Group == ShopGroupType::Packs ? BeginTime < other.BeginTime
                                             : ClientGoods->Order < other.ClientGoods->Order;
    }
};

/// Keeps the looks of all offers that came since the scene began. It is ready from the first one on.
class OfferBundlesDataSource final : public IAsyncDataSource {
 public:
    using ShopViews = ClientOfferWithVisual::ShopViews;

    OfferBundlesDataSource() : IAsyncDataSource({.Resettable = false}) {}

    /// With the offer's id.
    Event<int, const ShopViews&> ShopGoodsVisualLoaded;
    Event<int, const Live<OfferWindowAbstract>&> OfferWindowVisualLoaded;

    /// Whoever has heard of an offer is not told when it comes again.
    void SetOfferVisual(int offerId, ClientOfferWithVisual visual);

    bool HasWindowVisualData(int offerId) const;
    /// Throws HVOfferSystemException where there is none.
    OfferWindowVisualData GetWindowVisualData(const std::shared_ptr<ClientOffer>& offer) const;
    /// By the ids of the offers.
    std::map<int, ShopViews> AllShopLoadedGoods() const;

 private:
    std::map<int, ClientOfferWithVisual> m_clientOfferVisuals;
};

}  // namespace zarn::offers
