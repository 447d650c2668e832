#include "shared/battle/workers/Slots.h"

#include <algorithm>
#include <optional>

#include "shared/battle/buildings/Building.h"
#include "shared/battle/buildings/BuildingPlan.h"
#include "shared/battle/buildings/site/CellArea.h"
#include "shared/battle/buildings/site/Footprint.h"
#include "shared/battle/map/BattleCell.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Coordinate.h"
#include "shared/battle/map/Dynamic.h"
#include "shared/battle/map/ObjectKinds.h"
#include "shared/battle/map/Occupants.h"
#include "shared/battle/map/Placement.h"
#include "shared/battle/map/Searches.h"
#include "shared/battle/paths/Reservations.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/battle/tick/Versions.h"
#include "shared/battle/tick/ViewEnums.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/units/UnitEnums.h"
#include "shared/battle/units/life/Teleport.h"
#include "shared/battle/units/life/UnitLife.h"
#include "shared/battle/workers/GoldMine.h"
#include "shared/battle/workers/Harvest.h"
#include "shared/battle/workers/PeasantInfo.h"
#include "shared/battle/workers/Resources.h"
#include "shared/battle/workers/SiteWork.h"
#include "shared/battle/workers/Work.h"

namespace zarn::inline battle {

namespace {

/// Rings around a mine or building in which a worker who comes out looks for a place first.
constexpr int kExitRadius = 10;

bool hasHqFor(const BattleSide& side, GoldMine& mine) {
    const GoldMineSaturation* saturation = BuildingAct::findSaturation(side, &mine);
    return saturation && saturation->Hq;
}

bool hasRoomFor(Battle& battle, GoldMine& mine, const Unit& un) {
    const auto inside =
        std::ranges::count_if(mine.Slots, [](const Ref<Unit>& slot) { return slot != nullptr; });
    if (inside >= un.Side->PeasantsInGoldMine) return false;
    return !Versions::minesPreferWorkersWithHq(battle) || hasHqFor(*un.Side, mine) ||
           !UnitAct::anySaturatedPeasantReadyToEnterMine(battle, mine);
}

std::optional<Coordinate> findExit(Battle& battle, const Unit& un, const Dynamic& owner, int radius) {
    const GoldMine* mine = ObjectAs<GoldMine>(&owner);
    const CellArea area = mine ? CellArea::of(*mine) : CellArea::of(static_cast<const BuildingPlan&>(owner));
    return CheckAndCalc::snailOutOfSlot(battle, *un.UnType, radius, un.X, un.Y, area.X, area.Y, area.XLast(),
                                        area.YLast(), false);
}

void putBackOnMap(Battle& battle, Unit& un, const Dynamic& owner) {
    const bool cross = isOnCrosscell(un);
    if (!CheckAndCalc::isUnitFreeCell(battle, *un.UnType, un.State, un.X, un.Y, cross)) {
        std::optional<Coordinate> exit = findExit(battle, un, owner, kExitRadius);
        if (!exit) exit = findExit(battle, un, owner, std::max(battle.Map->MapW, battle.Map->MapH));
        if (exit) UnitAct::teleportUnit(battle, un, exit->X, exit->Y, exit->Crosscell);
    } else if (!un.PeasantWalkingThrough) {
        BattleCellBasic& place = battle.Map->placeAt(un.X, un.Y, cross);
        battle.Map->put(place, &un);
        PathAct::occupyCell(battle, un, place, battle.GlobalTick, -1, false);
    }
    UnitAct::addToHash(battle, un);
}

void letOut(Battle& battle, Unit& un, Dynamic& owner) {
    if (un.Task == TaskEnum::GOLD_HARVEST) {
        UnitAct::thinkPeasantOnHarvestInterrupted(battle, un);
        return;
    }
    RemovePeasantFromSlotSystem::process(battle, un, &owner);
    UnitAct::stopPeasant(battle, un);
    un.thinkAt(battle.GlobalTick + 1);
}

}  // namespace

bool UnitAct::putPeasantInSlot(Battle& battle, Unit& un) {
    Dynamic* owner = un.Obj.get();
    if (!owner || !owner->Slots) return false;
    if (un.Peasant->InSlot == owner) return true;
    if (un.hasFlag(UnitFlags::FLAG_JUMPING_DUMMY)) return false;  // it has just been thrown away from there
    if (GoldMine* mine = ObjectAs<GoldMine>(owner); mine && !hasRoomFor(battle, *mine, un)) return false;
    if (const Building* bu = ObjectAs<Building>(owner))
        tryToUnloadCargoBeforeUpgradeOrRepair(battle, un, *bu);

    const int empty = owner->Slots.IndexOf(nullptr);
    (empty >= 0 ? owner->Slots[empty] : owner->Slots.Add(nullptr)) = &un;
    cleanUnitFromMap(battle, un);
    eraseFromHash(battle, un);
    un.Peasant->InSlot = owner;
    battle.CommandAdd->addCommandUnitSlotIn(un);
    return true;
}

bool UnitAct::anySaturatedPeasantReadyToEnterMine(Battle& battle, GoldMine& mine) {
    const BattleMap& map = *battle.Map;
    bool isAnyReady = false;
    CellArea::of(mine).corners().forEachOnBorder([&](int x, int y) {
        const Unit* un =
            map.isCellWithinMap(x, y) ? ObjectAs<Unit>(map.placeAt(x, y, true).Dynamic) : nullptr;
        isAnyReady |= un && un->Life > 0 && un->Peasant && un->Task == TaskEnum::GOLD_HARVEST &&
                      un->IsWithinUndergo() && hasHqFor(*un->Side, mine);
    });
    return isAnyReady;
}

void RemovePeasantFromSlotSystem::process(Battle& battle, Unit& un, Dynamic* slotsOwner) {
    const Ref<Dynamic> owner = slotsOwner;
    const int slot = owner ? owner->Slots.IndexOf(&un) : -1;
    if (slot < 0) return;
    if (slot == owner->Slots.Count() - 1) {
        owner->Slots.RemoveAt(slot);
    } else {
        owner->Slots[slot] = nullptr;
    }

    putBackOnMap(battle, un, *owner);
    PeasantInfo& peasant = *un.Peasant;
    peasant.InSlot = nullptr;
    if (ObjectIs<Building>(owner)) owner->PeasantsCalled.Remove(&un);
    if (un.Task == TaskEnum::GOLD_HARVEST)
        battle.CommandAdd->addCommandUnitCargo(un, peasant.CargoType, peasant.Cargo);
    battle.CommandAdd->addCommandUnitSlotOut(un);
}

void BuildingAct::clearSlots(Battle& battle, Dynamic& dyn, bool /*constructorsOnly*/, bool wasConstructing) {
    for (int slot = 0; slot < dyn.Slots.Count(); ++slot) {
        if (const Ref<Unit> un = dyn.Slots[slot]) letOut(battle, *un, dyn);
    }

    Building* bu = ObjectAs<Building>(&dyn);
    if (!bu) return;
    for (const Ref<Unit>& builder : bu->Builders) {
        if (builder->Peasant)
            UnitAct::peasantAfterConstructionHarvest(battle, *builder, *builder->Peasant, *bu,
                                                     wasConstructing);
    }
    bu->Builders.Clear();
    bu->PeasantsCalled.Clear();
}

void BuildingAct::clearPeasantsCalledList(Battle& battle, List<Ref<Unit>>& list) {
    if (!list) return;
    for (const Ref<Unit>& worker : list) {
        // One that got other work after its call can have died and been erased since.
        if (worker->Peasant) UnitAct::stopPeasant(battle, *worker);
    }
    list.Clear();
}

void BuildingAct::addCommandStopConstructionForCalledPeasants(Battle& battle, Dynamic& dyn,
                                                              PeasantConstructionStopTypeEnum stopType) {
    for (const Ref<Unit>& worker : dyn.PeasantsCalled) {
        if (worker->Peasant) battle.CommandAdd->addCommandUnitStopConstruction(*worker, stopType);
    }
}

}  // namespace zarn::inline battle
