/*
 * Describes the records of a building level and of its needs, and parses the text of those needs.
 * `initContribs` reads Contrib one character at a time and turns each "level*count" into a
 * Contribution whose id lies in the same block of ten thousand as the id of this level. Division
 * and UpgLvl have no number in the record, while their proxies do.
 */
#include "shared/battle/rules/BuildingLevelType.h"

#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/RuleEnums.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::inline battle {

RECORD(Contribution, Battle, "com.holmvik.zarn.entities.battle", 12,
       {
           FIELD(1, Count),
           FIELD(2, Id),
       })

RECORD(BuildingLevelType, Battle, "com.holmvik.zarn.entities.battle", 7,
       {
           FIELD(1, Armor),
           FIELD(2, ArmorBonus),
           FIELD(3, ArmorType),
           FIELD(4, Available),
           FIELD(5, Barracks),
           FIELD(6, CallFriends),
           FIELD(7, Contrib),
           FIELD(8, Energy),
           FIELD(9, EnergyInit),
           FIELD(10, Food),
           FIELD(11, Gold),
           FIELD(12, HqCount),
           FIELD(14, Life),
           FIELD(15, Lumber),
           FIELD(16, Mesh),
           FIELD(17, OpenAir),
           FIELD(18, OpenGround),
           FIELD(19, OpenWater),
           FIELD(20, Opens),
           FIELD(21, Radar),
           FIELD(22, RankPvp),
           FIELD(23, Regen),
           FIELD(24, RegenInit),
           FIELD(25, RepairPause),
           FIELD(26, RepairPrice),
           FIELD(27, ResistCut),
           FIELD(28, ResistExplode),
           FIELD(29, ResistMagic),
           FIELD(30, ResistPierce),
           FIELD(31, ResistSmash),
           FIELD(32, Score),
           FIELD(33, Sight),
           FIELD(34, SightInit),
           FIELD(35, TimeConstr),
           FIELD(36, TimeConstrInit),
           UNSTORED(37, Upgrade, Ref<Entity>),
           FIELD(38, Weapons),
           FIELD(39, Aura),
           FIELD(40, HqBldLevel),
           UNSTORED(41, DivisionEntity, Ref<Entity>),
           FIELD(42, AvailableEnum),
           FIELD(43, DivisionProxy),
           FIELD(44, Upg_lvlProxy),
           FIELD(45, ParsedContribs),
           FIELD(46, OpensByDivision),
           FIELD(47, OpensByVPRStep),
           FIELD(48, VPRStepId),
           TRANSIENT(Division),
           TRANSIENT(UpgLvl),
           TEXT("BuildingLevelType{} <Prototype>"),
       })

void BuildingLevelType::initContribs() {
    // Makes a repeated call replace the needs instead of adding to them.
    ParsedContribs.Clear();
    // Integer division cuts off the last four digits: 31234 gives 30000, so level 12 becomes id
    // 30012.
    const int base = Id / 10000 * 10000;
    int level = 0;
    std::int8_t count = 0;
    // Tells which number the digits belong to: the level before '*', the count after it.
    bool inCount = false;
    // Captures by reference, so it takes level and count as they are at the moment of the call.
    const auto add = [&] {
        const auto contribution = New<Contribution>();
        contribution->Id = base + level;
        contribution->Count = count;
        ParsedContribs.Add(contribution);
    };

    for (const char character : Contrib.Str()) {
        if (character == '*') {
            inCount = true;
        } else if (character == ';' && inCount) {
            // A ';' with no '*' before it ends nothing and the level digits run on: "5;7*2" is
            // read as level 57, count 2. Other characters, such as spaces, are passed over.
            add();
            level = 0;
            count = 0;
            // Without this the digits of the next level would go into the count.
            inCount = false;
        } else if (character >= '0' && character <= '9') {
            const int digit = character - '0';
            if (inCount) {
                // The count is cut to a signed byte after each digit: 200 ends up as -56.
                count = static_cast<std::int8_t>(count * 10 + digit);
            } else {
                level = level * 10 + digit;
            }
        }
    }
    // The last need may lack its ';'. After a closing ';' inCount is false, so nothing is added
    // twice, and a text without '*' gives no needs.
    if (inCount) add();
}

}  // namespace zarn::inline battle
