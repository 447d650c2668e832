/*
 * Lays out what a player can be given: a Products record is a list of ProductItems, and a
 * UniversalRewardItem holds one such record for one league, naming its reward by RewardId.
 */
#include "shared/protocol/rewards/Products.h"

namespace zarn {

// The two universal records number their fields from 2, so the first field listed isn't always
// number 1.
RECORD(ProductItem, CommonCore, "com.holmvik.zarn.entities.products", 5011,
       {
           FIELD(1, Amount),
           FIELD(2, Type),
           FIELD(3, TypeId),
           TEXT("ProductItem{type=<Type:enum>, typeId=<TypeId>, amount=<Amount>}"),
       })

RECORD(Products, CommonCore, "com.holmvik.zarn.entities.products", 5012,
       {
           FIELD(1, ProductItems),
           TEXT("Products{productItems=<ProductItems>}"),
       })

RECORD(UniversalReward, Meta, "com.holmvik.zarn.entities.chest", 156,
       {
           FIELD(2, Faction),
           FIELD(3, Type),
           TEXT("UniversalReward{type=<Type:enum>, faction=<Faction:enum>} <Entity>"),
       })

RECORD(UniversalRewardItem, Meta, "com.holmvik.zarn.entities.chest", 157,
       {
           FIELD(2, LeagueId),
           FIELD(3, Products),
           FIELD(4, Reward),
           FIELD(5, RewardId),
           TEXT("UniversalRewardItem{rewardId=<RewardId>, leagueId=<LeagueId>, products=<Products>, "
                "reward=<Reward>} <Entity>"),
       })

}  // namespace zarn
