#pragma once
#include "shared/protocol/battle/Medal.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
struct Account;
}  // namespace zarn

// What a battle against players brings.

namespace zarn::server {

class GameServer;
struct Outcome;

struct DuelReward {
    int Base = 0;  // of crowns and of points alike, before the medals
    List<Ref<Medal>> Medals{Present};
    /// Crowns, points for the battle pass and for the arena, each where there are any.
    Ref<zarn::Products> Earned = New<zarn::Products>();
    int CrownsOfTalents = 0;  // on top of those
    /// What a victory brings besides; without one it is only shown.
    Ref<ProductItem> Trophy;
    bool HasTrophy = false;  // it is won
    int TrophiesOnCard = 0;  // premium players get two cards of it
};

/// `winsToday` counts this one. The medals change the sums in the same order as the client shows them.
DuelReward RewardOf(GameServer& server, const Account& account, const Outcome& outcome, int winsToday);
/// A battle that counts for nothing is only remembered, and its player sees what each has done in it.
void ShowTraining(GameServer& server, const Outcome& outcome);
/// The stronger the opponents, the more a victory brings, and the less a defeat costs.
int RatingChangeOf(GameServer& server, const Outcome& outcome);

}  // namespace zarn::server
