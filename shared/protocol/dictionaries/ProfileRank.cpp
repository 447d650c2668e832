#include "shared/protocol/dictionaries/ProfileRank.h"

namespace zarn {

RECORD(ProfileRank, Entities, "com.holmvik.zarn.entities", 52,
       {
           FIELD(1, Desc),
           FIELD(2, Episode),
           FIELD(3, GiveC),
           FIELD(4, GiveG),
           FIELD(5, GiveItems),
           FIELD(6, GiveT),
           FIELD(7, Icon),
           FIELD(9, Insignias),
           FIELD(10, League),
           FIELD(11, Name),
           FIELD(12, Next),
           FIELD(13, PvpBonus),
           FIELD(14, PvpCost),
           FIELD(15, PvpReward),
           FIELD(16, Salary),
           FIELD(17, SkillMax),
           FIELD(18, SkirmishBonus),
           FIELD(19, SkirmishCost),
           FIELD(20, SkirmishReward),
           FIELD(21, Stars),
           FIELD(22, Str),
           FIELD(23, TourBonus),
           FIELD(24, TourCost),
           FIELD(25, TourReward),
           TEXT("AccountRank{stars=<Stars>, str='<Str>', icon='<Icon>', give_g=<GiveG>, "
                "give_c=<GiveC>, give_t=<GiveT>, give_items=<GiveItems:count>, insignias=<Insignias>, "
                "salary=<Salary>, episode=<Episode>, league=<League>, skill_max=<SkillMax>, "
                "next=<Next:number>} <Entity>"),
       })

}  // namespace zarn
