/*
 * Completes a short type id with the parts for its faction and its side.
 */
#include "shared/battle/rules/TypeIds.h"

#include "shared/battle/rules/Fraction.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"

namespace zarn::inline battle::BattleAct {

int FullTypeId(const Battle& battle, const BattleSide& side, int typeId, bool hasFaction) {
    // An id at or past the span already has its faction part and stays as it is. This step must
    // come first: a side's part would lift the id past this limit.
    if (hasFaction && typeId < BattleConstants::FACTION_ID_DIAP) {
        typeId += (side.Fract->Id - 1) * BattleConstants::FACTION_ID_DIAP;
    }
    if (battle.FeaturesForSnapshot && typeId < BattleConstants::TYPE_ID_DIAP) {
        // Kind 7 for faction 2 and side 3 becomes 1007 above and 31007 here.
        typeId += side.Id * BattleConstants::TYPE_ID_DIAP;
    }
    return typeId;
}

}  // namespace zarn::inline battle::BattleAct
