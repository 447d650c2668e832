/*
 * Registers the records for scrolls and for the selectors with which a player aims them.
 * ScrollType.h only declares the faction and rarity enums and most of the referenced types, and
 * the includes here supply their definitions.
 */
#include "shared/battle/rules/ScrollType.h"

#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/RuleEnums.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {

// Available and AvailableEnum are two separate fields, 17 and 25, and only the second is in the
// text form, which also omits Aura, Selector and ViewTemplate. Placeholders there can carry a
// suffix: the acts are marked as enums, and UnType and WeType are marked to stand as ids. Selector
// is a reference here, but in SelectorType below the same name is the enum for the aid's shape.
RECORD(ScrollType, Battle, "com.holmvik.zarn.entities.battle", 163,
       {
           FIELD(2, Type),
           FIELD(3, Act1),
           FIELD(4, Act2),
           FIELD(5, Act3),
           FIELD(6, Desc),
           FIELD(7, Duration),
           FIELD(8, Effect1),
           FIELD(9, Effect2),
           FIELD(10, Effect3),
           FIELD(11, Icon),
           FIELD(12, ManaCost),
           FIELD(13, Name),
           FIELD(14, Radius),
           FIELD(15, Rarity),
           FIELD(16, UnType),
           FIELD(17, Available),
           FIELD(18, Aura),
           FIELD(19, WeType),
           FIELD(20, Selector),
           FIELD(21, Order),
           FIELD(22, Division),
           FIELD(23, Flags),
           FIELD(24, ViewTemplate),
           FIELD(25, AvailableEnum),
           FIELD(26, Faction),
           FIELD(27, FeatureToggle),
           TEXT("ScrollType{type=<Type:enum>, rarity=<Rarity:enum>, faction=<Faction:enum>, "
                "featureToggle=<FeatureToggle>, name='<Name>', desc='<Desc>', icon='<Icon>', "
                "act1=<Act1:enum>, act2=<Act2:enum>, act3=<Act3:enum>, effect1=<Effect1>, effect2=<Effect2>, "
                "effect3=<Effect3>, unType=<UnType:id>, weType=<WeType:id>, duration=<Duration>, "
                "radius=<Radius>, manaCost=<ManaCost>, availableEnum=<AvailableEnum>, order=<Order>, "
                "division=<Division>, flags=<Flags>} <Prototype>"),
       })

RECORD(SelectorType, Battle, "com.holmvik.zarn.entities.battle", 164,
       {
           FIELD(2, ViewTemplate),
           FIELD(3, Relation),
           FIELD(4, Selector),
           FIELD(5, Target),
       })

}  // namespace zarn::inline battle
