#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// What the player has to do to finish a tutorial.

struct GAICommandTutorialFinishConditionTrue : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionTrue)
};

/// Finishes a tutorial without the player.
struct GAICommandTutorialFinishConditionForced : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionForced)
    int GoToMarkup{};
    int TutorialId{};
};

// Commands

/// Sends a battle command of that message type.
struct GAICommandTutorialFinishConditionAICommand : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionAICommand)
    int AiCommandType{};
};

struct GAICommandTutorialFinishConditionSendAIComm : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionSendAIComm)
    int Type{};
};

// Buildings. Those without a place or type are about the picked one.

struct GAICommandTutorialFinishConditionBuildingBuild : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingBuild)
    int TypeId{};
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

struct GAICommandTutorialFinishConditionBuildingHealth : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingHealth)
    std::int8_t Health{};  // percent
};

struct GAICommandTutorialFinishConditionBuildingLevel : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingLevel)
    std::int8_t Level{};
};

struct GAICommandTutorialFinishConditionBuildingRepair : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuildingRepair)
};

struct GAICommandTutorialFinishConditionRallyPointSet : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionRallyPointSet)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

struct GAICommandTutorialFinishConditionUnitOrdered : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitOrdered)
    int TypeId{};
};

struct GAICommandTutorialFinishConditionBuyUnitCount : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBuyUnitCount)
    bool SpecifyType = true;  // only units of that type count
    int UnitTypeId{};
    int Count{};
};

// The picked units

struct GAICommandTutorialFinishConditionUnitsSelected : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsSelected)
    int Count{};
    bool ExactCountMatch{};  // not more of them
};

struct GAICommandTutorialFinishConditionUnitGroupSet : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitGroupSet)
    int GroupIndex = 1;
    int Count{};
    bool ExactCountMatch{};  // not more of them
};

struct GAICommandTutorialFinishConditionUnitsMoved : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsMoved)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
};

struct GAICommandTutorialFinishConditionUnitsSpec : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsSpec)
    int State{};  // the view's number for siege mode, hiding and the like
};

struct GAICommandTutorialFinishConditionUnitsHealth : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitsHealth)
    int Percent{};
    bool CheckIfGreater{};  // at least that much, not at most
};

struct GAICommandTutorialFinishConditionUnitRepair : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitRepair)
};

struct GAICommandTutorialFinishConditionUnitBombersTargeting : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionUnitBombersTargeting)
};

struct GAICommandTutorialFinishConditionHeroActiveAbility : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionHeroActiveAbility)
};

struct GAICommandTutorialFinishConditionHeroPassiveAbility : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionHeroPassiveAbility)
};

// Everything else

struct GAICommandTutorialFinishConditionBoostApply : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBoostApply)
    int TypeId{};
};

struct GAICommandTutorialFinishConditionScrollApply : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionScrollApply)
    int TypeId{};
};

struct GAICommandTutorialFinishConditionMining : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionMining)
};

struct GAICommandTutorialFinishConditionDemining : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionDemining)
};

struct GAICommandTutorialFinishConditionSuperWeaponUnavailable : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionSuperWeaponUnavailable)
};

struct GAICommandTutorialFinishConditionArenaUnitDiscard : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionArenaUnitDiscard)
};

struct GAICommandTutorialFinishConditionClickIndicator : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionClickIndicator)
    int Type{};  // 1: gold, 2: lumber, 3: food, 4: mana, 5: the timer
};

struct GAICommandTutorialFinishConditionObjectivesWindow : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionObjectivesWindow)
    std::int8_t Active{};  // 0: it is to be opened and closed again
};

}  // namespace zarn::inline script
