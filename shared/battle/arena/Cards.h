#pragma once
#include "platform/values/Ref.h"

// A card leaves its slot when it is dropped or discarded. The slot rests, and then draws another.

namespace zarn::inline battle {
class CommandAdd;
struct Battle;
struct BattleSide;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::ecs {

struct ArenaWorld;

// clang-format off
namespace DeckSlotsCooldownSystem { void process(ArenaWorld& world, int tick, CommandAdd& view); }
namespace DiscardUnitSystem { void process(ArenaWorld& world, CommandAdd& view); }
namespace UnitDropSystem { void process(Battle& battle, ArenaWorld& world); }
/// The script drops units without cards, also beyond the limit of food.
namespace UnitDropByGAISystem { void process(Battle& battle, const ArenaWorld& world); }

namespace CountUnitsOnDeckSystem { void process(ArenaWorld& world); }
namespace FillUnitSlotsSystem { void process(Battle& battle, ArenaWorld& world); }
/// The script's cards replace whatever is there.
namespace FillUnitsSlotsByGAISystem { void process(ArenaWorld& world, CommandAdd& view); }
namespace FillHeroSlotsSystem { void process(Battle& battle, ArenaWorld& world); }
// clang-format on

/// For a hero who comes back without his card: it goes, and the next one is drawn once he is there.
void WithdrawHeroCard(Battle& battle, const BattleSide& side, const Ref<UnitType>& hero);

}  // namespace zarn::ecs
