/*
 * Sells the gold track of the battle pass in a window of its own. On opening, the layer looks up
 * the good by its id, puts the price on the button and listens for clicks. A press goes through a
 * row of checks and then starts a purchase that may outlast the window. For that reason two
 * lifetimes are kept apart: WhileOpen holds what ends with the window, and Cts what ends with the
 * layer.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/shop/Installer.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/UiTree.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::shop {
namespace {

using Ids = LocalizationStringIds;

class BattlePassBuyPremiumWindowView final : public OrderedWindowAbstract, public PointerClickHandler {
 public:
    // The view just reports the press; closing is left to the layer that subscribes.
    Event<> OnPressBeside;
    Part<CostButtonView> PremiumButton{this, "Buy"};

    void OnPointerClick(const PointerEvent& event) override {
        // Its shade, and not the panel.
        const auto isShade = [this](Vector2 point) { return TopmostAt(point) == &Object(); };
        // Both ends of the click must be on the shade. A drag that starts on the panel and is let
        // go outside it, or the other way round, leaves the window open.
        if (isShade(event.PressPosition) && isShade(event.Position)) OnPressBeside.Raise();
    }
};
const TemplateClass<BattlePassBuyPremiumWindowView> kBattlePassBuyPremiumWindowView;

/// Sells the gold track of the battle pass, and closes whatever comes of it.
class BattlePassBuyPremiumWindowUILayer final : public ViewWindowLayer<BattlePassBuyPremiumWindowView>,
                                                public DisposableWithCts {
 public:
    static constexpr int BUY_PREMIUM_GOOD_ID = Goods::GOLD_PASS_ID;
    // The code shown with the battle pass domain when a press finds no good to sell.
    static constexpr std::uint16_t NOTHING_TO_BUY = 4;
    struct Services {
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<ShopDictionaryDataSource> Goods;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
    };

    BattlePassBuyPremiumWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::BattlePassBuyPremium,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true}),
          m(std::move(services)) {}

 private:
    void OnOpening(BattlePassBuyPremiumWindowView& view) override {
        // Looked up anew at each opening, so a change of the rules is picked up. If nothing is
        // found the button keeps no new price but can still be pressed, and Press then shows an
        // error.
        m_goods = FindGoods();
        if (m_goods) {
            // The same toggle decides which price is shown and whether the player can afford it,
            // so the two cannot disagree.
            const bool isForMoney = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
            view.PremiumButton->SetCost(CostButtonViewUtils::GetCostButtonArgsForGood(
                *m_goods, StorePrices(*m.Billing, *m_goods),
                {.IsForPopup = true,
                 .IsEnough = m.Currencies->IsEnoughCurrency(*m_goods, isForMoney),
                 .IsRealPurchaseEnabled = isForMoney}));
        }
        // Tied to the opening; otherwise a second opening would add a second handler and one press
        // would try to buy twice.
        WhileOpen += view.PremiumButton->OnClick().Subscribe([this] { Press(); });
        WhileOpen += view.OnPressBeside.Subscribe([this] { CloseWindow(); });
    }

    /// Null, with a report, where the rules do not sell it, or show it in the shop.
    std::shared_ptr<ClientGoods> FindGoods() const {
        for (const Ref<Goods>& goods : m.Goods->Goods()) {
            // A visible good with this id is passed over, and the first hidden one wins.
            if (goods->Id == BUY_PREMIUM_GOOD_ID && !goods->Visible)
                return std::make_shared<ClientGoods>(goods);
        }
        // Reports are grouped by this text, which begins with a Cyrillic letter.
        HVLogger::Error("\u0421ould not find good for premium battle pass",
                        {{CEParamNameI::GoodsId, BUY_PREMIUM_GOOD_ID}});
        return nullptr;
    }

    // The order of the checks matters. Who already owns the gold track gets the hint about that
    // even when the good is missing, and not an error.
    void Press() {
        if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
        if (m.Pass->IsGoldBattlePassScale().Value())
            return m.Hints->ShowHint({.DescriptionText = Localized(Ids::BATTLE_PASS_ALREADY_PURCHASED)});
        if (!m_goods) {
            return m.Dialogs->ShowError(Ids::FAILED_TO_MAKE_A_PURCHASE_PLEASE_TRY_AGAIN,
                                        DomainEnum::BATTLEPASS, NOTHING_TO_BUY);
        }
        // The token of this opening goes along so that the purchase can later tell whether this
        // same window is still up.
        TaskUtils::HVForgetWithCancelling(Buy(WhileOpen.Token()));
    }

    /// It goes on when the player closes the window.
    Task<> Buy(CancellationToken showing) {
        // Runs when the coroutine ends, by return, exception or cancellation. If the player closed
        // the window during payment and opened it again, the old token is cancelled, so the new
        // window stays open.
        const Subscription closing([this, showing] {
            if (!showing.IsCancellationRequested()) CloseWindow();
        });
        m.Analytics->SendCustomEvent(AnalyticsEventType::Event_6_BattlePass_In_App_Purchase_Start);
        // The layer's token, and not the window's, so closing the window does not cancel a payment
        // under way. The success event needs a true result; a start event without one means the
        // purchase was not completed.
        if (co_await m.Buying->BuyGoodsAsync(m_goods, Cts.Token()))
            m.Analytics->SendCustomEvent(AnalyticsEventType::Event_7_BattlePass_In_App_Purchase_Success);
    }

    const Services m;
    // Null before the first opening, and after one that found nothing to sell.
    std::shared_ptr<ClientGoods> m_goods;
};

}  // namespace

void UseGoldPassWindow(Container& scene) {
    BindWindow<BattlePassBuyPremiumWindowUILayer>(scene, "Shop/GoldPass");
}

}  // namespace zarn::shop
