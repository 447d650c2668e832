#include "server/battle/RecentSight.h"

#include "shared/battle/buildings/site/CellArea.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/fog/Fog.h"
#include "shared/battle/fog/Visibility.h"
#include "shared/battle/powers/CastPoint.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/TypeIds.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/FogInfo.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/sides/Scrolls.h"
#include "shared/battle/state/units/Unit.h"

namespace zarn::server {
namespace {

/// On a slow line a player still sees what is hidden here by now.
constexpr int kTicksRemembered = 100;
/// In cells. The middle of a scroll may lie so far from where the player has aimed.
constexpr int kNear = 2;

/// One that lights up the fog goes anywhere, and one for a fallen hero has no place.
bool NeedsSight(const ScrollType& type) { return type.Selector && type.Act1 != ScrollActEnum::FOG_OPENER; }

}  // namespace

void RecentSight::Remember(const Battle& battle) {
    const BattleMap& map = *battle.Map;
    m_lastSeen.resize(battle.Fogs.Count(), std::vector(map.MapW * map.MapH, -kTicksRemembered - 1));
    m_unitsLastSeen.resize(battle.Fogs.Count());
    for (int group = 0; group < battle.Fogs.Count(); ++group) {
        CellArea{0, 0, map.MapW, map.MapH}.ForEach([&](int x, int y) {
            if (FogAct::IsOpen(battle.Fogs[group]->Fog, x, y))
                m_lastSeen[group][y * map.MapW + x] = battle.GlobalTick;
        });
        for (const Ref<BattleSide>& side : battle.SidesOrdered) {
            for (const Ref<Unit>& unit : side->Units) {
                if (unit && !unit->PreUnit() && UnitAct::objVisible(battle, *unit, group))
                    m_unitsLastSeen[group][unit->Id] = battle.GlobalTick;
            }
        }
    }
}

bool RecentSight::HasSeen(const BattleSide& side, const CellArea& area, const Battle& battle) const {
    const std::vector<int>& lastSeen = m_lastSeen.at(side.FogPos);
    return area.Grown(kNear).Any([&](int x, int y) {
        return battle.Map->isCellWithinMap(x, y) &&
               battle.GlobalTick - lastSeen[y * battle.Map->MapW + x] <= kTicksRemembered;
    });
}

bool RecentSight::HasSeen(const BattleSide& side, const Dynamic* target, const Battle& battle) const {
    if (const auto* const building = ObjectAs<Building>(target))
        return HasSeen(side, CellArea::Of(*building->BuType, building->X, building->Y), battle);
    if (!ObjectIs<Unit>(target)) return true;
    // It may have walked into the fog since.
    const std::map<int, int>& lastSeen = m_unitsLastSeen.at(side.FogPos);
    const auto found = lastSeen.find(target->Id);
    return found != lastSeen.end() && battle.GlobalTick - found->second <= kTicksRemembered;
}

bool RecentSight::Allows(const Battle& battle, const AIComm& order) const {
    const auto* const cast = dynamic_cast<const AICommScroll*>(&order);
    const BattleSide* const side = cast ? battle.FindSide(cast->SideId) : nullptr;
    const Ref<Scroll>* const scroll =
        side ? side->Scrolls.Find(BattleAct::getTypeId(cast->ScrollId, false)) : nullptr;
    if (!scroll || !NeedsSight(*(*scroll)->Type)) return true;
    const LogicPoint point = NearestOnMap(*battle.Map, {cast->X, cast->Y});
    return HasSeen(*side, {point.CellX(), point.CellY()}, battle) &&
           HasSeen(*side, battle.FindDynamic(cast->ObjId), battle);
}

}  // namespace zarn::server
