#pragma once
#include "server/store/Store.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn::server {

class GameServer;
class Player;

/// Something that the player will be shown, such as the result of a battle. What it brings is settled when it
/// is made, and credited when the player has seen it.
struct PendingReward {
    int Id = 0;
    int Type = 0;  // of ReactiveRewardTypes
    DateTime Made;
    Ref<Message> Content;        // what the client is sent when it asks
    Ref<zarn::Products> Brings;  // absent for news without a reward
    std::string Reason;          // under which it is granted
    int TimesAsked = 0;

    bool IsResultOfBattle() const {
        return Type == ReactiveRewardTypes::BATTLE_PVE_RESULT ||
               Type == ReactiveRewardTypes::BATTLE_PVP_RESULT;
    }
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PendingReward, Id, Type, Made, Content, Brings, Reason,
                                                TimesAsked)

struct KeptRewards {
    static constexpr std::string_view kShelf = "rewards";

    int LastId = 0;
    int ShownId = 0;                   // whose content was sent last
    std::vector<PendingReward> Items;  // the oldest first
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptRewards, LastId, ShownId, Items)

/// Puts something on the list of what the player is to be shown, and announces it. Its id and time are given
/// here.
void Promise(GameServer& server, int accountId, PendingReward reward);
/// The player is shown the products, and has them then; their chests are opened one by one. The type is one
/// of ReactiveRewardTypes.
void PromiseProducts(GameServer& server, int accountId, const zarn::Products& products, int type,
                     const std::string& reason);
/// Whether some of it is in what the player has not looked at yet, and has only then.
bool IsOnItsWay(GameServer& server, int accountId, const ProductItem& good);
/// The one that the player looks at, to change; null for none. Adverts add to it.
PendingReward* ShownReward(Player& player);
/// Tells a client with a new main scene what waits for it.
void AnnounceRewards(Player& player);

}  // namespace zarn::server
