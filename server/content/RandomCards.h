#pragma once
#include "shared/protocol/economy/Currency.h"

namespace zarn::server {

class Content;

/// Whether the card stands for any of its kind, and becomes one when a player gets it.
bool IsRandom(const CardType& card);
/// What a random card may turn out to be: one at least.
std::vector<Ref<CardType>> CardsLike(const Content& content, const CardType& random);

}  // namespace zarn::server
