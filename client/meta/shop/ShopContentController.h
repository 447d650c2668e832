/*
 * Declares the controller that owns the scene objects of the open shop. Its state is the map of
 * spawned groups, each with a view, a tab and cells, which updates compare with the repository's
 * content. The animation flag holds those updates back, and other classes can add to a group
 * through GroupSpawned.
 */
#pragma once
#include "client/gui/layers/UILayer.h"
#include "client/meta/goods/ClientGoodsViewSetupHelper.h"
#include "client/meta/shop/ShopContentRepository.h"
#include "client/meta/shop/ShopGeneralView.h"
#include "client/texts/Localizators.h"

namespace zarn {
class IBlockUIService;
class PersistentAccountScrollsRepository;
class PersistentCardsRepository;
class ShopDictionaryDataSource;
}  // namespace zarn

namespace zarn::shop {

class ShopContentClickedController;

/// Keeps the cells of the open shop as its content is: groups and cells come and go, and those of the day
/// count down to the next ones.
class ShopContentController final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<ShopGeneralView> View;
        std::shared_ptr<ClientShopGroupsConfig> Groups;
        std::shared_ptr<ShopDictionaryDataSource> Shop;
        std::shared_ptr<ShopContentRepository> Content;
        std::shared_ptr<ShopNewContentRepository> New;
        std::shared_ptr<DailySalesRepository> Dailies;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<goods::ClientGoodsViewSetupHelper> Cells;
        std::shared_ptr<ShopContentClickedController> Taps;
        std::shared_ptr<PersistentCardsRepository> Cards;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<IBlockUIService> Block;
    };

    explicit ShopContentController(Needs needs) : PlaceController(LocationType::Shop), m(std::move(needs)) {}

    // Subscribe before the shop opens, since groups spawned earlier are not announced again.
    Event<const ShopGroupView&, const ClientShopGroup&> GroupSpawned;

    void Localize() override;

 private:
    using Goods = std::shared_ptr<ClientGoods>;
    // View is the copy in the scene, while Data.View is the template it was copied from. Data
    // keeps what was last shown, so that UpdateCell can tell what has changed.
    struct Cell {
        Live<goods::ClientGoodsView> View;
        ShopGoodsData Data;
    };
    struct ShopGroupData {
        Live<ShopGroupView> View;
        Live<frame::BottomToggleView> Tab;
        std::map<std::string, Cell> GoodsViews;  // by the identifiers of the goods
    };

    void OnOpen() override;
    void OnClose() override;
    void Follow();
    Task<> Animate(CancellationToken token);
    void Update();
    // True if at least one group was removed.
    bool RemoveWhatIsGone();
    // The place counts shown groups only, from 0.
    void UpdateGroup(const ClientShopGroup& group, int place);
    ShopGroupData SpawnShopGroup(const ClientShopGroup& group) const;
    void UpdateCell(ShopGroupData& group, const ShopGoodsData& data, int place);
    void SetupGoodsView(const Cell& cell);
    void ArrangeTabs();
    void ReSetupChangeableGoods(int typeId);
    void ShowTimes() const;
    // Only for cells that cost an advert.
    void ShowAdsSlot(const Cell& cell) const;
    std::string TitleOf(ShopGroupType group) const;
    static void Despawn(const Cell& cell);
    static void Despawn(const ShopGroupData& group);
    Task<> BlockUIWhileUpdatingDailyOffersAsync(CancellationToken token) const;

    const Needs m;
    // Sorted by type; the order on the screen comes from the groups' config.
    std::map<ShopGroupType, ShopGroupData> m_spawnedGroups;
    // Null while no group is shown, and built anew when groups come or go.
    std::unique_ptr<frame::UIButtonDynamicEffector> m_tabs;
    // Set and cleared by Animate alone.
    bool m_isAnimating = false;
};

}  // namespace zarn::shop
