#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// When the current item of a tutorial is shown.

/// The picked building is selected.
struct GAICommandTutorialCheckBuildingSelection : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckBuildingSelection)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialCheckBuildingSetToPosition : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckBuildingSetToPosition)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialCheckCameraOutsideRect : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckCameraOutsideRect)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialCheckMinedArea : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckMinedArea)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};
    std::int8_t Filling{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialCheckObjectivesWindow : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckObjectivesWindow)
    std::int8_t Active{};  // 0: it is closed

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandTutorialCheckSelectedMine : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckSelectedMine)
    int TypeId{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// So many of the picked units are selected.
struct GAICommandTutorialCheckUnitsSelection : SideCommand {
    RECORD_CLASS(GAICommandTutorialCheckUnitsSelection)
    int Count{};
    bool ExactCountMatch{};  // not more of them

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
