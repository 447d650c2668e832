#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

// Workers inside a gold mine or a site are off the map.

namespace zarn::inline battle {

enum class PeasantConstructionStopTypeEnum : int;
struct Battle;
struct Dynamic;
struct GoldMine;
struct Unit;

namespace UnitAct {
/// Whether the worker is inside its target now.
bool putPeasantInSlot(Battle& battle, Unit& un);
/// Whether a worker waits at the mine whose side has a headquarters for it.
bool anySaturatedPeasantReadyToEnterMine(Battle& battle, GoldMine& mine);
}  // namespace UnitAct

namespace RemovePeasantFromSlotSystem {
/// Puts the worker back on the map, if it is inside that object.
void process(Battle& battle, Unit& un, Dynamic* slotsOwner);
}  // namespace RemovePeasantFromSlotSystem

namespace BuildingAct {
/// Lets all workers out, and a building's builders go. `constructorsOnly` makes no difference.
void clearSlots(Battle& battle, Dynamic& dyn, bool constructorsOnly, bool wasConstructing);
/// Stops the workers and empties the list.
void clearPeasantsCalledList(Battle& battle, List<Ref<Unit>>& list);
void addCommandStopConstructionForCalledPeasants(Battle& battle, Dynamic& dyn,
                                                 PeasantConstructionStopTypeEnum stopType);
}  // namespace BuildingAct

}  // namespace zarn::inline battle
