#pragma once

// A card leaves its slot when it is dropped or discarded. The slot rests, and then draws another.

namespace zarn::inline battle {
class CommandAdd;
struct Battle;
}  // namespace zarn::inline battle

namespace zarn::ecs {

struct ArenaWorld;

// clang-format off
namespace DeckSlotsCooldownSystem { void process(ArenaWorld& world, int tick, CommandAdd& view); }
namespace DiscardUnitSystem { void process(ArenaWorld& world, CommandAdd& view); }
namespace UnitDropSystem { void process(Battle& battle, ArenaWorld& world); }
/// The script drops units without cards.
namespace UnitDropByGAISystem { void process(Battle& battle, const ArenaWorld& world); }

namespace CountUnitsOnDeckSystem { void process(ArenaWorld& world); }
namespace FillUnitSlotsSystem { void process(Battle& battle, ArenaWorld& world); }
/// The script's cards replace whatever is there.
namespace FillUnitsSlotsByGAISystem { void process(ArenaWorld& world, CommandAdd& view); }
namespace FillHeroSlotsSystem { void process(Battle& battle, ArenaWorld& world); }
// clang-format on

}  // namespace zarn::ecs
