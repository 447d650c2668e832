/*
 * Turns a reward, given as a type id and a count, into the texts, pictures and numbers that a
 * reward card shows, for cards, scrolls and equipment. Each finder names the product type it
 * serves, looks the id up in its dictionary and adds what the account owns, from which it decides
 * whether the item is new. Cards and scrolls start from the shared CardData, while equipment fills
 * a blank record. Fields a finder does not set keep the defaults of RewardItemData.
 * BindArmyFinders registers the three with the container by their interfaces.
 */
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/army/ClientEquipmentUtils.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/gui/ParamNames.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/meta/rewards/finders/RewardDataFinders.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn::rewards {
namespace {

std::string Parse(const Text& text) { return Localization::Instance().ParseLocalizationString(text.Str()); }

/// What cards and scrolls have alike.
RewardItemData CardData(CardTypeEnum type, RarityEnum rarity, const ClientSpecificRewardData& reward) {
    RewardItemData data;
    data.CardType = type;
    data.Rarity = rarity;
    data.Count = reward.Count;
    data.IsRectangularIcon = true;
    data.Alignment = CountAlignment::Right;
    data.TextHasOrAvailableFor = Localized(LocalizationStringIds::IN_STOCK);
    // A first value for both kinds; the card finder clears it again when a card has no entity.
    data.EntityRarityDescription = CommonRewardsUtils::GetSubtitle(type, rarity);
    return data;
}

class RewardDataFinderCard final : public IRewardDataFinder {
 public:
    using Interfaces = Types<IRewardDataFinder>;
    // What the container has to supply. The finder holds shared ownership of it and keeps no state
    // of its own between calls.
    struct Needs {
        std::shared_ptr<PersistentCardsRepository> Cards;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<MainSpritesCollection> Sprites;
    };
    explicit RewardDataFinderCard(Needs needs) : m(std::move(needs)) {}

    ProductItemTypeEnum ProductItemType() const override { return ProductItemTypeEnum::CARD; }
    RewardItemData GetRewardItemData(const ClientSpecificRewardData& reward) override {
        // The id has to be in the dictionary, as the entry is dereferenced at once.
        const CardType& card = *m.Cards->AllCards()[reward.TypeId];
        RewardItemData data = CardData(card.Type, card.Rarity, reward);
        data.TextTitle = Parse(card.Name);
        data.TextDescription = Parse(card.Desc);
        data.Fraction = card.Faction;
        data.ShopSprite = m.Sprites->GetShopSprite(card.Icon.Str());

        // Null when the card has no entity. That decides both the picture and how much of the
        // record is filled.
        const Ref<Entity> prototype = m.Upgrades->GetEntityByCard(card);
        data.Sprite = prototype ? m.Sprites->GetEntityIconSprite(card.Icon.Str())
                                : m.Sprites->GetSprite(card.Icon.Str());
        if (!prototype) {  // it is drawn later, and its name says of which kind
            data.EntityRarityDescription.clear();
            // Owned count, price and IsNew depend on the entity, so they stay at their defaults
            // here.
            return data;
        }
        const Ref<UpgradeLevel> next = m.Upgrades->GetNextUpgrade(*prototype);
        data.HasValue = m.Cards->CardsCollection().GetOr(card.Id, 0);
        // Cards owned against cards the next upgrade costs: 12 owned and a cost of 50 give 12 and
        // 50. With no next upgrade the maximum is 0.
        data.HasMaxValue = next ? next->CostCards : 0;
        // Two negations: the card is new as long as its entity is still blocked, however many
        // cards are owned.
        data.IsNew = !m.Upgrades->IsEntityNotBlocked(*prototype);
        return data;
    }

 private:
    const Needs m;
};

class RewardDataFinderScroll final : public IRewardDataFinder {
 public:
    using Interfaces = Types<IRewardDataFinder>;
    struct Needs {
        std::shared_ptr<BattleDictionaryDataSource> ScrollTypes;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentAccountScrollsRepository> Account;
        std::shared_ptr<MainSpritesCollection> Sprites;
    };
    explicit RewardDataFinderScroll(Needs needs) : m(std::move(needs)) {}

    ProductItemTypeEnum ProductItemType() const override { return ProductItemTypeEnum::SCROLL; }
    RewardItemData GetRewardItemData(const ClientSpecificRewardData& reward) override {
        // As with cards, an unknown id is not handled; the entry is dereferenced directly.
        const ScrollType& scroll = *m.ScrollTypes->ScrollTypesDictionary()[reward.TypeId];
        RewardItemData data = CardData(CardTypeEnum::SCROLL, scroll.Rarity, reward);
        std::tie(data.TextTitle, data.TextDescription) = m.Upgrades->GetPrototypeNameAndDescription(scroll);
        data.Sprite = m.Sprites->GetEntityIconSprite(scroll.Icon.Str());
        data.ShopSprite = m.Sprites->GetShopSprite(scroll.Icon.Str());

        data.HasValue = m.Account->ScrollsCount().GetOr(scroll.Id, 0);
        // A count of 0 is not enough, since scrolls may be gone while their experience remains.
        // Count 0 with experience 40 is not new; 0 and 0 is.
        data.IsNew = data.HasValue == 0 && m.Account->ScrollsExperience().GetOr(scroll.Id, 0) == 0;
        return data;
    }

 private:
    const Needs m;
};

class RewardDataFinderEquipment final : public IRewardDataFinder {
 public:
    using Interfaces = Types<IRewardDataFinder>;
    struct Needs {
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<ClientEquipmentUtils> Wearers;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<MainSpritesCollection> Sprites;
    };
    explicit RewardDataFinderEquipment(Needs needs) : m(std::move(needs)) {}

    ProductItemTypeEnum ProductItemType() const override { return ProductItemTypeEnum::EQUIPMENT; }
    RewardItemData GetRewardItemData(const ClientSpecificRewardData& reward) override {
        // Kept as a Ref, not a plain reference, because the storage lookup below is keyed by it.
        const Ref<EquipmentLevelType> item = m.Equipment->AllEquipment()[reward.TypeId];
        RewardItemData data;
        // May be null when the picture is not found; the rest of the record is filled all the
        // same.
        data.Sprite = FindSprite(*item);
        data.Rarity = item->Rarity;
        data.Count = reward.Count;
        data.Alignment = CountAlignment::Right;
        data.IsRequiresFillingRewardWindow = true;
        data.TextTitle = Parse(item->ItemName);
        // The hint stands in just when there is no description and the hint is not 0. With both
        // present, the description wins.
        data.TextDescription =
            item->Desc.IsEmpty() && item->Hint != 0 ? Localized(item->Hint) : Parse(item->Desc);

        const std::vector<Ref<Entity>> wearers = m.Wearers->GetPrototypesByItem(*item);
        // An item that nobody can wear gets no "available for" text and does not reach the IsNew
        // check.
        if (wearers.empty()) return data;
        std::vector<std::string> names;
        for (const Ref<Entity>& wearer : wearers) names.push_back(m.Upgrades->GetPrototypeName(*wearer));
        data.TextHasOrAvailableFor = Localized(LocalizationStringIds::AVAILABLE_FOR);
        // Two wearers named A and B give "A, B".
        data.TextAvailableForValue = fmt::format("{}", fmt::join(names, ", "));
        data.IsNew = !IsAnyLevelInStorage(item);
        return data;
    }

 private:
    SpritePtr FindSprite(const EquipmentLevelType& item) const {
        try {
            // A missing picture is logged and must not cost the player's view of the reward. Other
            // kinds of exception pass through to the caller.
            return m.Sprites->GetEquipmentSprite(item.Icon.Str());
        } catch (const SpritesCollectionException& failure) {
            HVLogger::Exception(
                "RewardDataFinderEquipment.GetRewardItemDataPrivate::Can not get equipment sprite by name",
                {{CEParamNameS::IconName, item.Icon}, {CEParamNameS::EquipmentLevelType, ToText(item)}},
                failure);
            return nullptr;
        }
    }

    /// This one or a better one.
    bool IsAnyLevelInStorage(Ref<EquipmentLevelType> item) const {
        // Climbs from the item to the next level until there is none. With levels 1 to 3 and a
        // reward of level 2, a stored level 3 counts as owned, while a stored level 1 does not, so
        // the reward is then new.
        for (; item; item = m.Equipment->GetNextEquipment(*item)) {
            if (m.Equipment->EquipmentStorage().GetOr(item, 0) > 0) return true;
        }
        return false;
    }

    const Needs m;
};

}  // namespace

// A new finder in this file has to be added here, or the container will not know it.
void BindArmyFinders(Container& scene) {
    scene.BindInterfacesTo<RewardDataFinderCard>();
    scene.BindInterfacesTo<RewardDataFinderScroll>();
    scene.BindInterfacesTo<RewardDataFinderEquipment>();
}

}  // namespace zarn::rewards
