#pragma once
#include "server/game/Player.h"
#include "shared/protocol/economy/Ads.h"

namespace zarn::server {

/// What watching an advert brings, in the file of the feature that offers it:
///
///     const Advert kMoreCards(AdsType::CHEST_CARDS, [](Player& player, int chest) { ... });
///
/// The function gives the reward, and says no where there is nothing that it could add to.
struct Advert {
    Advert(AdsType type, std::function<bool(Player&, int objectId)> bring);
};

/// How much of its reward such an advert brings. The client is told that, too.
int AmountFor(const GameServer& server, AdsType type);

/// Until then the player is not offered another one of that kind.
void PauseAdvert(Player& player, AdsType type, DateTime until);
/// For the usual time, and not beyond the day.
void PauseAdvert(Player& player, AdsType type);

}  // namespace zarn::server
