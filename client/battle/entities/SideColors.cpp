#include "client/battle/entities/SideColors.h"

#include "client/battle/logic/BattleSides.h"
#include "client/gui/sides/BattleSideColorQueue.h"
#include "shared/battle/state/Battle.h"

namespace zarn::view {

std::map<int, const ClientBattleSideAppearance*> SideAppearancesOf(const Battle& battle) {
    const std::vector<BattleSideFacts> sides = SideFactsOf(battle);
    std::vector<BattleSideColor> reserved;
    for (const BattleSideFacts& side : sides) {
        if (side.Color != 0) reserved.push_back(BattleSideColor(side.Color));
    }
    BattleSideColorQueue colors(battle.Alliances, reserved, battle.Arena() && battle.Alliances.Length() > 2);

    std::map<int, const ClientBattleSideAppearance*> appearances;
    const BattleSideFacts* previous = nullptr;
    for (const BattleSideFacts& side : sides) {
        // In the arena the second side of an alliance only holds units of the first one. It must not use up
        // the colour of another army.
        const bool isReserve = battle.Arena() && previous && previous->AllianceId == side.AllianceId;
        appearances[side.Id] = isReserve ? appearances[previous->Id]
                                         : &colors.GetByColor(BattleSideColor(side.Color), side.AllianceId);
        previous = &side;
    }
    return appearances;
}

}  // namespace zarn::view
