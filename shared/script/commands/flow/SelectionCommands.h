#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Building;
struct QuestDynamics;
struct Unit;
}  // namespace zarn::inline battle

namespace zarn::inline script {

/// Picks units or buildings, for the commands that work with what is picked.
struct PickCommand : SideCommand {
    CONSTANTS(TYPE_ANY, TYPE_CATEGORY, TYPE_EXACT)

    std::int8_t Id{};    // the place where the selection is kept
    std::int8_t Olds{};  // 1: in addition to those that are picked

    // What is picked
    std::int8_t Type{};
    int Subtype{};       // a category, or a unit or building type, as Type says
    std::int8_t Base{};  // the bot base; -1 for any
    int X{};             // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Amount{};  // the most; 0: all

 protected:
    bool FitsBase(int base) const;
    bool FitsType(int category, int typeId) const;
    bool FitsArea(const Battle& battle, int x, int y) const;
    void VerifyKind() const;
    void VerifyExtent() const;
    QuestDynamics& OpenSelection(Battle& battle) const;
};

struct GAICommandPickUnits : PickCommand {
    RECORD_CLASS(GAICommandPickUnits)
    CONSTANTS(MODE_SIMPLE, MODE_CUTE_ONLY, MODE_COMBINED)

    std::int8_t Mode{};  // those who are there, those who are still to come, or both

    /// Whether it is of the base and the type, and in the area.
    bool Fits(const Battle& battle, const Unit& unit) const;
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void PickPresent(const Battle& battle, const BattleSide& side, QuestDynamics& selection) const;
    void AwaitDropped(BattleSide& side, QuestDynamics& selection);
};

struct GAICommandPickBuildings : PickCommand {
    RECORD_CLASS(GAICommandPickBuildings)
    std::int8_t Upg{};  // the level, 1 for the first; 0 for any
    bool IgnoreConstructingBuildings{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    bool ignoreBuildingInPick(const Battle& battle, const Building* building) const;
};

/// Picks again what was kept.
struct GAICommandPickLoad : GAICommand {
    RECORD_CLASS(GAICommandPickLoad)
    std::int8_t Id{};

    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Has the following commands use the place of a markup call, or a kept one, in place of their own.
struct GAICommandPassCoord : GAICommand {
    RECORD_CLASS(GAICommandPassCoord)
    std::int8_t State{};  // of Battle::PassCoordState
    int Curr{};           // the kept place; below 0 for that of the call

    void execute(Battle& battle) override;
};

}  // namespace zarn::inline script
