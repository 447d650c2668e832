/*
 * Fills OfferBundlesDataSource from resources built into the application. Once the offers are
 * ready, LoadAll has LoadLooks build the shop cells of one offer after another and hands them to
 * the source. A configuration needs one module for each sale, in the same order, and LoadLooks
 * throws where a cell or the count does not fit.
 */
#include "client/meta/offers/OfferLooks.h"

#include "client/app/data/shop/OffersData.h"
#include "client/meta/offers/OfferBundlesDataSource.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"

namespace zarn::offers {

void ShopContentModule::DataParts(DataFields& data) {
    data("Template", Template);
    data("Group", Group);
}

void ClientOfferConfig::DataParts(DataFields& data) { data("ShopContentModules", ShopContentModules); }

void OfferLooksLoader::Initialize() {
    // The token ties the subscription to the life of this loader.
    SubscribeToAllDataReady([this] { LoadAll(); }, Cts.Token(), m_offers);
}

void OfferLooksLoader::LoadAll() const {
    for (const std::shared_ptr<ClientOffer>& offer : m_offers->Offers()) {
        // The try stands inside the loop, so an offer that throws is logged and the next ones
        // still get their looks. If LoadLooks throws, SetOfferVisual is not entered and nothing is
        // stored.
        try {
            m_looks->SetOfferVisual(offer->Id, LoadLooks(*offer));
        } catch (...) {
            HVLogger::Exception("OfferLooksLoader.LoadAll::An offer cannot be shown",
                                {{CEParamNameS::ClientOfferId, offer->ClientOfferId}},
                                std::current_exception());
        }
    }
}

ClientOfferWithVisual OfferLooksLoader::LoadLooks(const ClientOffer& offer) {
    BuiltInResources& resources = BuiltInResources::Current();
    const auto config = resources.Load<ClientOfferConfig>("Offers/" + offer.ClientOfferId.Str());
    if (!config) throw HVOfferSystemException("The offer has no configuration");
    ClientOfferWithVisual::ShopViews views;
    for (const ShopContentModule& module : config->ShopContentModules) {
        SceneObject* const cell = resources.LoadTemplate(module.Template);
        // A missing template and a template without the component both give a null view and are
        // reported alike.
        views.push_back({cell ? cell->GetComponent<goods::ClientGoodsView>() : nullptr, module.Group});
        if (views.back().View) continue;
        // The faulty cell is already in the list, so its position is the size less one: for the
        // second cell, 2 - 1 = 1.
        throw HVOfferSystemException(
            "ShopGoodsDataValidator.ValidateViewsExisting::Shop bundle has no ClientGoodsView component",
            {{CEParamNameI::OfferId, offer.Id},
             {CEParamNameS::ClientOfferId, offer.ClientOfferId},
             {CEParamNameI::SalePresetIndex, static_cast<int>(views.size()) - 1}});
    }
    if (views.size() != offer.ClientGoods.size()) {
        throw HVOfferSystemException(
            "ShopGoodsDataValidator.ValidateViewsCount::ClientGoodsView count in shop bundle doesn't match "
            "to salePreset count in offer",
            {{CEParamNameI::OfferId, offer.Id},
             {CEParamNameS::ClientOfferId, offer.ClientOfferId},
             {CEParamNameI::PresetsCount, static_cast<int>(offer.ClientGoods.size())},
             {CEParamNameI::SalePresetViewCount, static_cast<int>(views.size())}});
    }
    return {.ShopContentViewDatas = std::move(views)};
}

}  // namespace zarn::offers
