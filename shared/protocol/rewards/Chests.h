#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct ProductItem;
struct Products;
enum class AdsType : int;
enum class ProductItemTypeEnum : int;

ENUM(ChestCategoryEnum, COMMON = 1, INSTANT = 2, EQUIPMENT = 3, FACTION = 4, MAGIC = 5, DAILY = 6)
ENUM(ChestRarityEnum, COMMON = 1, RARE = 2, EPIC = 3, BASE = 4)
ENUM(ChestSlotEnum, BATTLE_LIGHT = 0, BATTLE_DARK = 1, BATTLE_COMMON = 2, SCROLL = 3)

struct ChestType : Entity {
    RECORD_CLASS(ChestType)
    static constexpr int DARK_CHEST_ID = 1240002;  // that brings the army of the Dark

    ChestCategoryEnum Category{};
    ChestRarityEnum Rarity{};
    FactionEnum Faction{};
    int PrizeMin{};  // how many things are in it
    int PrizeMax{};
    int Probability{};
    int NextChestTypeId{};

    int NameStringId{};
    int FeatureStringId{};
    Text FeatureIcon;
    Text Icon;
    Text ShopSmallImage;
    Text ShopBigImage;

    ChestType() = default;
    explicit ChestType(int id) { Id = id; }
};

/// Not the numbers of ProductItemTypeEnum.
ENUM(ChestItemTypeEnum, CURRENCY = 1, CARD = 3, EQUIPMENT = 4, SCROLL = 5, BATTERY = 6, AVATAR_ELEMENT = 7,
     FEATURE_PACK = 8)
/// What the player gets when it comes out of a chest. Throws ArgumentException for an unknown type.
ProductItemTypeEnum ProductTypeOf(ChestItemTypeEnum type);

ENUM(ChestItemAtlasEnum, None = 0)

/// The advert for which a chest holds something; the numbers are those of AdsType.
ENUM(AdsSourceEnum, NONE = 0, DAILY_CHEST = 1, BATTLE_PASS_POINTS = 2, ENTRANCE_DAILY_REWARD = 3,
     ENTRANCE_DAILY_REWARD_BUYOUT = 4, POST_COMBAT = 5, CHEST_CARDS = 6, CHEST_GOLD = 7, QUEST = 8,
     ARENA_POINTS_LIGHT = 9, ARENA_POINTS_DARK = 10)

/// Something that can be in a chest.
struct ChestItem : Entity {
    RECORD_CLASS(ChestItem)
    int ChestId{};
    ChestItemTypeEnum Type{};
    int TypeId{};
    int ValueMin{};
    int ValueMax{};
    int Prob{};
    int Slot{};
    AdsSourceEnum AdsSource{};

    int League{};
    int Division{};
    int FeatureToggle{};

    Text Hint;
    Text ProbTxt;
    ChestItemAtlasEnum Atlas{};
    Text Icon;
};

/// The player has opened a chest.
struct ChestRewardNotification : OutgoingMessage {
    RECORD_CLASS(ChestRewardNotification)
    Ref<zarn::ChestType> ChestType;
    Ref<zarn::Products> Products;
    Ref<zarn::Products> ProductsFromTalents;
    Map<AdsType, Ref<ProductItem>> AdsItemsByType;  // what watching an advert adds
};

/// Asks what can be in a chest.
struct ChestRewardInfoRequest : Message {
    RECORD_CLASS(ChestRewardInfoRequest)
    using Answer = struct ChestRewardInfoAnswer;
    int ChestId{};

    ChestRewardInfoRequest() = default;
    explicit ChestRewardInfoRequest(int chestId) : ChestId(chestId) {}
};

struct ChestRewardInfoAnswer : ConfirmationMessage {
    RECORD_CLASS(ChestRewardInfoAnswer)
    STATUSES(STATUS_ERROR = 1)

    List<Ref<ChestItem>> ChestItems;

    ChestRewardInfoAnswer() = default;
    explicit ChestRewardInfoAnswer(List<Ref<ChestItem>> chestItems) : ChestItems(std::move(chestItems)) {}
};

}  // namespace zarn
