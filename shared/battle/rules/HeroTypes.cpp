/*
 * Registers the records for hero abilities, for a side's hero values and for the hero type, tying
 * each member to a field number and, for two of them, to a text form. The header only declares the
 * types behind an ability's references, and the includes here complete them; SelectorType comes
 * from ScrollType.h. Placeholders in a text form repeat the member names, so renaming a member
 * means changing its FIELD line and its text together.
 */
#include "shared/battle/rules/HeroTypes.h"

#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::inline battle {

// The numbers are written out by hand and follow neither the order of the members in the struct
// nor an unbroken count: Type is declared first but has number 9, and 5 is followed by 7. Moving a
// line is therefore harmless to the numbering, while a new member needs a number that no other
// line here uses.
RECORD(AbilityType, Battle, "com.holmvik.zarn.entities.battle", 190,
       {
           FIELD(1, Cooldown),
           FIELD(2, Desc),
           FIELD(3, Duration),
           FIELD(4, Effect),
           FIELD(5, Icon),
           FIELD(7, Name),
           FIELD(8, Radius),
           FIELD(9, Type),
           FIELD(10, Weapon),
           FIELD(11, Target),
           FIELD(12, Aura),
           FIELD(13, Selector),
       })

RECORD(HeroParam, Battle, "com.holmvik.zarn.entities.battle", 191,
       {
           FIELD(2, OrcChiefUnitCheckCount),
           FIELD(3, EnergyMax),
           FIELD(4, EnergyRegen),
           FIELD(5, BombardierAccuracyBonus),
           FIELD(6, ElfRiderCritDamage),
           FIELD(7, ElfRiderCritProbability),
           FIELD(8, UndeadReaperActiveAngleFrom),
           FIELD(9, UndeadReaperActiveAngleTo),
           FIELD(10, UndeadReaperActivePreDuration),
           FIELD(11, DeathQueenRebornDuration),
           FIELD(12, DriadWispAmount),
           FIELD(13, DriadWispRegenDuration),
           FIELD(14, FirebatOpenAir),
           FIELD(15, UndeadReaperActiveSpeedInc),
           TEXT("HeroParam{orcChiefUnitCheckCount=<OrcChiefUnitCheckCount>, "
                "bombardierAccuracyBonus=<BombardierAccuracyBonus>, "
                "elfRiderCritProbability=<ElfRiderCritProbability>, elfRiderCritDamage=<ElfRiderCritDamage>, "
                "undeadReaperActiveAngleFrom=<UndeadReaperActiveAngleFrom>, "
                "undeadReaperActiveAngleTo=<UndeadReaperActiveAngleTo>, "
                "undeadReaperActivePreDuration=<UndeadReaperActivePreDuration>, "
                "undeadReaperActiveSpeedInc=<UndeadReaperActiveSpeedInc>, "
                "deathQueenRebornDuration=<DeathQueenRebornDuration>, driadWispAmount=<DriadWispAmount>, "
                "driadWispRegenDuration=<DriadWispRegenDuration>, firebatOpenAir=<FirebatOpenAir>, "
                "energyMax=<EnergyMax>, energyRegen=<EnergyRegen>} <Entity>"),
       })

RECORD(HeroType, BattleLogic, "com.holmvik.zarn.entities.battle", 162,
       {
           FIELD(2, Type),
           TEXT("HeroType{type=<Type>} <Prototype>"),
       })

}  // namespace zarn::inline battle
