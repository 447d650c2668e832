#include "shared/protocol/account/League.h"

#include "shared/protocol/rewards/Products.h"

namespace zarn {

RECORD(League, Meta, "com.holmvik.zarn.entities.account", 180,
       {
           FIELD(2, SoftMultiplier),
           FIELD(3, IconBig),
           FIELD(4, IconSmall),
           FIELD(5, Background),
           FIELD(6, HintColor),
           FIELD(8, ProductsReward),
           FIELD(9, Name),
           FIELD(10, LeagueNumber),
           FIELD(11, Faction),
           TRANSIENT(Reward),
           TEXT("League{softMultiplier=<SoftMultiplier>, productsReward=<ProductsReward>, "
                "faction=<Faction>} <Entity>"),
       })

RECORD(Division, Meta, "com.holmvik.zarn.entities.account", 183,
       {
           FIELD(1, Desc),
           FIELD(2, Faction),
           FIELD(3, Icon),
           FIELD(5, League),
           FIELD(6, Name),
           FIELD(7, NextId),
           FIELD(8, ProductsReward),
           FIELD(9, Rating),
           FIELD(10, Reward),
           FIELD(11, Number),
           FIELD(12, AntirushPerc),
           FIELD(13, KarmaCoeff),
           TEXT("Division{faction=<Faction>, number=<Number>, rating=<Rating>, nextId=<NextId>, "
                "reward=<Reward>, productsReward=<ProductsReward>, name='<Name>', desc='<Desc>', "
                "icon='<Icon>', karmaCoeff='<KarmaCoeff>'} <Entity>"),
       })

RECORD(VPRStep, Meta, "com.holmvik.zarn.entities.account", 185,
       {
           FIELD(1, DivisionId),
           FIELD(3, Rating),
           TEXT("VPRStep{divisionId=<DivisionId>, rating=<Rating>}"),
       })

}  // namespace zarn
