#pragma once
#include "server/game/Player.h"
#include "shared/protocol/economy/Ads.h"

namespace zarn::server {

/// What watching an advert brings, in the file of the feature that offers it:
///
///     const Advert kMoreCards(AdsType::CHEST_CARDS, [](Player& player, int chest) { ... });
///
/// The function gives the reward, and says no where there is nothing that it could add to. The other one says
/// until when the reward would be of no use to that account; till then the advert is not offered.
struct Advert {
    using Bringing = std::function<bool(Player&, int objectId)>;
    using Need = std::function<DateTime(const Account&)>;

    Advert(AdsType type, Bringing bring, Need uselessUntil = {});
};

/// How much of its reward such an advert brings. The client is told that, too.
int AmountFor(const GameServer& server, AdsType type);

/// To be called where adverts have lost their use.
void TellAdverts(GameServer& server, int accountId);

/// Until then the player is not offered another one of that kind.
void PauseAdvert(Player& player, AdsType type, DateTime until);
/// For the usual time, and not beyond the day.
void PauseAdvert(Player& player, AdsType type);

}  // namespace zarn::server
