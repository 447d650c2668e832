#pragma once
#include "shared/wire/records/Record.h"

// How units, buildings and scrolls get better, level by level.

namespace zarn::inline battle {
struct BuildingType;
struct ScrollType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn {

struct CardType;
struct FunctionDescriptor;

/// What an upgrade is for.
ENUM(UpgradeTypeEnum, UNIT = 1, BUILDING = 2, SCROLL = 3)

/// One level that a player can buy.
struct UpgradeLevel : Entity {
    RECORD_CLASS(UpgradeLevel)
    UpgradeTypeEnum Type{};
    int OwnerId{};  // the unit, building or scroll
    int Level{};    // that the owner reaches
    int Lvl{};      // of two levels that an account has for one owner, the higher one counts
    Array<Ref<FunctionDescriptor>> Actions;

    // The price
    Ref<CardType> Card;
    int CostCards{};  // none below 1
    int CostBooks{};
    int CostSoft{};
    int CostHard{};

    // What it takes
    Ref<UpgradeLevel> ReqLvl;
    int ReqLeague{};
    int ScrollXp{};  // the experience at which a scroll reaches the level

    int EarnXp{};
};

/// All levels of one owner, the lowest first.
struct Upgrade : IObject {
    RECORD_CLASS(Upgrade)
    List<Ref<UpgradeLevel>> UpgradeLevels;

    Upgrade() = default;
    explicit Upgrade(List<Ref<UpgradeLevel>> levels) : UpgradeLevels(std::move(levels)) {}
};

struct UpgradeUnit : Upgrade {
    RECORD_CLASS(UpgradeUnit)
    Ref<UnitType> Owner;

    UpgradeUnit() = default;
    UpgradeUnit(List<Ref<UpgradeLevel>> levels, Ref<UnitType> owner)
        : Upgrade(std::move(levels)), Owner(std::move(owner)) {}
};

struct UpgradeBuilding : Upgrade {
    RECORD_CLASS(UpgradeBuilding)
    Ref<BuildingType> Owner;

    UpgradeBuilding() = default;
    UpgradeBuilding(List<Ref<UpgradeLevel>> levels, Ref<BuildingType> owner)
        : Upgrade(std::move(levels)), Owner(std::move(owner)) {}
};

struct UpgradeScroll : Upgrade {
    RECORD_CLASS(UpgradeScroll)
    Ref<ScrollType> Owner;

    UpgradeScroll() = default;
    UpgradeScroll(List<Ref<UpgradeLevel>> levels, Ref<ScrollType> owner)
        : Upgrade(std::move(levels)), Owner(std::move(owner)) {}
};

}  // namespace zarn
