#pragma once

// The clock of the stages, and what players get with time. Changes of food and portal energy are booked
// during a tick and applied at its end.

namespace zarn::inline battle {
class CommandAdd;
struct Battle;
}  // namespace zarn::inline battle

namespace zarn::ecs {

struct ArenaWorld;

// clang-format off
/// The last stage repeats, and so does one whose successor has no card for some player.
namespace SwitchStageSystem { void process(ArenaWorld& world, int tick, CommandAdd& view); }
/// When a stage begins, players get the units that wait in their spawn zones.
namespace TransferAndSendUnitsSystem { void process(Battle& battle, const ArenaWorld& world); }

/// Takes over the sides' food as the battle's own tick has left it.
namespace ArenaAdapterSystem { void process(ArenaWorld& world); }
namespace IncreaseFoodLimitOnStageChangeSystem { void process(const Battle& battle, ArenaWorld& world); }
namespace UpdateFoodSystem { void process(ArenaWorld& world, CommandAdd& view); }

namespace AddPortalEnergyOnStageChangeSystem { void process(ArenaWorld& world); }
namespace UpdatePortalEnergySystem { void process(ArenaWorld& world, int tick, CommandAdd& view); }
// clang-format on

}  // namespace zarn::ecs
