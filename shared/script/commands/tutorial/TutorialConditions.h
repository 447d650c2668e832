#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// What the player has to do to finish a tutorial. The view watches for it; see also the conditions on
// buildings and on units.

struct GAICommandTutorialFinishConditionTrue : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionTrue)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Finishes a tutorial without the player.
struct GAICommandTutorialFinishConditionForced : GAICommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionForced)
    int GoToMarkup{};
    int TutorialId{};

    void execute(Battle& battle) override;
};

/// Sends a battle command of that message type.
struct GAICommandTutorialFinishConditionAICommand : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionAICommand)
    int AiCommandType{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionSendAIComm : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionSendAIComm)
    int Type{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionBoostApply : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionBoostApply)
    int TypeId{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionScrollApply : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionScrollApply)
    int TypeId{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionMining : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionMining)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionDemining : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionDemining)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionSuperWeaponUnavailable : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionSuperWeaponUnavailable)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionArenaUnitDiscard : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionArenaUnitDiscard)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionClickIndicator : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionClickIndicator)
    int Type{};  // 1: gold, 2: lumber, 3: food, 4: mana, 5: the timer

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialFinishConditionObjectivesWindow : SideCommand {
    RECORD_CLASS(GAICommandTutorialFinishConditionObjectivesWindow)
    std::int8_t Active{};  // 0: it is to be opened and closed again

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
