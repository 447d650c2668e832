#pragma once
#include "server/game/Player.h"
#include "shared/protocol/economy/Ads.h"

namespace zarn::server {

/// What watching an advert brings, in the file of the feature that offers it:
///
///     const Advert kMoreCards(AdsType::CHEST_CARDS, 3, [](Player& player, int chest) { ... });
///
/// The client is told the count. The function gives the reward, and says no where there is nothing that it
/// could add to.
struct Advert {
    Advert(AdsType type, int rewardCount, std::function<bool(Player&, int objectId)> bring);
};

/// Until then the player is not offered another one of that kind.
void PauseAdvert(Player& player, AdsType type, DateTime until);

}  // namespace zarn::server
