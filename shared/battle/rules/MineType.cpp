/*
 * Registers the record for kinds of mines: the number of each field and the text form of the
 * whole.
 */
#include "shared/battle/rules/MineType.h"

#include "shared/battle/rules/RuleEnums.h"

namespace zarn::inline battle {

// The text form is a selection and not a mirror of the field list: Available, Category,
// Description, Life and Name have numbers but do not appear in it. A new member has to be added to
// each of the two separately. Number 11 is not in use, as the list goes from 10 to 12.
RECORD(MineType, Battle, "com.holmvik.zarn.entities.battle", 9,
       {
           FIELD(1, Available),
           FIELD(2, Category),
           FIELD(3, DamageHeavy),
           FIELD(4, DamageLight),
           FIELD(5, DamageMedium),
           FIELD(6, Description),
           FIELD(7, Detonate),
           FIELD(8, ExplosionDecr),
           FIELD(9, ExplosionRadius),
           FIELD(10, Icon),
           FIELD(12, Life),
           FIELD(13, Name),
           FIELD(14, TemplateBoom),
           FIELD(15, TemplateFunnel),
           FIELD(16, TemplatePlacing),
           FIELD(17, ViewTemplate),
           FIELD(18, Price),
           FIELD(19, SetTime),
           TEXT("MineType{detonate=<Detonate>, damage_light=<DamageLight>, damage_medium=<DamageMedium>, "
                "damage_heavy=<DamageHeavy>, explosion_radius=<ExplosionRadius>, "
                "explosion_decr=<ExplosionDecr>, price=<Price>, set_time=<SetTime>, icon='<Icon>', "
                "view_template='<ViewTemplate>', template_placing='<TemplatePlacing>', "
                "template_boom='<TemplateBoom>', template_funnel='<TemplateFunnel>'} <Prototype>"),
       })

}  // namespace zarn::inline battle
