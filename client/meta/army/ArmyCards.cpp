#include "client/meta/army/ArmyCards.h"

#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/rewards/card/UIMainCommonRewardView.h"
#include "client/sound/ParamNames.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn::army {
namespace {

using enum EntityAvailabilityState;
using rewards::ResourceType;

}  // namespace

void ArmyCards::CustomizeItem(Card& card, const Ref<Prototype>& prototype) const {
    try {
        ShowAll(card, prototype);
    } catch (const std::exception&) {
        HVLogger::Exception(
            "Exception during army list item customization",
            {{CEParamNameI::EntityType, prototype->EntityType()}, {CEParamNameI::EntityId, prototype->Id}},
            std::current_exception());
    }
}

void ArmyCards::ShowAll(Card& card, const Ref<Prototype>& prototype) const {
    card.Object().Name = fmt::format("item_{}_{}", prototype->EntityType(), prototype->Id);
    const CardType& type = *m.Upgrades->GetCardTypeByEntity(*prototype);
    const EntityAvailabilityState state = m.Upgrades->GetPrototypeAvailabilityState(*prototype);
    const auto* const scroll = dynamic_cast<const ScrollType*>(&*prototype);

    card.SetInteractive(true);
    card.SetRewardIcon(m.Sprites->GetEntityIconSprite(m.Upgrades->GetSpriteName(*prototype).Str()));
    card.SetRewardRarityAndAlignment(type.Rarity, rewards::CountAlignment::Center);
    card.SetDarkToning(state == Blocked);
    card.SetArmyLock(state != Open, m.Requirements->GetPrototypeFaction(*prototype), scroll, type.Rarity,
                     /*withoutProgressBars=*/!scroll);
    scroll ? ShowScroll(card, *scroll, type) : ShowCards(card, *prototype, type);
    ShowNews(card, prototype);
}

void ArmyCards::ShowCards(Card& card, const Prototype& prototype, const CardType& type) const {
    const EntityAvailabilityState state = m.Upgrades->GetPrototypeAvailabilityState(prototype);
    const Ref<UpgradeLevel> next = m.Upgrades->GetNextUpgrade(prototype);
    const int held = m.Cards->CardsCollection().GetOr(type.Id, 0);
    const bool isEnough = next && held >= next->CostCards;
    const std::string text = next ? fmt::format("{}/{}", held, next->CostCards) : std::to_string(held);
    card.SetResourceEnoughPanel(state != Blocked && isEnough, ResourceType::Cards, text,
                                next && m.Requirements->HasRequiredLeagueToUpgrade(*next));
    card.SetBottomResourcePanel(state != Blocked && !isEnough, type.Rarity, text, ResourceType::Cards);
    card.SetRewardLevel(state == Open, m.Upgrades->GetLastAppliedUpgradeLevel(prototype).value_or(1),
                        m.Requirements->GetPrototypeFaction(prototype), type.Rarity);
    card.SetLevelBarActive(false);
}

void ArmyCards::ShowScroll(Card& card, const ScrollType& scroll, const CardType& type) const {
    const bool isOpen = m.Upgrades->IsEntityOpened(scroll);
    const Ref<UpgradeLevel> next = m.Upgrades->GetNextUpgrade(scroll);
    const auto [experience, needed] = m.Upgrades->GetScrollExperience(scroll);
    const bool isReady = next && experience >= needed;

    const std::string books = next ? std::to_string(next->CostBooks) : "";
    const bool isEnough = isReady && m.Currencies->BooksCurrency().Value() >= next->CostBooks;
    card.SetResourceEnoughPanel(isOpen && isEnough, ResourceType::Books, books,
                                next && m.Requirements->HasRequiredLeagueToUpgrade(*next));
    card.SetBottomResourcePanel(isOpen && isReady && !isEnough, type.Rarity, books, ResourceType::Books);

    const int level = m.Upgrades->GetLastAppliedUpgradeLevel(scroll).value_or(1);
    card.SetScrollLevel(isOpen, std::to_string(level), m.Requirements->GetPrototypeFaction(scroll),
                        type.Rarity);
    card.SetArmyCount(std::to_string(m.Scrolls->ScrollsCount().GetOr(scroll.Id, 0)));
    card.SetScrollProgress(next ? std::to_string(experience) : "",
                           isReady ? 1
                           : next  ? static_cast<float>(experience) / static_cast<float>(needed)
                                   : 0,
                           isReady);
}

void ArmyCards::ShowNews(Card& card, const Ref<Prototype>& prototype) const {
    const Ref<Entity> puppet = m.Upgrades->GetSlavePrototype(*prototype);
    const Ref<Entity> shown = prototype;
    const bool isNew = m.News->NewUnitsScrollsAndBuildings().Contains(puppet ? puppet : shown);
    card.SetRibbon(isNew);
    card.SetGlow(isNew);
    card.SetArmyGlow(false);

    const auto& newItems = m.News->NewItemsCountByPrototypes();
    const bool hasNewItems = newItems.Contains(shown) || (puppet && newItems.Contains(puppet));
    card.SetNewIcon((hasNewItems && m.Upgrades->IsEntityNotBlocked(*prototype)) ||
                    (!isNew && m.News->NewPreviewUnits().Contains(shown)));
}

}  // namespace zarn::army
