#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {
enum class RarityEnum : int;
}

namespace zarn::inline battle {

struct Battery;
struct BonusChest;
enum class BuildingStateEnum : int;
enum class ScrollTypeEnum : int;

ENUM(SourceUnitActionEnum, Built = 1, ActiveAbility, PassiveAbility, Lost)
ENUM(InterestZoneEnum, Towers = 1, Wells, Idols, WaterFarms)

// The battle's log of what players did. Types are known by the last four digits of their ids.

/// What a player had when something happened.
struct ProfileStatHistory : IObject {
    RECORD_CLASS(ProfileStatHistory)
    int AccountId{};
    int Tick{};
    int CurrentGold{};
    int CurrentLumber{};
    int CurrentFood{};
    int CurrentFoodMax{};
    int CurrentMana{};
};

/// A building was completed, upgraded or lost.
struct BuildingHistory : IObject {
    RECORD_CLASS(BuildingHistory)
    Ref<zarn::ProfileStatHistory> ProfileStatHistory;
    int BuildingId{};    // its type
    int BuildingTier{};  // its level, from 1 on
    BuildingStateEnum StateEnum{};
};

/// A unit was trained or lost, or a hero used an ability.
struct UnitActionHistory : IObject {
    RECORD_CLASS(UnitActionHistory)
    Ref<zarn::ProfileStatHistory> ProfileStatHistory;
    int UnitId{};  // its type
    zarn::SourceUnitActionEnum SourceUnitActionEnum{};
    bool Hero{};
};

/// A scroll was played.
struct ScrollsHistory : IObject {
    RECORD_CLASS(ScrollsHistory)
    Ref<zarn::ProfileStatHistory> ProfileStatHistory;
    int ScrollId{};
    RarityEnum ScrollRarity{};
    zarn::ScrollTypeEnum ScrollTypeEnum{};
    int ManaCost{};
    int TotalManaSpent{};  // on all scrolls so far
};

/// A flag was captured.
struct InterestZoneCapturedHistory : IObject {
    RECORD_CLASS(InterestZoneCapturedHistory)
    Ref<zarn::ProfileStatHistory> ProfileStatHistory;
    int InterestZoneId{};  // the flag
    zarn::InterestZoneEnum InterestZoneEnum{};
    int X{};  // cell
    int Y{};
};

/// A gold mine ran dry.
struct GoldMineDepletedHistory : IObject {
    RECORD_CLASS(GoldMineDepletedHistory)
    int AccountId{};  // of one who worked it
    int Tick{};
    int X{};  // cell
    int Y{};
};

/// A battery was bought or used.
struct BatteriesChangeHistory : IObject {
    RECORD_CLASS(BatteriesChangeHistory)
    Ref<zarn::ProfileStatHistory> ProfileStatHistory;
    Ref<zarn::Battery> Battery;
    bool ActivateBattery{};
    Map<int, int> BatteriesCountById;
    int CurrentEnergy{};
    int CurrentHard{};
};

/// The chests of a battle.
struct BonusChestHistory : IObject {
    RECORD_CLASS(BonusChestHistory)
    List<Ref<BonusChest>> Chests;
    // By chest id
    Map<int, int> TickByChestId;  // when it came
    Map<int, Ref<ProfileStatHistory>> ProfileStatByCapturedChestId;
    Map<int, List<Ref<ProfileStatHistory>>> AllianceStatByCapturedChestId;  // of all who got something

    void addChest(Ref<BonusChest> chest, int tick);
    void addCapturedChest(int chestId, List<Ref<ProfileStatHistory>> capturedProfile);
};

}  // namespace zarn::inline battle
