#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// This and its cancellation are about the picked units and buildings.
struct GAICommandRepair : SideCommand {
    RECORD_CLASS(GAICommandRepair)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandRepairCancel : SideCommand {
    RECORD_CLASS(GAICommandRepairCancel)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandRepairAcceleration : SideCommand {
    RECORD_CLASS(GAICommandRepairAcceleration)
    int Value{};  // percent of the time that is saved

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Sets the life of the picked units and buildings; at 0 they die.
struct GAICommandHealth : SideCommand {
    RECORD_CLASS(GAICommandHealth)
    std::int8_t Health{};  // percent

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Lets the picked units and buildings take less damage.
struct GAICommandDamageReduce : SideCommand {
    RECORD_CLASS(GAICommandDamageReduce)
    Array<int> Values;  // percent, by WeaponDamageTypeEnum

    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
