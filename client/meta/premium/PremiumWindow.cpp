/*
 * Shows the window in which premium is bought: three buttons with prices, a row of cards for the
 * parts of premium, and the time left where it is active. On opening, the layer gathers offers and
 * parts, fills the view, and then follows the feature packs to switch between the active and
 * inactive look. The view runs the row, in which the selected card decides the text below. A
 * purchase is handed to the buying service and shows here once the packs change.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/shop/ClientGoods.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/shop/PremiumFeaturePacksService.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/CardScrolls.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/layout/LayoutGroups.h"
#include "client/meta/ParamNames.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/premium/PremiumPanel.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/ShopGroupType.h"

namespace zarn::premium {
namespace {

using GoodsPtr = std::shared_ptr<ClientGoods>;
using rewards::CommonRewardsPool;
using rewards::RewardItemData;

/// Sells premium for so many days.
class PremiumPreviewBuyButtonView final : public UIElement {
 public:
    Part<BuyButtonWithOldPrice> Button{this, "Buy"};

    void SetDays(int days) const { SetLocalizedText(*m_days, LocalizationStringIds::DAYS_2, days); }

 private:
    Part<TextLabel> m_days{this, "Days"};
};
const TemplateClass<PremiumPreviewBuyButtonView> kPremiumPreviewBuyButtonView;

class PremiumPreviewWindowView final : public OrderedWindowAbstract {
 public:
    Part<TimerView> Timer{this, "Timer"};

    // Buttons that are hidden count too, because the buttons may lie in a part of the window that
    // is switched off at the moment.
    std::vector<PremiumPreviewBuyButtonView*> BuyButtons() const {
        return Object().GetComponentsInChildren<PremiumPreviewBuyButtonView>(Inactive::Include);
    }
    void SetPremiumActive(bool isActive) const {
        m_active->SetActive(isActive);
        m_inactive->SetActive(!isActive);
    }

    /// A row without an end, of which the card in the middle is explained below.
    void ConstructFeaturePackCards(std::vector<RewardItemData> packs, CommonRewardsPool& pool);
    void DeSpawnCards(CommonRewardsPool& pool) { pool.DeSpawnRewards(m_cards); }
    /// The same packs in another language.
    void ExplainAnew(std::vector<RewardItemData> packs) {
        m_packs = std::move(packs);
        // The cards stay, and so does the selected index; it fits the new list because the packs
        // are the same in the same order.
        Explain(Scroller<UIElasticScroll>().SelectedIndex());
    }

 private:
    using Elements = std::vector<Live<ElasticScrollElementView>>;

    // Several scrollers sit on the one scroll object, each with its own task; T picks one. The
    // component must be there, as the result is a reference.
    template <class T>
    T& Scroller() const {
        return *Live(m_scroll->Object().GetComponent<T>());
    }
    void OnCreated() override;
    void Explain(int index);
    void FitWidth() const;
    void GlideTo(const ElasticScrollElementView& element) const;

    Part<SceneObject> m_active{this, "Active"}, m_inactive{this, "Inactive"};
    Part<ScrollView> m_scroll{this, "Packs"};
    Part<TextLabel> m_featurePackDescription{this, "About"};
    NotCopied<Elements> m_elements;
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_cards;
    NotCopied<std::vector<RewardItemData>> m_packs;
};
const TemplateClass<PremiumPreviewWindowView> kPremiumPreviewWindowView;

void PremiumPreviewWindowView::OnCreated() {
    OrderedWindowAbstract::OnCreated();
    // From here on the text below follows the selected card, whether the player drags the row or a
    // card is pressed.
    Scroller<UIElasticScroll>().SelectElement.Add(this, &PremiumPreviewWindowView::Explain);
}

// Fills the row and puts its middle card in front. The order counts: cards first, then the width
// that depends on them, then the scrollers that take over the elements, and last the scrolling,
// which needs the finished layout.
void PremiumPreviewWindowView::ConstructFeaturePackCards(std::vector<RewardItemData> packs,
                                                         CommonRewardsPool& pool) {
    // Stored first, since the callback below reads the packs by index and Explain needs them at
    // the first selection.
    m_packs = std::move(packs);
    const Live original = BuiltInResources::Current().LoadTemplate("Premium/Pack");
    UIHelper::UpdateList<ElasticScrollElementView>(
        std::ssize(m_packs), *original, m_elements, m_scroll->Content(),
        [&](int index, ElasticScrollElementView& element) {
            // A press on the card glides the row to the card's own element. The card is remembered
            // so that DeSpawnCards can give it back.
            m_cards.push_back(&pool.SpawnCardForPremiumPreviewWindow(element.GetTransform(), m_packs[index],
                                                                     [this, &element] { GlideTo(element); }));
        });
    // FitWidth and the choice of the middle card both need at least one element.
    if (m_packs.empty()) return;
    FitWidth();
    Scroller<UIEndlessScroll>().SetElements({m_elements.begin(), m_elements.end()});
    auto& elastic = Scroller<UIElasticScroll>();
    elastic.SetElements(m_elements);
    elastic.RecalculateLayout();
    // Five elements give index 2, six give index 3, the right one of the two in the middle.
    ElasticScrollElementView& middle = *m_elements[m_elements.size() / 2];
    UICollectionScroller::ScrollTo(*m_scroll, RectOf(middle),
                                   {.Axis = UICollectionScroller::Axis::Horizontal});
    // As in GlideTo, true says that forced scrolling has ended, so the elastic scroll can settle
    // on the middle card.
    elastic.OnForceScrollingStateChanged(true);
    elastic.SetElementSelectedDragValues(middle);
}

/// So narrow that nobody sees how a card comes back on the other side.
void PremiumPreviewWindowView::FitWidth() const {
    const auto count = static_cast<float>(m_elements.size());
    const float card = RectOf(*m_elements.front()).Size().x;
    const auto& row = *Live(m_scroll->Content().Object().GetComponent<AbstractManualLayoutGroup>());
    const auto spacing = static_cast<float>(row.Spacing);
    // The length of the whole row, less one card for an odd count or two for an even one. With
    // cards of 200 and spacing of 20, five cards give 1080 - 200 = 880, and six give 1300 - 400 =
    // 900.
    const float room = count * card + (count - 1) * spacing - (m_elements.size() % 2 == 1 ? 1 : 2) * card;
    RectTransform& scroll = RectOf(*m_scroll);
    // The width is only cut down; a scroll that is already narrower keeps its size.
    if (scroll.Size().x > room) scroll.SetSize({room, scroll.Size().y});
}

// Passes the state of the glide on to the elastic scroll, so that the two do not pull the row in
// different directions.
void PremiumPreviewWindowView::GlideTo(const ElasticScrollElementView& element) const {
    Scroller<UIMainFastScroller>().ScrollTo(element, [this](bool hasEnded) {
        Scroller<UIElasticScroll>().OnForceScrollingStateChanged(hasEnded);
    });
}

// An index outside the packs leaves the text as it was.
void PremiumPreviewWindowView::Explain(int index) {
    if (index >= 0 && index < std::ssize(m_packs))
        m_featurePackDescription->SetText(m_packs[static_cast<std::size_t>(index)].TextDescription);
}

// Days is both the label on the button and the key for sorting.
struct PremiumOffer {
    GoodsPtr Goods;
    int Days;
};

class PremiumPreviewUiLayer final : public ViewWindowLayer<PremiumPreviewWindowView>,
                                    public DisposableWithCts {
 public:
    static constexpr std::size_t PREMIUM_GOODS_COUNT = 3;
    struct Services {
        std::shared_ptr<ShopDictionaryDataSource> Goods;
        std::shared_ptr<MetaDictionaryDataSource> Types;
        std::shared_ptr<PremiumFeaturePacksService> Parts;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<rewards::RewardItemDataFactory> Data;
        std::shared_ptr<CommonRewardsPool> Cards;
        std::shared_ptr<TimerVisualizer> Timer;
    };

    PremiumPreviewUiLayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::PremiumPreviewWindow,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

 private:
    // The offers come first, and if they fail the cards are not tried. After a failure the window
    // closes and nothing is subscribed, so a half-filled window does not stay open.
    void OnOpening(PremiumPreviewWindowView& view) override {
        if (!TryShow([&] { ShowOffers(view); },
                     "PremiumPreviewBuyButtonsController::Open::Error while getting buttons data for premium "
                     "preview") ||
            !TryShow([&] { view.ConstructFeaturePackCards(Parts(), *m.Cards); },
                     "PremiumPreviewFeaturesController::Open::Error while getting feature packs data for "
                     "premium preview"))
            return CloseWindow();
        // The callback holds a reference to the view, as does the one in ShowState; OnClosing
        // stops the timer for that reason.
        m.Timer->OnTimerEndAction = [&view] { view.SetPremiumActive(false); };
        WhileOpen += SubscribeToAllDataReady([this, &view] { ShowState(view); }, m.Packs);
    }
    void Localize() override {
        // A closed window needs nothing, because opening builds the offers and parts again.
        if (!IsShown()) return;
        WindowView().ExplainAnew(Parts());
        ShowOffers(WindowView());
    }
    void OnClosing(PremiumPreviewWindowView& view) override {
        m.Timer->StopTimer();
        view.DeSpawnCards(*m.Cards);
    }

    // Turns an exception of whatever type into a log entry and false, so that the caller can close
    // the window in good order.
    static bool TryShow(const std::function<void()>& show, std::string_view failure) {
        try {
            show();
            return true;
        } catch (...) {
            HVLogger::Exception(failure, std::current_exception());
            return false;
        }
    }

    void ShowState(const PremiumPreviewWindowView& view) const {
        const bool isActive = m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Premium);
        view.SetPremiumActive(isActive);
        // A timer from an earlier state must not go on writing into the view once premium is off.
        if (!isActive) return m.Timer->StopTimer();
        // Read only after the check above, which tells that the pack is there.
        const int end = m.Packs->FeaturePacks()[FeaturePackEffectEnum::Premium]->ExpireDate;
        m.Timer->UpdateTimeCycle(
            TimeUtils::GetExpireDateFromSeconds(end),
            [&view](const std::string& left) { view.Timer->SetTime(left); }, Cts.Token());
    }

    /// The shortest first.
    std::vector<PremiumOffer> Offers() const {
        std::vector<PremiumOffer> offers;
        for (const Ref<Goods>& goods : m.Goods->Goods()) {
            if (goods->GroupId == static_cast<int>(ShopGroupType::Premium))
                offers.push_back({std::make_shared<ClientGoods>(goods), GetDaysToComplete(*goods)});
        }
        if (offers.size() != PREMIUM_GOODS_COUNT) {
            throw HVException(fmt::format(
                "PremiumPreviewButtonsFillService::GetButtonsDataForPremiumPreview::Premium goods "
                "count is not equal to {}",
                PREMIUM_GOODS_COUNT));
        }
        // Goods found as 90, 7 and 30 days come out as 7, 30, 90. Goods with equal days keep the
        // order of the shop.
        std::ranges::stable_sort(offers, {}, &PremiumOffer::Days);
        return offers;
    }

    // The first product decides; further ones are not looked at. Goods without products are logged
    // and give 0, an unknown pack type gives 0 without a log. Such an offer still counts as one of
    // the three and sorts to the front.
    int GetDaysToComplete(const Goods& goods) const {
        if (!goods.Products || goods.Products->ProductItems.IsEmpty()) {
            HVLogger::Error(
                "PremiumPreviewBuyButtonsController::GetDaysToComplete::Premium product in goods is null",
                {{CEParamNameS::Goods, goods.ToString()}});
            return 0;
        }
        const auto type = m.Types->FeaturePackTypes().GetOr(goods.Products->ProductItems[0]->TypeId, nullptr);
        return type ? type->ExpireDuration : 0;
    }

    void ShowOffers(const PremiumPreviewWindowView& view) {
        const bool isForMoney = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
        const std::vector<PremiumOffer> offers = Offers();
        // Buttons and offers are matched by position, so the first button sells the shortest time.
        // A button too many makes at() throw; an offer too many would get no button.
        for (std::size_t i = 0; PremiumPreviewBuyButtonView * button : view.BuyButtons()) {
            const PremiumOffer& offer = offers.at(i++);
            button->SetDays(offer.Days);
            button->Button->SetUpButton(offer.Goods, StorePrices(*m.Billing, *offer.Goods),
                                        {.IsRealPurchaseEnabled = isForMoney},
                                        [this](const GoodsPtr& goods) { BuyPremium(goods); });
        }
    }

    /// What is paid for comes also where the window has closed meanwhile.
    void BuyPremium(const GoodsPtr& goods) {
        // Cts belongs to the layer and not to one showing of the window, so closing the window
        // does not cancel the purchase.
        TaskUtils::HVForgetWithCancelling(m.Buying->BuyGoodsAsync(goods, Cts.Token()));
    }

    // The order of the packs is that of the cards in the row, and Explain looks up its text by the
    // same index.
    std::vector<RewardItemData> Parts() const {
        std::vector<RewardItemData> parts;
        for (const Ref<FeaturePackType>& pack : m.Parts->GetPremiumFeaturePacks()) {
            parts.push_back(m.Data->GetRewardItemDataBySpecificRewardData(
                {ProductItemTypeEnum::FEATURE_PACK, pack->Id, 1}));
        }
        return parts;
    }

    const Services m;
};

}  // namespace

// The panel's button reaches this window through LocationType::PremiumPreviewWindow, which the
// layer sets in its constructor.
void UsePremiumWindow(Container& scene) { BindWindow<PremiumPreviewUiLayer>(scene, "Premium/Window"); }

}  // namespace zarn::premium
