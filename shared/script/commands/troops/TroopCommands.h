#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Unit;
}

namespace zarn::inline script {

/// Sends the units of a bot base to a cell.
struct GAICommandTroopMove : SideCommand {
    RECORD_CLASS(GAICommandTroopMove)
    int X{};
    int Y{};
    std::int8_t Forced{};  // 1: they pass by their enemies
    std::int8_t Base{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void tryPeasantSendToWork(Battle& battle, Unit& unit) const;
};

/// Sends the picked units against a kept selection.
struct GAICommandTroopAttack : SideCommand {
    RECORD_CLASS(GAICommandTroopAttack)
    int PickIdToAttack{};

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Shows an animation of the picked units. The view knows what the numbers mean.
struct GAICommandTroopPlayAnimation : SideCommand {
    RECORD_CLASS(GAICommandTroopPlayAnimation)
    std::int16_t AnimationType{};
    std::int16_t IsMoving{};
    std::int16_t AbilityType{};
    std::int16_t DeathType{};
    std::int16_t WeaponIndex{};
    float Multiplier{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
