#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

// Darkening the screen, but for what the player is to look at.

struct GAICommandDarkenWidget : SideCommand {
    RECORD_CLASS(GAICommandDarkenWidget)
    Text WidgetName;
    List<Text> WidgetNames;  // when it has members, they count in place of WidgetName

    bool useNewList() const { return !WidgetNames.IsEmpty(); }
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    List<Text> LitWidgets() const;
};

struct GAICommandDarkenMapArea : SideCommand {
    RECORD_CLASS(GAICommandDarkenMapArea)
    std::int16_t X{};  // cells
    std::int16_t Y{};
    std::int16_t W{};
    std::int16_t H{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// The picked unit or building stays as it is.
struct GAICommandDarkenBuUn : SideCommand {
    RECORD_CLASS(GAICommandDarkenBuUn)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandScreenDimmer : GAICommand {
    RECORD_CLASS(GAICommandScreenDimmer)
    bool DimEnabled{};

    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
