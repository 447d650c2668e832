#pragma once
#include "client/meta/goods/ClientGoodsView.h"

namespace zarn {
class MainSpritesCollection;
class PersistentCurrencyRepository;
class PersistentFeatureToggleRepository;
}  // namespace zarn

namespace zarn::goods {

struct GoodsMarks {
    /// A sale of the day for premium accounts.
    bool IsPremium = false;
    /// Otherwise its first product decides.
    std::optional<bool> IsNew;
};

/// Makes the cells of things to buy, and fills them.
class ClientGoodsViewSetupHelper {
 public:
    using Goods = std::shared_ptr<ClientGoods>;
    using Action = ClientGoodsViewData::Action;
    struct Needs {
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<IHVBillingService> Store;
        std::shared_ptr<rewards::RewardItemDataFactory> Data;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<TimerVisualizer> Timer;
    };

    explicit ClientGoodsViewSetupHelper(Needs needs) : m(std::move(needs)) {}

    /// "Goods/Cell" and the like.
    ClientGoodsView& InstantiateClientGoodsView(std::string_view templateName, Transform& location) const;

    /// Also for a cell that shows something else.
    void SetupClientGoodsView(ClientGoodsView& view, const Goods& goods, Action onBuy, Action onHint,
                              GoodsMarks marks = {}) const;

    /// Every second, say: shows the time left, or that there is none.
    void UpdateTimeIfNotSoldOutOrMarkAsExpire(const ClientGoodsView& view, const ClientGoods& goods,
                                              DateTime timeNow) const;

 private:
    ClientGoodsViewData CreateClientGoodsViewData(const Goods& goods, GoodsMarks marks) const;

    const Needs m;
};

}  // namespace zarn::goods
