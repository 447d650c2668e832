#pragma once
#include <memory>

#include "shared/wire/records/Record.h"

namespace zarn {
class ClientUpgradesUtils;
class EntityInfoUtils;
class MainSpritesCollection;
class PersistentAccountScrollsRepository;
class PersistentArmyNewSystemRepository;
class PersistentCardsRepository;
class PersistentCurrencyRepository;
struct CardType;
}  // namespace zarn

namespace zarn::inline battle {
struct ScrollType;
}

namespace zarn::rewards {
class UIMainCommonRewardView;
}

namespace zarn::army {

/// Says on a card what the player has of a unit, a hero, a building or a scroll, and what its next level
/// takes.
class ArmyCards {
 public:
    using Card = rewards::UIMainCommonRewardView;
    struct Needs {
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<EntityInfoUtils> Requirements;
        std::shared_ptr<PersistentCardsRepository> Cards;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<PersistentArmyNewSystemRepository> News;
        std::shared_ptr<MainSpritesCollection> Sprites;
    };

    explicit ArmyCards(Needs needs) : m(std::move(needs)) {}

    /// What cannot be shown is logged, and leaves the card as far as it has got.
    void CustomizeItem(Card& card, const Ref<Prototype>& prototype) const;
    void ShowNews(Card& card, const Ref<Prototype>& prototype) const;

 private:
    void ShowAll(Card& card, const Ref<Prototype>& prototype) const;
    void ShowCards(Card& card, const Prototype& prototype, const CardType& type) const;
    void ShowScroll(Card& card, const ScrollType& scroll, const CardType& type) const;

    const Needs m;
};

}  // namespace zarn::army
