#include "shared/protocol/economy/Currency.h"

namespace zarn {

RECORD(Currency, Shop, "com.holmvik.zarn.entities", 155,
       {
           FIELD(1, Desc),
           FIELD(2, Icon),
           FIELD(4, Name),
           FIELD(5, LimitNumber),
           FIELD(6, LimitType),
           FIELD(7, CurrencyType),
           TEXT("Currency{limitType=<LimitType:enum>, currencyType=<CurrencyType:enum>, "
                "limitNumber=<LimitNumber>, name=<Name>, desc=<Desc>, icon='<Icon>'} <Entity>"),
       })

RECORD(CardType, Meta, "com.holmvik.zarn.entities", 199,
       {
           FIELD(1, Desc),
           FIELD(2, EntityId),
           FIELD(3, Faction),
           FIELD(4, Icon),
           FIELD(6, Name),
           FIELD(7, Rarity),
           FIELD(8, Requirement),
           FIELD(9, Type),
           FIELD(10, Division),
           FIELD(11, RatingFrom),
           FIELD(12, RatingTo),
           FIELD(13, VPRStepId),
           TEXT("CardType{faction=<Faction:enum>, entityId=<EntityId>, requirement=<Requirement>, "
                "type=<Type:enum>, rarity=<Rarity:enum>, name='<Name>', desc='<Desc>', "
                "icon='<Icon>', division=<Division>, vprStepId=<VPRStepId>} <Entity>"),
       })

}  // namespace zarn
