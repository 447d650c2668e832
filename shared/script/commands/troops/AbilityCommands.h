#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Unit;
}

namespace zarn::inline script {

/// Has the picked units stop, hide, or change their state.
struct GAICommandSpecMode : SideCommand {
    RECORD_CLASS(GAICommandSpecMode)
    CONSTANTS(ACT_STOP, ACT_HOLD, ACT_SIEGE_TO, ACT_SIEGE_FROM, ACT_HIDE, ACT_DEFEND, ACT_RESET_SPEED,
              ACT_DONT_SHOOT)

    std::int8_t Act{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void order(Battle& battle, Unit& unit) const;
};

/// Has the first of the picked heroes use its ability.
struct GAICommandHeroAbilityActive : GAICommand {
    RECORD_CLASS(GAICommandHeroAbilityActive)
    int UnitTypeId{};
    std::int16_t X{};  // logic units
    std::int16_t Y{};

    void verifyVariablesSideless(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Makes the abilities of the picked heroes ready.
struct GAICommandResetActiveAbilityCooldown : SideCommand {
    RECORD_CLASS(GAICommandResetActiveAbilityCooldown)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
