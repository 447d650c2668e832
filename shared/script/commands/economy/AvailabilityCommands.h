#pragma once
#include "shared/battle/rules/RuleEnums.h"
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIBuildingLevelSet;

/// Says what the side may train, build and cast.
struct GAICommandSetEntitiesAvailability : SideCommand {
    RECORD_CLASS(GAICommandSetEntitiesAvailability)
    List<int> UnitTypes;
    List<int> BuildingTypes;
    List<Ref<GAIBuildingLevelSet>> BuildingLevelTypes;
    List<int> ScrollTypes;
    bool Available{};

    zarn::EntityAvailableEnum EntityAvailableEnum() const {
        return Available ? zarn::EntityAvailableEnum::AVAILABLE
                         : zarn::EntityAvailableEnum::NOT_AVAILABLE_AT_ALL;
    }

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Names the area in which the side may build.
struct GAICommandBuildingSetRestrict : SideCommand {
    RECORD_CLASS(GAICommandBuildingSetRestrict)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Takes building types out of the player's list.
struct GAICommandBuildingHideFromList : SideCommand {
    RECORD_CLASS(GAICommandBuildingHideFromList)
    Array<int> TypeIds;

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
