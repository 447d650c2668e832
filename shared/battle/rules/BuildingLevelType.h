#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/wire/records/Record.h"

namespace zarn {
struct ProxyEntity;
}

namespace zarn::inline battle {

struct AuraType;
struct UnitType;
struct WeaponType;

ENUM(BuildingLevelAvailableEnum, NOT_AVAILABLE, AVAILABLE, RESEARCHED)

/// One need of a building level: so many buildings of another level.
struct Contribution : IObject {
    RECORD_CLASS(Contribution)
    int Id{};
    std::int8_t Count{};
};

/// A level of a kind of building. Where a field has a twin whose name ends in Init, boosts change the field
/// and the twin keeps the value without them.
struct BuildingLevelType : Prototype {
    RECORD_CLASS(BuildingLevelType)

    // Life and armour
    int Life{};
    std::int16_t Armor{};
    std::int16_t ArmorBonus{};  // by boosts
    ArmorTypeEnum ArmorType{};
    std::int16_t ResistCut{};
    std::int16_t ResistPierce{};
    std::int16_t ResistSmash{};
    std::int16_t ResistExplode{};
    std::int16_t ResistMagic{};
    std::int16_t Regen{};
    std::int16_t RegenInit{};
    std::int16_t Energy{};
    std::int16_t EnergyInit{};
    int RepairPause{};
    std::int16_t RepairPrice{};

    // What it does
    List<Ref<UnitType>> Barracks;  // the units it trains
    List<Ref<WeaponType>> Weapons;
    Ref<AuraType> Aura;
    std::int16_t Food{};  // supply for its side
    int Score{};          // for its destruction

    // Sight, in cells
    int Sight{};
    int SightInit{};
    int CallFriends{};  // units within this distance defend it
    std::int8_t OpenGround{};
    std::int8_t OpenAir{};
    std::int8_t OpenWater{};
    Array<std::int8_t> Opens;  // the three in one
    int Radar{};

    // Price and needs
    int Gold{};
    int Lumber{};
    int TimeConstr{};  // ticks
    int TimeConstrInit{};
    Text Contrib;  // "12*2;15*1": two buildings of level 12 and one of level 15
    List<Ref<Contribution>> ParsedContribs;
    int HqBldLevel{};    // the first level of the building that limits how many there can be
    Array<int> HqCount;  // the limit for each level of that building; above 98 or negative: none
    EntityAvailableEnum AvailableEnum{};
    BuildingLevelAvailableEnum Available{};
    int RankPvp{};

    // What opens it outside of battles
    Ref<Entity> Division;
    Ref<ProxyEntity> DivisionProxy;
    bool OpensByDivision{};
    Ref<Entity> UpgLvl;
    Ref<ProxyEntity> Upg_lvlProxy;
    int VPRStepId{};
    bool OpensByVPRStep{};

    Array<Text> Mesh;

    /// Reads Contrib into ParsedContribs.
    void initContribs();
};

}  // namespace zarn::inline battle
