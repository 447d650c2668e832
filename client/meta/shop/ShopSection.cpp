/*
 * Leads the player from the main screen into the shop and binds the shop's objects. The button
 * follows the repositories to show what is new or free, and a tap on it checks the content before
 * it asks for the shop's location. Once the section is open, the tab in view is turned into the
 * group that is recorded as the sub-location.
 */
#include "client/app/config/ClientPrefs.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ads/AdsRepository.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/frame/buttons/AbstractMetaButtonController.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"
#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/meta/shop/DailySalesRepository.h"
#include "client/meta/shop/Installer.h"
#include "client/meta/shop/ShopContentClickedController.h"
#include "client/meta/shop/ShopContentController.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeSource.h"

namespace zarn::shop {
namespace {

using Ids = LocalizationStringIds;

/// The place where the player buys things. ShopContentController fills it.
class ShopSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    struct Needs {
        std::shared_ptr<ShopGeneralView> View;
        std::shared_ptr<ShopContentRepository> Content;
        std::shared_ptr<ClientShopGroupsConfig> Groups;
    };

    ShopSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::Shop,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::Shop}),
          m(std::move(needs)) {}

 private:
    void OpenInternal() override {
        m.View->Show();
        WhileOpen += m.View->TabsChecker->TriggeredSceneObjectIndex().Subscribe(
            [this](int index) { OnSelectedTabChange(index); });
    }
    void CloseInternal() override { m.View->Hide(); }

    // The index counts only groups that have goods, in the order of the settings. With groups A, B
    // and C, where B is empty, index 1 passes A and becomes 0, skips B and stops at C.
    void OnSelectedTabChange(int index) {
        for (const ClientShopGroup& group : m.Groups->Groups) {
            // The test for goods must stand first: its short circuit keeps an empty group from
            // using up a step of the index.
            if (!m.Content->ShopGoodsByGroup().contains(group.Type) || index-- > 0) continue;
            SubLocationDatas = std::make_shared<const std::map<std::string, int>>(
                std::map<std::string, int>{{EnumText(group.Type), std::to_underlying(group.Type)}});
            return;
        }
        // Reached when fewer groups have goods than the index asks for. Clearing the data keeps
        // the group of an earlier tab from being reported.
        SubLocationDatas = nullptr;
    }

    const Needs m;
};

/// The button on the main screen that leads to the shop, if there is anything in it.
class ShopMetaButtonController final : public frame::AbstractMetaButtonController {
 public:
    // The code shown in the error dialog, both when the content is not ready and when it is empty;
    // the log tells the two apart.
    static constexpr std::uint16_t SHOP_ITEMS_NOT_LOADED = 1;
    struct Needs {
        std::shared_ptr<main_screen::UIMainDefaultBottomBar> Bar;
        std::shared_ptr<ShopContentRepository> Content;
        std::shared_ptr<ShopNewContentRepository> New;
        std::shared_ptr<DailySalesRepository> Dailies;
        std::shared_ptr<ads::AdsRepository> Ads;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit ShopMetaButtonController(Needs needs) : m(std::move(needs)) {}

 private:
    void OnOpen() override {
        // The flag is set on the first opening and not reset, so later openings return here and do
        // not subscribe a second time.
        if (std::exchange(m_isFollowing, true)) return;
        Button().SetNotify(false);
        Subscriptions +=
            Button().OnCenterButtonClick.Subscribe([this](LocationType) { TryOpenShopWithValidation(); });
        Subscriptions += SubscribeToAllDataReady([this] { UpdateShopButtonVisual(); }, m.New, m.Packs);
        Subscriptions +=
            SubscribeToAllDataReady([this] { UpdateAvailableFreeRewards(); }, m.Dailies, m.Ads, m.Packs);
        // The count can change at other times than the readiness above, so it is followed by
        // itself. This call may also come before the packs are ready.
        Subscriptions += m.New->NewCount().Subscribe([this](int) { UpdateShopButtonVisual(); });
        Subscriptions += m.Factions->SelectedFaction().Subscribe(
            [this](FactionEnum faction) { Button().SetFactionSprite(faction); });
    }

 private:
    frame::UIMainShopButton& Button() const { return *m.Bar->ShopButton; }

    void UpdateShopButtonVisual() const {
        // Needed for the subscription to the count, which does not wait for the packs. Nothing is
        // lost by returning, as the subscription to New and Packs calls this again once both are
        // ready.
        if (!m.Packs->IsReady()) return;
        const bool hasShop = m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Shop);
        Button().SetActiveVisual(hasShop);
        Button().SetButtonInteractive(hasShop, Ids::SHOP_NOT_AVAILABLE_HINT);
        Button().SetNotifyNew(hasShop && m.New->NewCount().Value() > 0);
    }
    // Has no check of readiness of its own: it is called only from the subscription that waits for
    // Dailies, Ads and Packs. A new caller would have to make sure of that first.
    void UpdateAvailableFreeRewards() const {
        const bool hasFree =
            m.Ads->GetAdsAvailableState(AdsType::DAILY_CHEST) == ads::AdsAvailableState::Available ||
            m.Dailies->HasAvailableFreeRewards().Value();
        // Depends on the pack for daily offers, while the button itself and its plate for news
        // depend on the pack for the shop.
        Button().SetNotifyFree(hasFree && m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::DailyOffers));
    }

    void TryOpenShopWithValidation() const {
        if (IsValidDataForOpenShop()) return m.Screens->GoTo({LocationType::Shop});
        m.Dialogs->ShowError(Ids::FAILED_TO_OPEN_SHOP, DomainEnum::SHOP, SHOP_ITEMS_NOT_LOADED);
    }
    // Writes at most one log entry, for the first reason that applies. A shop with nothing but
    // daily offers is logged as an error too, yet the result is still true and the shop opens.
    bool IsValidDataForOpenShop() const {
        const auto& goods = m.Content->ShopGoodsByGroup();
        if (!m.Content->IsReady()) {
            HVLogger::Error("OpenShopUIService::TryOpenShopWithValidation:: Shop data is not ready",
                            {{CEParamNameS::Class, "IShopContentRepository"}});
        } else if (goods.empty()) {
            HVLogger::Error("OpenShopUIService::TryOpenShopWithValidation:: Shop repository is empty");
        } else if (goods.size() == 1 && goods.contains(ShopGroupType::DailyOffers)) {
            HVLogger::Error(
                "OpenShopUIService::TryOpenShopWithValidation:: Shop repository have only daily offers");
        }
        // Both parts are needed: goods from an earlier update could still be there while the
        // content is not ready, and ready content can be empty.
        return m.Content->IsReady() && !goods.empty();
    }

    const Needs m;
    bool m_isFollowing = false;
};

}  // namespace

// Binds only the shop's own classes. The bottom bar, the adverts, the offers, the feature packs
// and the other things named in their Needs have to come from the container as well, so the caller
// must provide them.
void UseShop(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<ShopGeneralView>(scene, "Shop/Screen", context.BottomLayerRoot);
    BindSettings<ClientShopGroupsConfig>(scene);
    scene.BindInterfacesAndSelfTo<ShopNewContentRepository>();
    scene.BindInterfacesAndSelfTo<DailySalesRepository>();
    scene.BindInterfacesAndSelfTo<ShopContentRepository>();
    scene.BindInterfacesAndSelfTo<ShopContentClickedController>();
    scene.BindInterfacesAndSelfTo<ShopContentController>();
    // Bound by its interfaces alone, so other classes cannot ask the container for the controller
    // by its own type.
    scene.BindInterfacesTo<ShopMetaButtonController>();
    // NonLazy has the section made without waiting for someone to ask for it, so that the shop's
    // location has its layer.
    scene.Bind<ShopSectionUILayer>().NonLazy();
}

}  // namespace zarn::shop
