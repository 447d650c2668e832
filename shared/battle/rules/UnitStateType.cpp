/*
 * Registers the record for unit states and implements the one operation that edits a state, which
 * takes fighters and bombers out of its reach.
 */
#include "shared/battle/rules/UnitStateType.h"

#include "shared/battle/rules/RuleEnums.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::inline battle {

// The text form names the type and its base part but none of the fields, so a printed state does
// not show its values.
RECORD(UnitStateType, Battle, "com.holmvik.zarn.entities.battle", 10,
       {
           FIELD(1, Accelerate),
           FIELD(2, Aiming),
           FIELD(3, Altitude),
           FIELD(4, Approach),
           FIELD(5, AreaCover),
           FIELD(6, Armed),
           FIELD(7, Armor),
           FIELD(8, ArmorBonus),
           FIELD(9, ArmorType),
           FIELD(10, CallFriends),
           FIELD(11, DamagePriority),
           FIELD(12, DieTime),
           FIELD(13, EnMax),
           FIELD(14, EnRegen),
           FIELD(15, EnRegenInit),
           FIELD(16, EnWaste),
           FIELD(17, Engage),
           FIELD(18, Flags),
           FIELD(19, Flight),
           FIELD(20, FlightInit),
           FIELD(21, FlightRadius),
           FIELD(23, Invisible),
           FIELD(24, JumpDist),
           FIELD(25, Mesh),
           FIELD(26, MinUndergo),
           FIELD(27, Moving),
           FIELD(28, Occupation),
           FIELD(29, OpenAir),
           FIELD(30, OpenGround),
           FIELD(31, OpenWater),
           FIELD(32, Opens),
           FIELD(33, Pass),
           FIELD(34, Radar),
           FIELD(35, Regen),
           FIELD(36, RegenInit),
           FIELD(37, ResistCut),
           FIELD(38, ResistExplode),
           FIELD(39, ResistMagic),
           FIELD(40, ResistPierce),
           FIELD(41, ResistSmash),
           FIELD(42, Rotate),
           FIELD(43, Sight),
           FIELD(44, SightInit),
           FIELD(45, Size),
           FIELD(46, Spec),
           FIELD(47, Speed),
           FIELD(48, SpeedInit),
           FIELD(49, Undergo),
           FIELD(50, UndergoOriginal),
           FIELD(51, UndergoOriginalInit),
           FIELD(52, Vertical),
           FIELD(53, WeaponImmobile),
           FIELD(54, Weapons),
           FIELD(55, CorpseTime),
           FIELD(56, MinWeaponDistanceByOccupation),
           FIELD(57, CleanFromMapTime),
           FIELD(58, RegenDelay),
           TEXT("UnitStateType{} <Prototype>"),
       })

void UnitStateType::clearAirAiming() {
    // Helicopters are a layer of their own and stay attackable. The Weapons list is not touched
    // either; only the reach derived for the two layers goes.
    for (const UnitOccupationEnum occupation :
         {UnitOccupationEnum::AIR_FIGHTER, UnitOccupationEnum::AIR_BOMBER}) {
        const int layer = static_cast<int>(occupation);
        // Aiming has one bit for each layer. Fighters are layer 3 and bombers layer 4, so the
        // masks are 8 and 16, and an Aiming of 31 becomes 23 and then 7.
        Aiming &= ~(1 << layer);
        // All three distances go together: the Init twin keeps the value without boosts, and left
        // alone it would still hold a reach for a layer that Aiming no longer has. The arrays must
        // already have places for layers 3 and 4, since nothing here makes them longer.
        Undergo[layer] = UndergoOriginal[layer] = UndergoOriginalInit[layer] = 0;
    }
}

}  // namespace zarn::inline battle
