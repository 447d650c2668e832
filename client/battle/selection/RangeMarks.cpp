#include "client/battle/selection/RangeMarks.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/input/InputSurroundings.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

using BattleMap3DUtils::LogicSizeToWorldSize;

void RangeMarks::AddWeaponsAndAura(GroundMarkSet& marks, const Transform& building,
                                   const BuildingLevelType& level) {
    std::set<int> ranges;
    for (const Ref<WeaponType>& weapon : level.Weapons) ranges.insert(weapon->DistanceOriginal);
    for (const int range : ranges) marks.AddCircle(building, LogicSizeToWorldSize(range), Mark::Range);
    if (level.Aura) marks.AddCircle(building, LogicSizeToWorldSize(level.Aura->Radius), Mark::Aura);
}

void RangeMarks::AddScrollDefences(GroundMarkSet& marks, BattleSideRelation relation) {
    for (const ClientBuilding* building : Entities().Buildings) {
        if (IsWardingOffScrolls(*building) && building->IsKnownToUser() &&
            BattleEntityUtils::GetOurRelation(building->Side()) == relation)
            marks.AddCircle(building->GetTransform(), TowerProtectRadius(building->Side()), Mark::Protection);
    }
}

}  // namespace zarn::view
