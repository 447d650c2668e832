#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/shop/ClientGoods.h"
#include "core/tasks/Disposable.h"

namespace zarn {

struct AccountSales;
class SalesDataSource;
class ShopDictionaryDataSource;

HV_EXCEPTION(HVOfferSystemException, HVException, "HVOfferSystemException");

/// What the server offers the player now.
class PersistentOffersDataSource : public IAsyncDataSource {
 public:
    using ClientOffers = std::vector<std::shared_ptr<ClientOffer>>;

    PersistentOffersDataSource() : IAsyncDataSource({.OnPostReset = [this] { m_offers.clear(); }}) {}

    /// Throws until the source is ready.
    const ClientOffers& Offers() const;
    void SetOffers(ClientOffers offers);

 private:
    ClientOffers m_offers;
};

/// Ready once the catalog with the assets of the offers has come.
class PersistentOffersCatalogDataSource : public IAsyncDataSource {
 public:
    PersistentOffersCatalogDataSource() : IAsyncDataSource({.Resettable = false}) {}
};

/// In one run at most one offer opens by itself.
class PersistentShownOfferSessionsRepository {
 public:
    bool OfferHasBeenShown() const { return m_hasBeenShown; }
    void MarkOfferAsForcedShown() { m_hasBeenShown = true; }

 private:
    bool m_hasBeenShown = false;
};

struct DailyOffersData {
    std::vector<std::shared_ptr<ClientGoods>> Dailies;
    DateTime NextUpdateTime;
};

class PersistentDailyOffersModel : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    PersistentDailyOffersModel(std::shared_ptr<SalesDataSource> sales,
                               std::shared_ptr<ShopDictionaryDataSource> goods)
        : m_sales(std::move(sales)), m_goods(std::move(goods)) {}

    void Initialize() override;

    /// Null until the first ones have come.
    IReadOnlyReactiveProperty<std::shared_ptr<const DailyOffersData>>& DailyOffers() const {
        return m_dailyOffers;
    }
    /// Sales that do not fit the shop are logged, and the old offers stay. Throws until the model is ready.
    void UpdateProperties(Ref<AccountSales> accountSales);

 private:
    void SetNewDailyOffersValue(Ref<AccountSales> accountSales);

    const std::shared_ptr<SalesDataSource> m_sales;
    const std::shared_ptr<ShopDictionaryDataSource> m_goods;
    ReactiveProperty<std::shared_ptr<const DailyOffersData>> m_dailyOffers;
};

}  // namespace zarn
