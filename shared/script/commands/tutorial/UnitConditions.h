#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// What the player has to do with the picked units to finish a tutorial.

struct GAICommandTutorialFinishConditionUnitsSelected : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsSelected)
    int Count{};
    bool ExactCountMatch{};  // not more of them

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitGroupSet : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitGroupSet)
    int GroupIndex = 1;
    int Count{};
    bool ExactCountMatch{};  // not more of them

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitsMoved : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsMoved)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitsSpec : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsSpec)
    int State{};  // the view's number for siege mode, hiding and the like

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitsHealth : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsHealth)
    int Percent{};
    bool CheckIfGreater{};  // at least that much, not at most

    void execute(Battle& battle) override;
};

struct GAICommandTutorialFinishConditionUnitRepair : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitRepair)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionUnitBombersTargeting : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitBombersTargeting)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionHeroActiveAbility : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionHeroActiveAbility)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionHeroPassiveAbility : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionHeroPassiveAbility)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
