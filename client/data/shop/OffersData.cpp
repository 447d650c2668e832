/*
 * Publishes the offers and the daily sales that the player can be shown. Daily sales come in two
 * ways: from the sales source once it and the shop's goods are ready, and through
 * UpdateProperties. Both go through SetNewDailyOffersValue, which checks the group, builds the
 * client's goods and only then replaces the published value.
 */
#include "client/data/shop/OffersData.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn {
namespace {

void CheckGroup(const List<Ref<ShopGroup>>& groups, int groupId) {
    if (std::ranges::any_of(groups, [groupId](const Ref<ShopGroup>& group) { return group->Id == groupId; }))
        return;
    throw HVException("Can't find shopGroup", {{CEParamNameI::GroupId, groupId}});
}

}  // namespace

auto PersistentOffersDataSource::Offers() const -> const ClientOffers& {
    ThrowIfDataNotReady();
    return m_offers;
}

void PersistentOffersDataSource::SetOffers(ClientOffers offers) {
    m_offers = std::move(offers);
    SetDataReady();
}

void PersistentDailyOffersModel::Initialize() {
    SubscribeToAllDataReady([this] { SetNewDailyOffersValue(m_sales->Sales()); }, Cts.Token(), m_sales,
                            m_goods);
}

void PersistentDailyOffersModel::UpdateProperties(Ref<AccountSales> accountSales) {
    // Stands outside the try of SetNewDailyOffersValue, so a call made too early throws to the
    // caller instead of being logged.
    ThrowIfDataNotReady();
    SetNewDailyOffersValue(std::move(accountSales));
}

void PersistentDailyOffersModel::SetNewDailyOffersValue(Ref<AccountSales> accountSales) {
    try {
        m_sales->SetData(accountSales, false);
        const List<Ref<DailyOffer>>& dailies = accountSales->Dailies;
        // An empty list skips the check and is published as no offers.
        if (!dailies.IsEmpty()) CheckGroup(m_goods->ShopGroups(), dailies[0]->Sale->GroupId);
        const auto data =
            std::make_shared<DailyOffersData>(DailyOffersData{.NextUpdateTime = accountSales->DailyDt});
        for (const Ref<DailyOffer>& daily : dailies)
            data->Dailies.push_back(std::make_shared<ClientGoods>(*daily));
        // Reached only when all goods were built, so a throw leaves the old value whole.
        m_dailyOffers = data;
        SetDataReady();
    } catch (...) {
        HVLogger::Exception("Can't set daily offers", std::current_exception());
    }
}

}  // namespace zarn
