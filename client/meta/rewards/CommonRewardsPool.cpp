/*
 * Builds reward cards and fills them with what they show and what a press on them does. For a
 * product item, the data source describes it, the director lays out the panels that the
 * description calls for, and FillCommonRewardView() writes the contents; the Setup methods do the
 * same to cards that exist already. Cards for entities, the premium preview and leagues are not
 * product items, so they set their parts themselves. Spawned cards come back as references, and
 * DeSpawnRewards() takes a list of them back.
 */
#include "client/meta/rewards/CommonRewardsPool.h"

#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/texts/Localization.h"
#include "platform/values/Letters.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::rewards {
namespace {

using namespace CommonRewardsUtils;
using LockView = UIMainCommonRewardLockView;

constexpr const char* ITEM_NAME_PREFIX = "item_";

// An index past the end falls back to the first sprite: of three sprites, index 2 gives the last
// and index 3 the first. The index must not be negative. The result refers into data, which has to
// outlive its use.
const SpritePtr& ChooseSprite(const RewardItemData& data, int spriteIndex) {
    if (data.SpriteList.empty()) return data.Sprite;
    return data.SpriteList[spriteIndex < std::ssize(data.SpriteList) ? spriteIndex : 0];
}

// Has to be given the same data that later fills the card, so that the icon's panel and the icon
// agree in shape.
CardPanels EverydayPanels(const RewardItemData& data) {
    return {.FullIcon = data.IsRectangularIcon, .Currency = true, .Multiplier = true};
}

// Ribbon and multiplier are set even where the item has none, so that a card set up again for
// another item does not keep those of the one before.
void FillRewardView(UIMainCommonRewardView& card, const ProductItem& item, const RewardItemData& data,
                    const SpritePtr& sprite) {
    card.SetRewardIcon(sprite, data.IsRectangularIcon || IsEquipmentOrBattlePass(item));
    card.SetRewardRarityAndAlignment(data.Rarity, data.Alignment);
    card.SetIconPanel(data.IsRequiresFillingRewardWindow);
    card.SetRibbon(data.IsNew);
    card.SetMultiplier(data.FeatureEffectValue, data.FeatureEffectMultiplierColor,
                       data.FeatureEffectValue.has_value());
    if (item.Type == ProductItemTypeEnum::AVATAR_ELEMENT) card.SetForAvatarElement(data.IsAvatarImage);
}

}  // namespace

// The data is fetched once and serves both the layout and the contents.
UIMainCommonRewardView& CommonRewardsPool::SpawnReward(Transform& parent, const Item& item,
                                                       CommonRewardSource source, CardLook look) {
    const RewardItemData data = m.Data->GetRewardDataByProductItem(item);
    Card& card = m.Director->BuildDefaultCard(parent, look, EverydayPanels(data));
    FillCommonRewardView(card, item, data, source, look.Flags);
    return card;
}

// The cards come in the order of the items, and an empty list gives an empty vector.
std::vector<Live<UIMainCommonRewardView>> CommonRewardsPool::SpawnRewards(Transform& parent,
                                                                          const List<Item>& items,
                                                                          CommonRewardSource source,
                                                                          CardLook look) {
    std::vector<Live<Card>> cards;
    for (const Item& item : items) cards.push_back(&SpawnReward(parent, item, source, look));
    return cards;
}

UIMainCommonRewardView& CommonRewardsPool::SpawnRewardScaledByParent(Transform& parent, const Item& item,
                                                                     CommonRewardSource source, CardLook look,
                                                                     const RewardItemData* data,
                                                                     int spriteIndex) {
    // Without data, the method looks it up and calls itself once more with a pointer to the local
    // copy. That is enough, since the data is read only during the call: the press handlers keep
    // the item and the source, not the data.
    if (!data) {
        const RewardItemData found = m.Data->GetRewardDataByProductItem(item);
        return SpawnRewardScaledByParent(parent, item, source, look, &found, spriteIndex);
    }
    // Battle pass currency and bonuses fill the card with their icon and get no currency panel.
    // Unlike on everyday cards, only a feature pack has a multiplier panel.
    const bool isBattlePass = IsBattlePassCurrencyOrBonus(*item);
    Card& card =
        m.Director->BuildDefaultCard(parent, look,
                                     {.FullIcon = data->IsRectangularIcon || isBattlePass,
                                      .Currency = !isBattlePass,
                                      .Multiplier = item->Type == ProductItemTypeEnum::FEATURE_PACK});
    FillCommonRewardView(card, item, *data, source, look.Flags, spriteIndex);
    card.ResizeByParent();
    return card;
}

UIMainCommonRewardView& CommonRewardsPool::SpawnRewardWithFullIcon(Transform& parent, const Item& item,
                                                                   CommonRewardSource source, CardLook look,
                                                                   CardPanels panels) {
    // Overrides whatever the caller chose for the icon; the other panels stay as they were passed.
    panels.FullIcon = true;
    Card& card = m.Director->BuildDefaultCard(parent, look, panels);
    FillCommonRewardView(card, item, m.Data->GetRewardDataByProductItem(item), source, look.Flags);
    return card;
}

UIMainCommonRewardView& CommonRewardsPool::SpawnEntityCard(Transform& parent, SpritePtr sprite, bool isLocked,
                                                           std::string_view text, RichHintData hint,
                                                           std::optional<RarityEnum> rarity) {
    // The rarity decides the look: with one, the card has its rarity background and no currency
    // panel; without one, it gets the currency panel and the army feature background.
    Card& card = m.Director->BuildDefaultCard(parent, {.Flags = CommonRewardFlags::StateComponents},
                                              {.FullIcon = true, .Currency = !rarity});
    card.SetRewardIcon(std::move(sprite));
    card.SetShadeActive(isLocked, false);
    card.SetLock(isLocked, LockView::LockType::Silver, LockView::LockPositionType::Right);
    if (rarity) {
        card.SetRewardRarityAndAlignment(rarity, CountAlignment::Center);
    } else {
        card.SetArmyFeatureCardBackground();
    }
    card.SetCount(text);
    // The hint is moved into the handler, so it lives as long as the handler does. The pool itself
    // is held only by pointer and has to outlive the card's presses.
    OnPress(card, [this, hint = std::move(hint)] { m.Hints->ShowHint(hint); });
    return card;
}

UIMainCommonRewardView& CommonRewardsPool::SpawnCardForPremiumPreviewWindow(
    Transform& parent, const RewardItemData& data, std::function<void()> onIconPressed) {
    Card& card = m.Director->BuildDefaultCard(parent, {}, {.FullIcon = true, .Multiplier = true});
    // Takes the single sprite, without regard to SpriteList.
    card.SetRewardIcon(data.Sprite);
    card.SetRewardRarityAndAlignment(data.Rarity, CountAlignment::Center);
    card.SetMultiplier(data.FeatureEffectValue, data.FeatureEffectMultiplierColor,
                       data.FeatureEffectValue.has_value());
    OnPress(card, std::move(onIconPressed));
    card.SetZeroPosition();
    card.ResizeByParent();
    return card;
}

UIMainCommonRewardView& CommonRewardsPool::SpawnCardForLeagues(Transform& parent, const CardInfo& card,
                                                               SpritePtr icon, CardLook look) {
    // A card without a level gets no tier panel, so SetTierPanel() may be called only where this
    // is true.
    const bool hasLevel = card.CardLevel != CardInfo::NO_LEVEL;
    const CardType& type = *card.CardType;
    Card& view = m.Director->BuildDefaultCard(parent, look, {.FullIcon = true, .Tier = hasLevel});
    if (hasLevel) view.SetTierPanel(card.CardLevel, type.Rarity);
    view.SetRewardIcon(std::move(icon));
    view.SetRewardRarityAndAlignment(type.Rarity, CountAlignment::Center);
    // The handler keeps its own reference to the card type, because the CardInfo may be gone by
    // the time of the press. The texts are looked up only then, so they come in the language of
    // that moment.
    OnPress(view, [this, type = card.CardType] {
        Localization& texts = Localization::Instance();
        m.Hints->ShowHint({.TitleText = texts.ParseLocalizationString(type->Name.Str()),
                           .SubtitleText = GetSubtitle(type->Type, type->Rarity),
                           .DescriptionText = texts.ParseLocalizationString(type->Desc.Str()),
                           .Rarity = type->Rarity});
    });
    return view;
}

void CommonRewardsPool::DeSpawnRewards(std::vector<Live<Card>>& cards, bool destroyRootViews) {
    // The caller's list is emptied before the first card goes back, so a second call finds nothing
    // to return. Cards that no longer exist are skipped.
    for (const Live<Card>& card : std::exchange(cards, {})) {
        if (card) DeSpawnReward(*card, destroyRootViews);
    }
}

// Does for an existing card what SpawnReward() does for a new one, with the same panels.
void CommonRewardsPool::SetupCommonRewardView(Card& card, const Item& item, CommonRewardSource source,
                                              CardLook look) {
    const RewardItemData data = m.Data->GetRewardDataByProductItem(item);
    m.Director->BuildDefaultCard(card, look, EverydayPanels(data));
    FillCommonRewardView(card, item, data, source, look.Flags);
}

void CommonRewardsPool::SetupCommonRewardViews(const std::vector<Live<Card>>& cards, const List<Item>& items,
                                               CommonRewardSource source, CardLook look) {
    // Checked before any card is touched: three cards for two items throw and leave all three as
    // they were. Each card in the list must still exist, for it is dereferenced without a test.
    if (std::ssize(cards) != items.Count()) {
        throw HVException(fmt::format(
            "CommonRewardsFiller::SetupCommonRewardViews::inconsistent products count, reward views "
            "count: {}, products count: {}",
            cards.size(), items.Count()));
    }
    for (int i = 0; i < items.Count(); ++i) SetupCommonRewardView(*cards[i], items[i], source, look);
}

void CommonRewardsPool::FillCommonRewardView(Card& card, const Item& item, const RewardItemData& data,
                                             CommonRewardSource source, CommonRewardFlags flags,
                                             int spriteIndex) {
    const bool hasPrefix = HasFlag(flags, CommonRewardFlags::ShowCurrencyPrefix);
    card.SetZeroPosition();
    // The flag replaces the prefix from the data with the one for chest rewards. An empty count
    // sets neither number nor prefix.
    if (!data.Count.empty())
        card.SetCount(data.Count, hasPrefix ? GetPrefixForChestReward(*item) : data.CountPrefix);
    FillRewardView(card, *item, data, ChooseSprite(data, spriteIndex));
    // Gives the object a name that can be searched for, such as "item_feature_pack_7" for a
    // FEATURE_PACK with TypeId 7.
    card.Object().Name =
        fmt::format("{}{}_{}", ITEM_NAME_PREFIX, ToLower(EnumText(item->Type)), item->TypeId);
    card.SetShadow(HasFlag(flags, CommonRewardFlags::ShowShadow));

    // Item and source are captured by value, since the handler runs long after this call has
    // returned.
    const auto showInfo = [this, item, source] { m.Info->ShowInfoForProductItem(item, source); };
    if (HasFlag(flags, CommonRewardFlags::ShowHintOnSingleTap)) OnPress(card, showInfo);
    if (HasFlag(flags, CommonRewardFlags::ShowHintOnLongTap)) {
        UIButton& button = card.RewardBackground->Button();
        button.LongPressEnable = true;
        button.OnLongPressEvent.Add(&button, showInfo);
    }
}

void CommonRewardsPool::OnPress(Card& card, std::function<void()> action) {
    // The old actions go first. Otherwise a card that is set up twice would answer one press with
    // the information of both items.
    card.OnSinglePressEvent().Clear();
    card.OnSinglePressEvent().Add(&card.RewardBackground->Button(), std::move(action));
}

}  // namespace zarn::rewards
