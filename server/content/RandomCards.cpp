#include "server/content/RandomCards.h"

#include "server/content/Content.h"

namespace zarn::server {

bool IsRandom(const CardType& card) { return card.EntityId <= CardType::ENTITY_ID_RANDOM_ANY; }

std::vector<Ref<CardType>> CardsLike(const Content& content, const CardType& random) {
    std::vector<Ref<CardType>> cards = content.All<CardType>();
    std::erase_if(cards, [&](const Ref<CardType>& card) {
        return IsRandom(*card) || card->Type != random.Type || card->Rarity != random.Rarity ||
               (random.Faction != FactionEnum::NONE && card->Faction != random.Faction);
    });
    return cards;
}

}  // namespace zarn::server
