#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// The rules for a side's workers.
struct PeasantType : Entity {
    RECORD_CLASS(PeasantType)

    // Harvest
    int HarvestGoldTime{};  // ticks inside the mine
    int HarvestGoldAmount{};
    int HarvestLumberTime{};
    int HarvestLumberAmount{};
    int UnloadTime{};

    // Building and repair: percentages of the full price and time
    int ConstructionBonus{};
    int NextInConstructionPerc{};
    int RepairBuildingPricePerc{};
    int RepairBuildingTimePerc{};
    int RepairUnitPricePerc{};
    int RepairUnitTimePerc{};

    // Search
    int SearchStorageRadius{};
    int SearchBuilderRadius{};       // of the first step; each step looks that much further
    int SearchBuilderRadiusCount{};  // 0 stands for 3 steps
    int SearchMineRadius{};
    int HarvestTargetTreeRadius{};
};

}  // namespace zarn::inline battle
