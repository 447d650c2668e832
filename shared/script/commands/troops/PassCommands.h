#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Gives what belongs to a bot base, or is picked, to another side or base.
struct PassCommand : SideCommand {
    std::int8_t BaseFrom{};
    int SideTo{};
    std::int8_t BaseTo{};
    std::int8_t Picked{};  // not 0: the picked ones

    void incrementSideMap(Map<int, int>& sidesMap) const override;
    void verifyVariables(Battle& battle) override;

 protected:
    bool CanPass(const Battle& battle) const;
};

struct GAICommandPassUnits : PassCommand {
    RECORD_CLASS(GAICommandPassUnits)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

struct GAICommandPassBuildings : PassCommand {
    RECORD_CLASS(GAICommandPassBuildings)
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
