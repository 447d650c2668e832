#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

enum class BuildingTypeEnum : int;
enum class UnitTypeEnum : int;
struct Battle;

/// A unit as a checksum saw it.
struct CRCInfoUnit : IObject {
    RECORD_CLASS(CRCInfoUnit)
    int Id{};
    int Idee{};  // the unit's id
    UnitTypeEnum Type{};
    int X{};  // logic units
    int Y{};
    int Life{};
};

/// A building as a checksum saw it.
struct CRCInfoBuilding : IObject {
    RECORD_CLASS(CRCInfoBuilding)
    int Id{};
    int Idee{};  // the building's id
    BuildingTypeEnum Type{};
    int Life{};
};

/// A side as a checksum saw it.
struct CRCInfoSide : IObject {
    RECORD_CLASS(CRCInfoSide)

    static constexpr int UN_COUNT_INIT = 50;
    static constexpr int UN_COUNT_INC = 15;
    static constexpr int BU_COUNT_INIT = 25;
    static constexpr int BU_COUNT_INC = 10;

    int Id{};
    int Idee{};  // the side's id
    int Gold{};
    int Income{};
    int Ensupply{};
    int Endemand{};
    int FoodDemand{};
    int FoodSupply{};
    int PortalEnergy{};
    // The arrays are used again and again; only so many of their members count.
    int Uncount{};
    Array<Ref<CRCInfoUnit>> Units;
    int Bucount{};
    Array<Ref<CRCInfoBuilding>> Buildings;

    CRCInfoSide();
    /// Makes room for so many.
    void validateUnits(int unCount);
    void validateBuildings(int buCount);
    std::string ToString() const override;
};

/// A checksum of the battle's state and what it was made of.
struct CRCInfo : IObject {
    RECORD_CLASS(CRCInfo)
    int Tick{};
    std::int8_t Side{};  // that made it
    int CrcEconomic{};
    int CrcTactic{};
    int CrcCommands{};
    Map<int, Ref<CRCInfoSide>> Sides;  // by side id; players only
    List<Text> Commands;               // those since the last checksum
    List<Text> CommandsAddon;          // more about each of them

    CRCInfo() = default;
    /// With room for the details of the battle's players.
    explicit CRCInfo(const Battle& battle);
};

}  // namespace zarn::inline battle
