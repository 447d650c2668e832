/*
 * Holds the numbers that apply to a whole faction, and the bundle that joins them with the unit,
 * building, weapon, mine and scroll types that belong to it. Both types are almost pure data: the
 * numeric fields start at zero, and the one query reads the faction's enum value out of the
 * record's id. Types from other rule tables appear here through Ref alone, so the header declares
 * them without including them, and code that looks inside one needs that type's own header.
 */
#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {

struct HeroParam;
struct PeasantType;
struct AbilityType;
struct AuraType;
struct BuffType;
struct BuildingLevelType;
struct BuildingType;
struct MineType;
struct ScrollType;
struct UnitStateType;
struct UnitType;
struct WeaponType;

/// A faction: what holds for every side that plays it.
struct Fraction : Entity {
    RECORD_CLASS(Fraction)
    Text Name;

    // Economy and supply
    int IncomeHqBase{};
    int IncomeHqInc{};
    int IncomeScBase{};
    // The narrow fields of this record limit what the content can hold: an int8_t keeps -128 to
    // 127, so 200 stored here would turn into -56. Look at the width before raising a value.
    std::int8_t IncomeScDecr{};
    int SupplyLimit{};
    int FoodSupplyFlagBonus{};
    std::int8_t HqUnitsBase{};
    std::int8_t HqUnitsInc{};
    int PeasantsInGoldMine{};

    // Construction and repair; delays in ticks
    int ConstrRadius{};
    std::int8_t ConstrAcc{};
    int HqRadius{};
    std::int16_t RepairAcc{};
    // Sixteen bits hold at most 32767 ticks, while RegenerationDelay below is a full int.
    std::int16_t RepairDelay{};
    int RepairHpPerTick{};
    int RegenerationDelay{};

    // The walls that a player places before the battle
    int DeployPoints{};
    std::int16_t DeployGold{};
    std::int16_t DeployLumber{};
    std::int16_t DeployFood{};
    int DeployConstrTime{};
    int DeployActiveTime{};

    // Mana and scrolls
    int ManaStart{};
    int ManaMax{};
    int ManaMaxTower{};
    int ManaRegen{};
    int ManaRegenWell{};
    int TowerProtectRadius{};
    int ScrollCooldown{};
    int ScrollUnitDx{};

    // Fighting
    int ArmorCoeff{};
    Array<int> EnemyPriority;
    std::int16_t FlagAttackRadius{};
    std::int16_t FlagAttackBonus{};
    std::int16_t BlindTime{};
    std::int8_t BlindEffect{};
    std::int16_t UnderwaterDmg{};
    std::int16_t NuclearFlightTime{};
    std::int16_t NuclearDetectDelay{};
    std::int8_t RocketLife{};
    std::int8_t PsionicAttackEnergy{};
    std::int8_t WarnRadius{};

    // Forests
    std::int16_t ForestFireDistDrop{};
    std::int8_t ForestSightDrop{};
    std::int8_t ForestSpeedDecr{};
    Ref<BuffType> ForestBuff;

    // Aircraft
    std::int8_t FlightAccelerateLen{};
    std::int8_t BomberMult{};
    std::int8_t BomberStraight{};
    std::int8_t FighterStraight{};
    int FighterBoomDist{};
    std::int8_t FighterMinEnergy{};
    int PlaneEnergyForTakeOff{};
    int PlaneEnergyMinForTakeOff{};
    std::int8_t PlaneNoEnergyFlightDecrPerc{};

    // Places on an airfield
    int AirfieldDx0{};
    // Four places are spread over twelve fields. The digit at the end ties them together: place 2
    // is AirfieldDx2, AirfieldDy2 and AirfieldRot2, so another place would need one more field in
    // each of the three groups.
    int AirfieldDx1{};
    int AirfieldDx2{};
    int AirfieldDx3{};
    int AirfieldDy0{};
    int AirfieldDy1{};
    int AirfieldDy2{};
    int AirfieldDy3{};
    int AirfieldRot0{};
    int AirfieldRot1{};
    int AirfieldRot2{};
    int AirfieldRot3{};

    // Single kinds of units
    int ChampionSpurtDistMin{};
    int ChampionSpurtDistMax{};
    int ChampionSpurtSpeed{};
    int ChampionSpurtRotateSpeed{};
    int ChampionSpurtRotateTotal{};
    int ChampionSpurtDamageBonusMin{};
    int ChampionSpurtDamageBonusMax{};
    int ShieldOrcAngle{};
    int ShieldOrcDamageReduce{};
    std::int16_t ShieldFogActEnergy{};
    int ShieldFogBonus{};
    int ShieldFogRadius{};
    int CarrierInterceptorAmount{};
    int CarrierInterceptorDelay{};
    int CarrierAttackDistance{};
    int NewZombieLifePerc{};
    int NewZombieRaiseDuration{};
    int CorpseRaisingTime{};
    int DarkArcherDmgDecr{};
    int DrillOngroundMove{};
    int IceballFreezeCount{};
    int GhostRiderRealStateMove{};
    int MirrorImageLifeDuration{};
    int SuiciderSplitRadius{};
    int FollowerCheckRadius{};
    std::int8_t JumpDelay{};
    std::int8_t JumpVelocity{};
    Ref<BuffType> ShipRegenBuff;

    // The map and its neutral units
    std::int8_t ChestRadius{};
    std::int16_t ContainerCaptureTime{};
    int NeutralAsleepEngage{};
    int NeutralAsleepDelay{};
    int AdventureSlotCooldown{};
    int ClosedAreaSize{};

    // The scripted opponent
    int GaiInterval{};
    int SiegeHp{};

    // Ratings
    int MatchingRatingInit{};
    int MatchingRatingMin{};
    int MatchingRatingMax{};
    int MatchingRatingSensitivityCoeff{};
    int MatchingRatingBonusCoeff{};
    int VisualRatingLossMin{};
    int VisualRatingLossMax{};
    int VisualRatingWinMin{};
    int VisualRatingWinMax{};

    // How many upgrades there are
    std::int16_t UpgInfCount{};
    std::int16_t UpgVeh1Count{};
    std::int16_t UpgVeh2Count{};
    std::int16_t UpgAviaCount{};
    std::int16_t UpgNavCount{};
    std::int16_t UpgBld1Count{};
    std::int16_t UpgBld2Count{};
    std::int16_t UpgBld3Count{};

    // Declaring the constructor below takes away the implicit default one, so it is asked for
    // here.
    Fraction() = default;
    // Id is inherited, and an initializer list can name only direct bases and the class's own
    // members, so it is assigned in the body. The numeric fields stay at zero: the result has an
    // identity but no rule values yet.
    explicit Fraction(int id) { Id = id; }

    // The id doubles as the enum value, so record ids and FactionEnum must keep the same numbers.
    // The cast checks nothing: an id without an enumerator comes back as a value that equals none
    // of them. FullTypeId computes with a faction's id too, and there faction 1 adds nothing and
    // faction 2 adds one span.
    FactionEnum Type() const { return static_cast<FactionEnum>(Id); }
};

/// A faction with the battle rules that belong to it.
struct FractionConfiguration : IObject {
    RECORD_CLASS(FractionConfiguration)
    Ref<zarn::Fraction> Fraction;
    List<Ref<UnitType>> UnitTypes;
    List<Ref<UnitStateType>> UnitStateTypes;
    List<Ref<BuildingType>> BuildingTypes;
    // A set where its neighbours are lists, so an entry is in it at most once and code cannot go
    // by its position.
    Set<Ref<BuildingLevelType>> BuildingLevelTypes;
    List<Ref<WeaponType>> WeaponTypes;
    List<Ref<MineType>> Mines;
    Map<int, Ref<ScrollType>> ScrollTypes;
    List<Ref<AuraType>> AuraTypes;
    List<Ref<AbilityType>> AbilityTypes;
    // The member has the same name as its type, so the type is written with its namespace to keep
    // the two apart inside this class. The short form zarn::HeroParam works because battle is an
    // inline namespace.
    Ref<zarn::HeroParam> HeroParam;
    Ref<zarn::PeasantType> PeasantType;
};

}  // namespace zarn::inline battle
