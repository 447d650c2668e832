#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

ENUM(ProductItemTypeEnum, CURRENCY = 0, CARD = 1, EQUIPMENT = 2, SCROLL = 3, BATTERY = 4, AVATAR_ELEMENT = 5,
     FEATURE_PACK = 6, CHEST = 10, UNIVERSAL_REWARD = 11)

struct ProductItem : IObject {
    RECORD_CLASS(ProductItem)
    ProductItemTypeEnum Type{};
    int TypeId{};  // the currency, the card and so on
    int Amount{};

    ProductItem() = default;
    ProductItem(ProductItemTypeEnum type, int typeId, int amount)
        : Type(type), TypeId(typeId), Amount(amount) {}
    ProductItem(ProductItemTypeEnum type, int amount) : Type(type), Amount(amount) {}
};

/// Whatever a player gets, for money or as a reward.
struct Products : IObject {
    RECORD_CLASS(Products)
    List<Ref<ProductItem>> ProductItems{Present};

    Products() = default;
    explicit Products(List<Ref<ProductItem>> productItems) : ProductItems(std::move(productItems)) {}
};

ENUM(UniversalRewardTypeEnum, NONE = 0, PVP = 1, ADVENTURE = 2, COOP = 3, FFA = 4, ENTRANCE_14 = 5,
     ENTRANCE_30 = 6, ENTRANCE_BOX = 7)

/// A reward that depends on the player's league.
struct UniversalReward : Entity {
    RECORD_CLASS(UniversalReward)
    UniversalRewardTypeEnum Type{};
    FactionEnum Faction{};  // whose league counts
};

/// What a universal reward is in one league.
struct UniversalRewardItem : Entity {
    RECORD_CLASS(UniversalRewardItem)
    int RewardId{};
    int LeagueId{};
    Ref<zarn::Products> Products;
    Map<Ref<Entity>, int> Reward;
};

}  // namespace zarn
