/*
 * Fills the tile of a good from one ClientGoodsViewData and keeps it current afterwards. Setup
 * writes what is fixed for the good and subscribes to its remaining purchase count, through which
 * UpdateSoldOutState switches the sold-out parts, the count label and the buy button. Time,
 * expiry, newness and advert state are pushed in from outside through the Update methods. Optional
 * parts may be missing from a template, so they are checked before use. A cell that is handed back
 * needs Clear first, which drops the subscription and returns the reward cards to their pool.
 */
#include "client/meta/goods/ClientGoodsView.h"

#include "client/data/shop/ClientGoods.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/gui/widgets/Currencies.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/app/ApplicationUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::goods {
namespace {

using Ids = LocalizationStringIds;
using enum ProductItemTypeEnum;

const TemplateClass<ClientGoodsView> kClientGoodsView;
const TemplateClass<SpawnedRewardsRootView> kSpawnedRewardsRootView;

void ShowIf(const OptionalPart<SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}

/// Hides the label where there is nothing to say.
void Say(const OptionalPart<TextLabel>& label, const std::string& text) {
    if (!label) return;
    label->Object().SetActive(!text.empty());
    label->SetText(text);
}

/// The sign of what kind of thing it is; null for what needs none.
const char* KindIcon(const ClientGoodsViewData& data) {
    // Premium wins over the product's type, and the type wins over the card type: a premium chest
    // gets icon_premium, not icon_chest.
    if (data.IsPremium) return "icon_premium";
    switch (data.ProductItem->Type) {
        case CHEST:
        case UNIVERSAL_REWARD:
            return "icon_chest";
        case SCROLL:
            return "icon_scrolls";
        default:
            break;
    }
    switch (data.RewardItemData.CardType.value_or(CardTypeEnum{})) {
        case CardTypeEnum::UNIT:
            return "icon_army";
        case CardTypeEnum::BUILDING:
            return "icon_building";
        case CardTypeEnum::HERO:
            return "icon_rank";
        default:
            return nullptr;
    }
}

/// What the header says where the template has no wish.
HeaderTextSourceEnum HeaderTextSourceOf(ProductItemTypeEnum type) {
    switch (type) {
        case CURRENCY:
        case CARD:
        case SCROLL:
            return HeaderTextSourceEnum::GoodsAmount;
        case UNIVERSAL_REWARD:
            return HeaderTextSourceEnum::DailyChestName;
        default:
            return HeaderTextSourceEnum::GoodsName;
    }
}

/// How much of it the player has: "12/50"; empty where that is not counted.
std::string OwnedOf(const rewards::RewardItemData& data) {
    // A maximum that is missing or 0 is left out, so 12 without a maximum gives "12".
    if (!data.HasValue) return "";
    return data.HasMaxValue.value_or(0) == 0 ? std::to_string(*data.HasValue)
                                             : fmt::format("{}/{}", *data.HasValue, *data.HasMaxValue);
}

}  // namespace

void SpawnedRewardsRootView::DataParts(DataFields& data) {
    data("ActiveViewsLimit", ActiveViewsLimit);
    data("ExcludesBattlePass", ExcludesBattlePass);
}

void SpawnedRewardsRootView::SetUpProducts(const std::shared_ptr<rewards::CommonRewardsPool>& pool,
                                           const List<Ref<ProductItem>>& items) {
    // Must come before m_pool is replaced, so that the old cards go back to the pool they came
    // from.
    Clear();
    m_pool = pool;
    List<Ref<ProductItem>> shown{Present};
    bool hasMore = false;
    for (const Ref<ProductItem>& item : items) {
        if (ExcludesBattlePass && item->Type == CURRENCY && item->TypeId == Currency::ID_PREMIUM_BATTLE_PASS)
            continue;
        // Asked before adding, so that More appears only when an item is really left over: with a
        // limit of 3, the third item finds 2 shown and is added, while a fourth finds 3 and ends
        // the loop. Skipped battle passes do not get here and so do not count.
        hasMore = ActiveViewsLimit > 0 && shown.Count() == ActiveViewsLimit;
        if (hasMore) break;
        shown.Add(item);
    }
    ShowIf(m_more, hasMore);
    m_cards =
        pool->SpawnRewards(*m_row, shown, rewards::CommonRewardSource::Shop,
                           {rewards::RewardSize::Normal, rewards::CommonRewardFlags::ShowHintOnSingleTap});
    RecalculateLayoutsAround(m_row->Object());
}

void SpawnedRewardsRootView::Clear() {
    // There is no pool before the first SetUpProducts, so an earlier call does nothing.
    if (m_pool) m_pool->DeSpawnRewards(m_cards);
}

void ClientGoodsView::DataParts(DataFields& data) {
    data("Priority", Priority);
    data("HeaderTextSource", m_headerTextSource);
    data("RarityColors", m_rarityColors);
}

void ClientGoodsView::Setup(const ClientGoodsViewData& data,
                            const std::shared_ptr<rewards::CommonRewardsPool>& rewards) {
    ShowHeader(data);
    ShowRarity(data.RewardItemData.Rarity);
    ShowOrigin(data);
    ShowOwned(data);
    ShowPrice(data);
    ShowBadges(data);
    if (m_picture) m_picture->Sprite = data.Picture;
    if (m_rewards) m_rewards->SetUpProducts(rewards, data.Cards);
    const ClientGoods& goods = *data.ClientGoods;
    // A timer needs a real end: a good that is not endless but has a default EndData gets none.
    if (m_timer) m_timer->SetActive(!goods.EndlessByTime && goods.EndData != DateTime());
    // A reused cell may still carry the mark from its former good.
    UpdateExpiredState(false);
    // The callback shares ownership of the good, because data belongs to the caller and may be
    // gone when the count changes. It also holds this, which is why Clear must run before the cell
    // goes away.
    m_purchases = goods.PurchaseCountLeft().Subscribe(
        [this, bought = data.ClientGoods](int) { UpdateSoldOutState(*bought); });
    // In a cell with an ads button this overrides the sold-out parts and the timer set above, so
    // the cell has no advert to offer until UpdateAdsSlot is told Available. Cells without that
    // button are left as they are.
    UpdateAdsSlot(ads::AdsAvailableState::Unavailable);
    RecalculateLayoutsAround(Object());
}

void ClientGoodsView::Clear() {
    m_purchases = Subscription();
    if (m_rewards) m_rewards->Clear();
}

std::string ClientGoodsView::HeaderOf(const ClientGoodsViewData& data) const {
    const ProductItemTypeEnum type = data.ProductItem->Type;
    // The template's choice wins, and without one the product's type decides. GoodsAmount leaves
    // the switch, and its text is put together below from the count and a sign for cards, scrolls
    // or the currency.
    switch (m_headerTextSource.value_or(HeaderTextSourceOf(type))) {
        case HeaderTextSourceEnum::GoodsName:
            return Localized(data.ClientGoods->Name);
        case HeaderTextSourceEnum::DailyChestName:
            return data.RewardItemData.TextTitle;
        case HeaderTextSourceEnum::GoodsAmount:
            break;
    }
    const std::string amount = GUIUtils::AddSpaceBetweenNumberRanks(data.RewardItemData.Count);
    if (type == CARD) return amount + " <sprite name=\"icon_cards\">";
    if (type == SCROLL) return amount + " <sprite name=\"icon_scrolls\">";
    return amount + " " + rewards::CommonRewardsUtils::GetPrefixForCurrency(data.ProductItem->TypeId);
}

void ClientGoodsView::ShowHeader(const ClientGoodsViewData& data) const {
    Say(m_header, HeaderOf(data));
    Say(m_crossedText, GUIUtils::AddSpaceBetweenNumberRanks(data.OldAmount));
    if (m_crossedText) RecalculateLayoutsAround(m_crossedText->Object());
}

void ClientGoodsView::ShowRarity(std::optional<RarityEnum> rarity) const {
    // A missing rarity is looked up as the enum's zero value, so the images get a colour in any
    // case and keep none from a former good.
    const Color color = m_rarityColors.GetColorOrDefault(rarity.value_or(RarityEnum{}));
    for (Image* image : PartsNamed<Image>(*this, "RarityColor")) image->Color = color;
}

void ClientGoodsView::ShowOrigin(const ClientGoodsViewData& data) const {
    const char* kind = KindIcon(data);
    if (m_kind) {
        m_kind->Object().SetActive(kind != nullptr);
        if (kind) m_kind->Sprite = Sprite::Named(kind);
    }
    const FactionEnum faction = data.RewardItemData.Fraction.value_or(FactionEnum::NONE);
    // Without a flag part the header keeps the margins that the template gave it.
    if (!m_flag) return;
    m_flag->Object().SetActive(faction != FactionEnum::NONE);
    m_flag->Sprite = Sprite::Named(faction == FactionEnum::DARK ? "icon_dark" : "icon_light");
    if (!m_header) return;
    const auto marginBeside = [](bool hasIcon) { return hasIcon ? 56.0f : 8.0f; };
    RectTransform& title = RectOf(*m_header);
    // The flag needs room on the left and the kind icon on the right: 56 with an icon, 8 without.
    // The right offset is negative because it has to point inwards, so a flag without a kind icon
    // gives 56 and -8. The vertical offsets are kept.
    title.SetOffsets({marginBeside(faction != FactionEnum::NONE), title.OffsetMin().y},
                     {-marginBeside(kind != nullptr), title.OffsetMax().y});
}

void ClientGoodsView::ShowOwned(const ClientGoodsViewData& data) const {
    const ProductItemTypeEnum type = data.ProductItem->Type;
    // Only cards and scrolls are counted; for other types the text stays empty, which hides the
    // panel.
    const std::string owned = type == CARD || type == SCROLL ? OwnedOf(data.RewardItemData) : "";
    ShowIf(m_ownedPanel, !owned.empty());
    const char* icon = type == CARD ? "icon_cards" : "icon_scrolls";
    if (m_owned) m_owned->SetText(fmt::format("{} <sprite name=\"{}\">", owned, icon));
}

void ClientGoodsView::ShowPrice(const ClientGoodsViewData& data) {
    const bool costsAdvert = GoodsUtils::IsPaidWith(*data.ClientGoods, Currency::ID_ADS);
    if (m_buyButton) m_buyButton->SetActive(!costsAdvert);
    if (m_buyButton && !costsAdvert) {
        m_buyButton->SetUpButton(data.ClientGoods, data.Store, data.PriceLook, data.CostButtonClickAction);
    }
    if (m_adsButton) m_adsButton->SetupButtonAction(data.ClientGoods, data.CostButtonClickAction);
    // Inactive discount views are included, so that one which is shown later has no value from a
    // former good. A good that costs an advert has no price to reduce and gets empty arguments.
    for (DiscountView* discount : Object().GetComponentsInChildren<DiscountView>(Inactive::Include))
        discount->SetDiscount(costsAdvert ? DiscountViewArgs()
                                          : CostButtonViewUtils::GetDiscountArgsForGood(*data.ClientGoods));
    if (!m_hintArea) return;
    // The good and the action are captured as copies, because data need not outlive the call to
    // Setup while a press may come much later.
    m_hintPress = m_hintArea->OnSinglePressEvent.Subscribe(
        [goods = data.ClientGoods, tell = data.HintButtonClickAction] { HVSafeInvoke(tell, goods); });
}

void ClientGoodsView::ShowBadges(const ClientGoodsViewData& data) const {
    const ClientGoods& goods = *data.ClientGoods;
    UpdateIsNewState(data.IsNew);
    ShowIf(m_profitPanel, !data.Profit.empty());
    Say(m_profit, data.Profit);
    ShowIf(m_premiumProfit, data.RewardItemData.UsePremiumProfit);
    ShowIf(m_premiumSoldOut, data.RewardItemData.UsePremiumSoldOutPanel);
    // Here -1 stands for a good without a preset.
    const int preset = goods.SalePreset() ? goods.SalePreset()->Id : -1;
    Say(m_debug,
        data.IsCheatsAvailable ? fmt::format("SalePreset:{} OfferId:{}", preset, goods.OfferId) : "");
}

void ClientGoodsView::UpdateTime(std::string_view timeLeft) const {
    if (m_timer) m_timer->SetTime(timeLeft);
}

void ClientGoodsView::UpdateIsNewState(bool isNew) const { ShowIf(m_newPanel, isNew); }

void ClientGoodsView::UpdateExpiredState(bool isExpired) const { ShowIf(m_expired, isExpired); }

void ClientGoodsView::SetSoldOut(bool isSoldOut) const {
    ShowIf(m_soldOut, isSoldOut);
    ShowIf(m_forSale, !isSoldOut);
}

void ClientGoodsView::UpdateSoldOutState(const ClientGoods& goods) const {
    SetSoldOut(goods.IsSoldOut());
    // Say hides the label for goods without a purchase limit. With 2 of 5 purchases left, the text
    // is given 2 and then 5.
    Say(m_left,
        goods.EndlessPurchaseCount() || goods.MaxPurchaseCount == 0
            ? ""
            : Localized(Ids::LEFT_PURCHASES, goods.PurchaseCountLeft().Value(), goods.MaxPurchaseCount));
    // What is free or costs an advert is called received, not bought.
    const bool isGift = GoodsUtils::IsFree(goods) || GoodsUtils::IsPaidWith(goods, Currency::ID_ADS);
    if (m_soldOutText) m_soldOutText->SetText(Localized(isGift ? Ids::SHOP_RECEIVED : Ids::SHOP_BOUGHT));
    if (!m_buyButton) return;
    // The player learns what he lacks from the window that the button opens.
    const bool isClosed = ApplicationUtils::IsIOS() && GoodsUtils::IsPureRealProduct(goods);
    // Two things lock the button: on iOS a good sold purely for real money, which passes a text
    // with the reason, and being sold out, which passes none. If both hold, the reason is still
    // passed.
    m_buyButton->CostButton().SetButtonInteractive(!isClosed && !goods.IsSoldOut(),
                                                   isClosed ? Ids::REAL_PURCHASES_NOT_AVAILABLE : kNoTextId);
}

void ClientGoodsView::UpdateAdsSlot(ads::AdsAvailableState state) const {
    using enum ads::AdsAvailableState;
    // Without an ads button the purchase count alone rules the sold-out parts.
    if (!m_adsButton) return;
    // Any state but Available shows the sold-out part and locks the button. Unavailable also
    // passes a text with the reason, while UnavailableByTime shows the timer instead.
    SetSoldOut(state != Available);
    m_adsButton->SetButtonInteractive(state == Available,
                                      state == Unavailable ? Ids::ADS_NOT_AVAILABLE : kNoTextId);
    if (m_timer) m_timer->SetActive(state == UnavailableByTime);
}

}  // namespace zarn::goods
