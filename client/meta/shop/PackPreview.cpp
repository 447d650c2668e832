/*
 * Shows what a pack contains and lets the player buy it there. SetDataToGo has to bring the pack
 * first, since the later steps dereference it without a check. Opening then sets the price,
 * discount, gem counter and the watch on the offer, while WriteTexts fills the rewards, split into
 * lines of text and cards borrowed from a shared pool. A press starts a purchase on the layer's
 * token, which goes on if the window is closed meanwhile. The cards have to go back to the pool
 * before new ones are spawned and when the window closes.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/meta/rewards/windows/RewardSlots.h"
#include "client/meta/shop/Installer.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::shop {
namespace {

using Ids = LocalizationStringIds;
using enum ProductItemTypeEnum;
using rewards::CommonRewardData;
using rewards::CommonRewardsPool;

/// Something in the pack that has no card.
class OfferGoodsPreviewWindowTextRewardView final : public UIElement {
 public:
    Part<TextLabel> Name{this, "Name"};
};
const TemplateClass<OfferGoodsPreviewWindowTextRewardView> kTextRewardView;

/// A card, and how many of it the player will have.
class OfferGoodsPreviewWindowRewardView final : public UIElement {
 public:
    Part<RectTransform> Place{this, "Card"};

    // Avatar elements, chests and feature packs hide the panel with the amount, whatever their
    // count is. The texts are written in either case, so a reused row does not keep those of
    // another reward.
    void ShowAmount(const CommonRewardData& reward) const {
        const bool isOneOfAKind = reward.ProductItem->Type == AVATAR_ELEMENT ||
                                  reward.ProductItem->Type == CHEST ||
                                  reward.ProductItem->Type == FEATURE_PACK;
        m_countPanel->SetActive(!isOneOfAKind);
        // The namespace is needed: inside this method the bare name would find the member itself
        // and hide the free function.
        rewards::ShowAmount(*m_count, reward);
        m_hint->SetText(reward.GetHint());
        m_canUpgrade->SetActive(reward.CanUpgrade());
    }

 private:
    Part<SceneObject> m_countPanel{this, "Amount"}, m_canUpgrade{this, "CanUpgrade"};
    Part<TextLabel> m_count{this, "Count"}, m_hint{this, "Hint"};
};
const TemplateClass<OfferGoodsPreviewWindowRewardView> kRewardView;

class OfferGoodsPreviewWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Header{this, "Title"};
    Part<BuyButtonWithOldPrice> BuyButton{this, "Buy"};
    Part<DiscountView> Discount{this, "Discount"};
    Part<zarn::CurrencyView> CurrencyView{this, "Gems"};

    // Adds to m_cards, so ClearRewards must come before a second call. The order within each kind
    // is kept: card A, text B, card C become texts {B} and cards {A, C}.
    void SpawnRewards(const std::vector<CommonRewardData>& all, CommonRewardsPool& pool) {
        std::vector<CommonRewardData> texts, cards;
        for (const CommonRewardData& reward : all) {
            const bool isText = reward.RewardItemData.VisualizeMethod == rewards::RewardVisualizeMethod::Text;
            (isText ? texts : cards).push_back(reward);
        }
        FillRow("Shop/PackText", texts, m_texts, *m_textRoot,
                [](const CommonRewardData& reward, OfferGoodsPreviewWindowTextRewardView& row) {
                    row.Name->SetText(reward.RewardItemData.TextDescription);
                });
        FillRow("Shop/PackCard", cards, m_rows, m_scroll->Row(),
                [&](const CommonRewardData& reward, OfferGoodsPreviewWindowRewardView& row) {
                    row.ShowAmount(reward);
                    // The card is remembered so that it can be handed back later. The pointer to
                    // the reward data leads into a vector local to this method, so it is good only
                    // during this call.
                    m_cards.push_back(&pool.SpawnRewardScaledByParent(
                        *row.Place, reward.ProductItem, rewards::CommonRewardSource::Shop,
                        {rewards::RewardSize::VeryBig, rewards::CommonRewardFlags::ShowHintOnSingleTap |
                                                           rewards::CommonRewardFlags::ShowCurrencyPrefix},
                        &reward.RewardItemData));
                });
        // Has to follow the filling of the rows, as it depends on which rewards do not fit in
        // view.
        m_scroll->PrepareIfHasHiddenRewards();
        RecalculateLayoutsAround(m_textRoot->Object());
    }
    // The pool is passed in because the view does not own it. Use the same one that spawned the
    // cards.
    void ClearRewards(CommonRewardsPool& pool) { pool.DeSpawnRewards(m_cards); }

 private:
    Part<UnseenRewardsCountView> m_scroll{this, "Rewards"};
    Part<RectTransform> m_textRoot{this, "Texts"};
    NotCopied<std::vector<Live<OfferGoodsPreviewWindowTextRewardView>>> m_texts;
    NotCopied<std::vector<Live<OfferGoodsPreviewWindowRewardView>>> m_rows;
    NotCopied<std::vector<Live<rewards::UIMainCommonRewardView>>> m_cards;
};
const TemplateClass<OfferGoodsPreviewWindowView> kWindowView;

/// What a pack contains. It closes when the pack is bought, or its offer ends.
class OfferGoodsPreviewUILayer final : public ViewWindowLayer<OfferGoodsPreviewWindowView>,
                                       public DisposableWithCts {
 public:
    struct Services {
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> Rewards;
        std::shared_ptr<CommonRewardsPool> Cards;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<ITimeSource> Time;
        // May be absent. The window then still shows and sells the pack, but does not follow its
        // offer.
        Optional<offers::IActiveOffersSource> Offers;
    };

    OfferGoodsPreviewUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::OfferGoodsPreview,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

    // The pack is assigned last, so when the data is null or of another type the exception leaves
    // the former pack in place.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        if (!data) throw HVOfferSystemException("OfferGoodsPreviewUILayer::SetDataToGo::IDataToGo is null");
        // The pointer form of the cast gives null for another type, which allows an error that
        // names what came instead.
        const auto* pack = dynamic_cast<const OfferGoodsPreviewDataToGo*>(data.get());
        if (!pack) {
            // Applied to a reference, typeid names the real class of the object; applied to the
            // pointer it would name just the pointer type.
            const IDataToGo& other = *data;
            throw HVOfferSystemException(fmt::format("{0}::{1}::Inconsistent {2} type: {3}",
                                                     "OfferGoodsPreviewUILayer", "SetDataToGo", "IDataToGo",
                                                     typeid(other).name()));
        }
        m_pack = pack->ClientGoods;
    }

 private:
    void OnOpening(OfferGoodsPreviewWindowView& view) override {
        // One toggle drives three things: the price on the button, whether the player has enough,
        // and whether gems are shown. Reading it once keeps them consistent during an opening.
        const bool isForMoney = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
        view.BuyButton->SetUpButton(m_pack, StorePrices(*m.Billing, *m_pack),
                                    {.IsEnough = m.Currencies->IsEnoughCurrency(*m_pack, isForMoney),
                                     .IsRealPurchaseEnabled = isForMoney,
                                     .EnableShopBehavior = true},
                                    [this](const auto&) { TaskUtils::HVForgetWithCancelling(Buy()); });
        view.Discount->SetDiscount(CostButtonViewUtils::GetDiscountArgsForGood(*m_pack));
        // The gem balance is shown when real purchases are off.
        ShowGems(view, !isForMoney);
        FollowOffer();
    }
    void WriteTexts(OfferGoodsPreviewWindowView& view) override {
        view.Header->SetText(Localized(m_pack->Name));
        // Hands back the cards of an earlier call first, so writing the texts again while the
        // window is open does not double them.
        view.ClearRewards(*m.Cards);
        view.SpawnRewards(m.Rewards->FillCommonRewardsData(m_pack->Products->ProductItems,
                                                           rewards::NoneVisualizationFilter()),
                          *m.Cards);
    }
    // The cards are on loan from a pool shared with others, so they must not stay with a closed
    // window.
    void OnClosing(OfferGoodsPreviewWindowView& view) override { view.ClearRewards(*m.Cards); }

    void ShowGems(const OfferGoodsPreviewWindowView& view, bool isShown) {
        view.CurrencyView->SetActive(isShown);
        // The handler holds a reference to the view, so it must end with the opening. It also runs
        // while the counter is hidden, which keeps the number current.
        WhileOpen += m.Currencies->HardCurrency().Subscribe(
            [&view](int amount) { view.CurrencyView->SetValue(amount); });
        WhileOpen += view.CurrencyView->OnButtonSinglePress.Subscribe([this] {
            m.Hints->ShowHint({.TitleText = Localized(Ids::HINT_CRYSTALS),
                               .DescriptionText = Localized(Ids::SPECIAL_CURRENCY)});
        });
    }

    void FollowOffer() {
        // Without a source, or for a pack that belongs to no offer, there is nothing to follow,
        // and the window closes by purchase or by the player.
        if (!m.Offers || m_pack->OfferId == ClientGoods::kNoOffer) return;
        // Covers an offer that has gone from the list once the source has its data. The handler
        // below covers one whose time is over, even if it is still listed.
        WhileOpen += SubscribeToAllDataReady(
            [this] {
                if (!m.Offers->IsOfferActive(m_pack->OfferId)) CloseWindow();
            },
            static_cast<const std::shared_ptr<offers::IActiveOffersSource>&>(m.Offers));
        WhileOpen += m.Offers->OffersTimeChanged.Subscribe([this] {
            // Expiry is looked at when the source reports a change of times, not by a timer here,
            // so passing the end does not close the window by itself.
            if (m_pack->IsExpired(m.Time->GetDateTimeNow())) CloseWindow();
        });
    }

    /// The window is the question, so it closes whatever comes of it; unless the player has opened another.
    Task<> Buy() {
        // A copy, because SetDataToGo may replace m_pack during the payment. If pack A is being
        // bought and the player has moved on to pack B, the pointers differ and B stays open.
        const auto pack = m_pack;
        const auto close = [this, &pack] {
            if (IsShown() && m_pack == pack) CloseWindow();
        };
        try {
            // Runs on the layer's token, so closing the window does not cancel the purchase. The
            // result is not needed, as both outcomes close the window.
            co_await m.Buying->BuyGoodsAsync(pack, Cts.Token(), goods::BuyGoodsInitiator::OFFER);
        } catch (...) {
            close();
            throw;
        }
        close();
    }

    const Services m;
    // Shared with whoever opened the window, and replaced with each successful SetDataToGo.
    std::shared_ptr<ClientGoods> m_pack;
};

}  // namespace

void UsePackPreview(Container& scene) { BindWindow<OfferGoodsPreviewUILayer>(scene, "Shop/PackPreview"); }

}  // namespace zarn::shop
