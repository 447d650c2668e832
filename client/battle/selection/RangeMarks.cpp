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

void ScrollDefenceMarks::Update() {
    std::vector<const ClientBuilding*> towers;
    std::ranges::copy_if(Entities().Buildings, std::back_inserter(towers),
                         [this](const ClientBuilding* building) {
                             return IsWardingOffScrolls(*building) && building->IsKnownToUser() &&
                                    BattleEntityUtils::GetOurRelation(building->Side()) == m_relation;
                         });
    if (towers == m_towers) return;
    m_towers = std::move(towers);
    m_marks.Clear();
    for (const ClientBuilding* tower : m_towers)
        m_marks.AddCircle(tower->GetTransform(), TowerProtectRadius(tower->Side()), Mark::Protection);
}

}  // namespace zarn::view
