#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// What the player has to do with buildings to finish a tutorial. Conditions without a place or type are about
// the picked one.

struct GAICommandTutorialFinishConditionBuildingBuild : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingBuild)
    int TypeId{};
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionBuildingHealth : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingHealth)
    std::int8_t Health{};  // percent

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionBuildingLevel : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingLevel)
    std::int8_t Level{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionBuildingRepair : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingRepair)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionRallyPointSet : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionRallyPointSet)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitOrdered : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitOrdered)
    int TypeId{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionBuyUnitCount : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuyUnitCount)
    bool SpecifyType = true;  // only units of that type count
    int UnitTypeId{};
    int Count{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
