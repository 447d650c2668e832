#include "shared/battle/rules/TypeIds.h"

#include "shared/battle/objects/Battle.h"
#include "shared/battle/objects/BattleSide.h"
#include "shared/protocol/dictionaries/Fraction.h"

namespace zarn::BattleAct {

int fullTypeId(const Battle& battle, const BattleSide& side, int typeId, bool hasFaction) {
    if (hasFaction && typeId < BattleConstants::FACTION_ID_DIAP) {
        typeId += (side.Fract->Id - 1) * BattleConstants::FACTION_ID_DIAP;
    }
    if (battle.FeaturesForSnapshot && typeId < BattleConstants::TYPE_ID_DIAP) {
        typeId += side.Id * BattleConstants::TYPE_ID_DIAP;
    }
    return typeId;
}

}  // namespace zarn::BattleAct
