#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Shows, hides or locks one element of the battle's screen.
struct BattleUISwitcherItem : IObject {
    RECORD_CLASS(BattleUISwitcherItem)
    Text Name;
    bool Value{};            // shown
    bool NotInteractable{};  // shown, and answers only with the hint
    int HintStringId{};
};

struct BattleUISwitcher : IObject {
    RECORD_CLASS(BattleUISwitcher)
    Array<Ref<BattleUISwitcherItem>> Items;
};

struct GAICommandUISwitcher : SideCommand {
    RECORD_CLASS(GAICommandUISwitcher)
    Ref<BattleUISwitcher> UISwitcher;

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandGUILayoutReset : SideCommand {
    RECORD_CLASS(GAICommandGUILayoutReset)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandLongTapEnable : GAICommand {
    RECORD_CLASS(GAICommandLongTapEnable)
    void execute(Battle& battle) override;
};

struct GAICommandSelectionClear : GAICommand {
    RECORD_CLASS(GAICommandSelectionClear)
    void execute(Battle& battle) override;
};

struct GAICommandSendAnalyticStep : GAICommand {
    RECORD_CLASS(GAICommandSendAnalyticStep)
    int StepId{};

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandRaiseSoundEvent : SideCommand {
    RECORD_CLASS(GAICommandRaiseSoundEvent)
    Text SoundEventReference;
    int X{};  // the cell where it sounds
    int Y{};
    int SoundEventIdentifier{};  // 0: nobody needs to know that it was played

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Changes the light.
struct GAICommandSunSet : GAICommand {
    RECORD_CLASS(GAICommandSunSet)
    int RotationX{};  // degrees
    int RotationY{};
    int RotationZ{};  // the easing of the change
    float LightIntensity{};
    float ShadowsStrength{};
    Text ColorCode;  // as in HTML
    int MoveDuration{};

    void verifyVariablesSideless(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// This and the next keep the player from one way to move during the current tutorial.
struct GAICommandUnitAssaultMoveDisable : SideCommand {
    RECORD_CLASS(GAICommandUnitAssaultMoveDisable)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandUnitForcedMoveDisable : SideCommand {
    RECORD_CLASS(GAICommandUnitForcedMoveDisable)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandSetUnitsHiringEnabled : GAICommand {
    RECORD_CLASS(GAICommandSetUnitsHiringEnabled)
    bool HiringEnabled{};
    int HiringType{};  // 0: in buildings

    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
