/*
 * Stores the downloaded looks by offer id and announces the shop cells and the window of an id
 * when it first arrives.
 */
#include "client/meta/offers/OfferBundlesDataSource.h"

#include "client/data/shop/OffersData.h"
#include "client/meta/ParamNames.h"

namespace zarn::offers {

void OfferBundlesDataSource::SetOfferVisual(int offerId, ClientOfferWithVisual visual) {
    // A repeated id still replaces the stored looks; only the ready signal and the events are left
    // out.
    const auto [kept, isNew] = m_clientOfferVisuals.insert_or_assign(offerId, visual);
    if (!isNew) return;
    SetDataReady();
    // The map has its own copy of the looks and readiness is set, so a handler may query this
    // source at once.
    if (visual.ShopContentViewDatas) ShopGoodsVisualLoaded.Raise(offerId, *visual.ShopContentViewDatas);
    if (visual.OfferWindow) OfferWindowVisualLoaded.Raise(offerId, visual.OfferWindow);
}

bool OfferBundlesDataSource::HasWindowVisualData(int offerId) const {
    const auto found = m_clientOfferVisuals.find(offerId);
    return found != m_clientOfferVisuals.end() && found->second.OfferWindow;
}

OfferWindowVisualData OfferBundlesDataSource::GetWindowVisualData(
    const std::shared_ptr<ClientOffer>& offer) const {
    // An offer that is known but stands only in the shop, without a window, is refused here too.
    if (!HasWindowVisualData(offer->Id)) {
        throw HVOfferSystemException(
            "OfferBundlesDataSource.GetWindowVisualData::Offer window view in config not found",
            {{CEParamNameI::OfferId, offer->Id}, {CEParamNameS::ClientOfferId, offer->ClientOfferId}});
    }
    const ClientOfferWithVisual& visual = m_clientOfferVisuals.at(offer->Id);
    return {offer, visual.OfferWindow, visual.OfferIcon};
}

std::map<int, OfferBundlesDataSource::ShopViews> OfferBundlesDataSource::AllShopLoadedGoods() const {
    std::map<int, ShopViews> loaded;
    for (const auto& [offerId, visual] : m_clientOfferVisuals) {
        if (visual.ShopContentViewDatas) loaded.emplace(offerId, *visual.ShopContentViewDatas);
    }
    return loaded;
}

}  // namespace zarn::offers
