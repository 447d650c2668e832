#include "shared/script/commands/Execution.h"

#include "shared/battle/buildings/Building.h"
#include "shared/battle/commands/AICommErrorCodes.h"
#include "shared/battle/goals/Counters.h"
#include "shared/battle/goals/Flag.h"
#include "shared/battle/goals/Quest.h"
#include "shared/battle/goals/ScriptJumps.h"
#include "shared/battle/map/BattleCell.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Coordinate.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/sides/BattleAlliance.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/sides/ResourceSet.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/units/UnitEnums.h"
#include "shared/battle/workers/PeasantInfo.h"
#include "shared/battle/workers/Slots.h"
#include "shared/script/ScriptState.h"
#include "shared/utils/AbstractLogicLogger.h"

namespace zarn::inline script {

namespace {

const List<Ref<Unit>> kNoUnits;
const List<Ref<Building>> kNoBuildings;

bool expectAtMostOne(const Battle& battle, int count, std::string_view complaint) {
    if (count > 1) battle.Logger->error(fmt::format("{} ({})", complaint, count), complaint);
    return count <= 1;
}

std::optional<Place> requirePassedPlace(const Battle& battle) {
    const Coordinate* place = BattleAct::getCoordSaved(battle, battle.PassCoordCurr);
    if (place) return Place{place->X, place->Y};
    reportFault(battle, "No place was kept", battle.PassCoordCurr);
    return std::nullopt;
}

}  // namespace

void reportFault(const Battle& battle, std::string_view fault, int value) {
    const std::string kind = fmt::format("GAI: {}", fault);
    battle.Logger->error(fmt::format("{} ({}) at command {}", kind, value, battle.Info->Pos), kind);
}

void reportRefusal(const Battle& battle, int result) {
    if (result == AICommErrorCodes::SUCCESS) return;
    battle.Logger->error(
        fmt::format("GAICommand was not executed, error code (AICommErrorCodes): = {}", result));
}

const List<Ref<Unit>>& pickedUnits(const Battle& battle) {
    return battle.QuestDynamics ? battle.QuestDynamics->Units : kNoUnits;
}

const List<Ref<Building>>& pickedBuildings(const Battle& battle) {
    return battle.QuestDynamics ? battle.QuestDynamics->Buildings : kNoBuildings;
}

Building* firstPickedBuilding(const Battle& battle) {
    const List<Ref<Building>>& buildings = pickedBuildings(battle);
    return buildings.IsEmpty() ? nullptr : buildings[0].get();
}

const QuestDynamics* keptSelection(const Battle& battle, int id) {
    return id >= 0 && id < battle.QdList.Length() ? battle.QdList[id].get() : nullptr;
}

bool requireSelection(const Battle& battle) {
    if (!battle.QuestDynamics) battle.Logger->error("Nothing picked");
    return battle.QuestDynamics != nullptr;
}

bool expectUnits(const Battle& battle) {
    if (pickedUnits(battle).IsEmpty()) battle.Logger->error("Nothing picked units");
    return !pickedUnits(battle).IsEmpty();
}

void expectNoUnits(const Battle& battle) {
    if (!pickedUnits(battle).IsEmpty()) battle.Logger->error("Invalid picked units");
}

void expectNoBuildings(const Battle& battle) {
    if (!pickedBuildings(battle).IsEmpty()) battle.Logger->error("Invalid picked buildings");
}

bool expectSingle(const Battle& battle, const List<Ref<Unit>>& units) {
    return expectAtMostOne(battle, units.Count(), "Picked too many units");
}

bool expectSingle(const Battle& battle, const List<Ref<Building>>& buildings) {
    return expectAtMostOne(battle, buildings.Count(), "Picked too many buildings");
}

std::optional<Place> passedPlaceOr(const Battle& battle, int x, int y) {
    return battle.PassCoordState == Battle::PASS_COORD_READ ? requirePassedPlace(battle)
                                                            : startOfSearch(battle, x, y);
}

std::optional<Place> startOfSearch(const Battle& battle, int x, int y) {
    return battle.PassCoordState == Battle::PASS_COORD_WRITE ? requirePassedPlace(battle) : Place{x, y};
}

void passOn(Battle& battle, const Ref<Coordinate>& place) {
    if (battle.PassCoordState == Battle::PASS_COORD_READ)
        battle.PassCoordSaved.Set(battle.PassCoordCurr, place);
}

bool requireOnMap(const Battle& battle, int x, int y, int w, int h) {
    const bool fitsAcross = x >= 0 && x <= battle.Map->MapW - w;
    const bool fitsDown = y >= 0 && y <= battle.Map->MapH - h;
    if (!fitsAcross || !fitsDown) reportFault(battle, "A place lies beyond the map", fitsAcross ? y : x);
    return fitsAcross && fitsDown;
}

int groundFor(int occupation) {
    return occupation == static_cast<int>(OccupationEnum::LAND) ? BattleCell::PASS_GROUND
                                                                : BattleCell::PASS_WATER;
}

Riches resourceSetOr(const Battle& battle, int resourceSetId, Riches otherwise) {
    const Ref<ResourceSet> set =
        resourceSetId > 0 ? battle.ResourceSets.GetOr(resourceSetId, nullptr) : nullptr;
    return set ? Riches{set->Gold, set->Lumber} : otherwise;
}

BattleAlliance& allianceOf(const Battle& battle, const BattleSide& side) {
    return *battle.Alliances[side.Alliance];
}

Counter* requireCounter(const Battle& battle, const BattleSide& side, int id) {
    Counter* counter = side.Counters.GetOr(id, nullptr).get();
    if (!counter) reportFault(battle, "Unknown counter", id);
    return counter;
}

void callOutside(Battle& battle, Unit& unit) {
    if (unit.PeasantInSlot()) RemovePeasantFromSlotSystem::process(battle, unit, unit.Peasant->InSlot.get());
}

}  // namespace zarn::inline script
