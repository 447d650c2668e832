#pragma once
#include <map>
#include <set>

#include "client/app/sources/AsyncDataSource.h"
#include "client/meta/offers/OfferBundlesDataSource.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class ClientPrefs;
class ITimeSource;
class PersistentFeaturePacksRepository;
class PersistentFeatureToggleRepository;
}  // namespace zarn

namespace zarn::ads {
class AdsRepository;
}

namespace zarn::offers {
class IActiveOffersSource;
}

namespace zarn::shop {

class DailySalesRepository;
using offers::ShopGoodsData;

/// Remembers on this device which sales the player has seen.
class ShopNewContentRepository final : public IAsyncDataSource, public IInitializable, public IDisposable {
 public:
    static constexpr char SEPARATOR = ',';

    explicit ShopNewContentRepository(std::shared_ptr<ClientPrefs> prefs)
        : IAsyncDataSource({.Resettable = false}), m_prefs(std::move(prefs)) {}
    void Initialize() override;
    void Dispose() override { Save(); }

    /// How many new ones there are.
    IReadOnlyReactiveProperty<int>& NewCount() const { return m_newCount; }
    bool IsNew(int salePresetId) const { return m_new.contains(salePresetId); }

    /// It is new unless the player has seen it.
    void AddNewSalePreset(int salePresetId);
    void MarkAsViewed(int salePresetId);
    void MarkAllAsViewed();
    /// Forgets that it was seen.
    void Remove(int salePresetId);

 private:
    void Load();
    void Save() const;

    const std::shared_ptr<ClientPrefs> m_prefs;
    std::set<int> m_new, m_viewed;
    ReactiveProperty<int> m_newCount;
};

/// What the shop has now: the sales of the offers whose looks are known, and the offers of the day. It is
/// ready anew whenever that changes.
class ShopContentRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    static constexpr const char *ADS_SLOT_TEMPLATE = "shop_item_ads",
                                *SMALL_SLOT_TEMPLATE = "shop_item_small";
    using Group = std::vector<ShopGoodsData>;
    using Groups = std::map<ShopGroupType, Group>;
    struct Needs {
        std::shared_ptr<offers::IActiveOffersSource> Offers;
        std::shared_ptr<offers::OfferBundlesDataSource> Looks;
        std::shared_ptr<ShopNewContentRepository> New;
        std::shared_ptr<DailySalesRepository> Dailies;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit ShopContentRepository(Needs needs)
        : IAsyncDataSource({.Resettable = false}), m(std::move(needs)) {}
    void Initialize() override;

    /// The goods of each group in their order; there are no empty groups.
    const Groups& ShopGoodsByGroup() const { return m_shopGoodsByGroup; }
    Group ShopGoods() const;

 private:
    void Update();
    void AddOffers(Groups& goods) const;
    void MarkNewSales(const Groups& goods) const;
    void AddDailies(Group& dailies) const;
    bool CanGroupBeShown(ShopGroupType group) const;

    const Needs m;
    Groups m_shopGoodsByGroup;
};

}  // namespace zarn::shop
