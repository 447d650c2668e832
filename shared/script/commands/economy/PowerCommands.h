#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct ScrollType;
}

namespace zarn::inline script {

/// Gives the side boosts for nothing.
struct GAICommandBoostAdd : SideCommand {
    RECORD_CLASS(GAICommandBoostAdd)
    int BoostId{};
    int Count = 1;
    std::int8_t Activate{};  // not 0: one is used at once

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Gives the side scrolls for nothing.
struct GAICommandScroll : SideCommand {
    RECORD_CLASS(GAICommandScroll)
    CONSTANTS(ACTIVATE_NONE, ACTIVATE_ANYWAY, ACTIVATE_MANA_AND_COOLDOWN_VALIDATION)

    int ScrollId{};
    int Count = 1;
    std::int8_t Activate{};  // whether one is cast at once
    int X{};                 // logic units
    int Y{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    bool MayCast(Battle& battle, const BattleSide& side, const ScrollType& type, int objId) const;
};

/// Casts a scroll that the side has.
struct GAICommandSpendScroll : SideCommand {
    RECORD_CLASS(GAICommandSpendScroll)
    int ScrollId{};
    int X{};
    int Y{};

    void verifyVariablesSideless(Battle& battle) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
