/*
 * Lays out the chest tables and the messages about chests, and turns the type of a table row into
 * the type of a product. ChestRewardInfoRequest names a chest by ChestId, which ChestItem rows
 * carry too, and its answer returns a list of such rows. An opened chest is reported by
 * ChestRewardNotification in terms of Products instead. ProductTypeOf is the bridge between the
 * two, since a ChestItem and a ProductItem number their types differently.
 */
#include "shared/protocol/rewards/Chests.h"

#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {

// Numbers are not positions: ChestType has no field 3 and ChestItem no field 5, and closing such a
// gap would renumber what comes after it. The id isn't listed, because it belongs to the Entity
// base. In both templates members of an enum type are marked with :enum, while Slot, League and
// FeatureToggle are plain ints and go without it.
RECORD(ChestType, Meta, "com.holmvik.zarn.entities.chest", 150,
       {
           FIELD(1, Category),
           FIELD(2, Icon),
           FIELD(4, PrizeMax),
           FIELD(5, PrizeMin),
           FIELD(6, Probability),
           FIELD(7, Faction),
           FIELD(8, Rarity),
           FIELD(9, FeatureIcon),
           FIELD(10, FeatureStringId),
           FIELD(11, NameStringId),
           FIELD(12, ShopBigImage),
           FIELD(13, ShopSmallImage),
           FIELD(14, NextChestTypeId),
           TEXT("ChestType{category=<Category:enum>, rarity=<Rarity:enum>, faction=<Faction:enum>, "
                "prizeMin=<PrizeMin>, prizeMax=<PrizeMax>, probability=<Probability>, "
                "nextChestTypeId=<NextChestTypeId>, nameStringId=<NameStringId>, "
                "featureStringId=<FeatureStringId>, featureIcon='<FeatureIcon>', icon='<Icon>', "
                "shopSmallImage='<ShopSmallImage>', shopBigImage='<ShopBigImage>'} <Entity>"),
       })

RECORD(ChestItem, Meta, "com.holmvik.zarn.entities.chest", 151,
       {
           FIELD(1, Atlas),
           FIELD(2, ChestId),
           FIELD(3, Hint),
           FIELD(4, Icon),
           FIELD(6, Prob),
           FIELD(7, ProbTxt),
           FIELD(8, Type),
           FIELD(9, TypeId),
           FIELD(10, ValueMax),
           FIELD(11, ValueMin),
           FIELD(12, League),
           FIELD(13, Slot),
           FIELD(14, Division),
           FIELD(15, FeatureToggle),
           FIELD(16, AdsSource),
           TEXT("ChestItem{chestId=<ChestId>, type=<Type:enum>, typeId=<TypeId>, "
                "valueMin=<ValueMin>, valueMax=<ValueMax>, prob=<Prob>, slot=<Slot>, "
                "adsSource=<AdsSource:enum>, league=<League>, division=<Division>, "
                "featureToggle=<FeatureToggle>, hint='<Hint>', probTxt='<ProbTxt>', "
                "atlas=<Atlas:enum>, icon='<Icon>'} <Entity>"),
       })

RECORD(ChestRewardNotification, PlayerMessages, "com.holmvik.zarn.messages.chest", 1106,
       {
           FIELD(1, ChestType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Products),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, ProductsFromTalents),
           FIELD(6, AdsItemsByType),
           TEXT("ChestRewardNotification{chestType=<ChestType>, products=<Products>, "
                "productsFromTalents=<ProductsFromTalents>, adsItemsByType=<AdsItemsByType>} "
                "<Message>"),
       })

RECORD(ChestRewardInfoRequest, PlayerMessages, "com.holmvik.zarn.messages.chest", 1107,
       {
           FIELD(1, ChestId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChestRewardInfoRequest{chestId=<ChestId>} <Message>"),
       })

RECORD(ChestRewardInfoAnswer, PlayerMessages, "com.holmvik.zarn.messages.chest", 1108,
       {
           FIELD(1, ChestItems),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(ChestRewardInfoRequest),
           TEXT("ChestRewardInfoAnswer{chestItems=<ChestItems>} <ConfirmationMessage>"),
       })

ProductItemTypeEnum ProductTypeOf(ChestItemTypeEnum type) {
    using From = ChestItemTypeEnum;
    using To = ProductItemTypeEnum;
    // The types are matched by name because a cast would give a wrong product without any error:
    // CARD is 3 in a chest, and 3 among products is SCROLL.
    switch (type) {
        case From::CURRENCY:
            return To::CURRENCY;
        // No fixed offset would do either. CURRENCY goes from 1 to 0, one lower, but from CARD on
        // the product number is two lower: 3 becomes 1, and FEATURE_PACK goes from 8 to 6.
        case From::CARD:
            return To::CARD;
        case From::EQUIPMENT:
            return To::EQUIPMENT;
        case From::SCROLL:
            return To::SCROLL;
        case From::BATTERY:
            return To::BATTERY;
        case From::AVATAR_ELEMENT:
            return To::AVATAR_ELEMENT;
        case From::FEATURE_PACK:
            return To::FEATURE_PACK;
    }
    // Reached by a value that has no case above, such as 2, or the 0 that a ChestItem holds until
    // its Type is set. A new chest type ends here too until it gets its own case.
    throw ArgumentException(fmt::format("A chest holds a {}", type));
}

}  // namespace zarn
