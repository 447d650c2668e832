#pragma once

// How the arena's records come into being in its first tick. Each of these leaves alone what is there
// already.

namespace zarn::inline battle {
class CommandAdd;
struct Battle;
}  // namespace zarn::inline battle

namespace zarn::ecs {

struct ArenaWorld;
struct World;

// clang-format off
namespace InitialArenaSystem { void process(const Battle& battle, World& world); }
namespace InitialCreateDecksSystem { void process(World& world); }
namespace InitialCreateDeckSlotsSystem { void process(World& world, CommandAdd& view); }
/// Lists the cards that each stage offers a side.
namespace InitialSortAvailableUnitsSystem { void process(const Battle& battle, ArenaWorld& world); }
namespace InitialCreateResourcesSystem { void process(ArenaWorld& world); }

/// Moves the spawn zones to where the script has just asked for them.
namespace InitializeSpawnZoneSystem { void process(Battle& battle, ArenaWorld& world); }

// What the view is told of a battle that was loaded.
namespace SnapshotSpawnZoneSystem { void process(const ArenaWorld& world, CommandAdd& view); }
namespace SnapshotStageSystem { void process(const ArenaWorld& world, CommandAdd& view); }
/// With the places that wait for their next card.
namespace SnapshotDeckSystem { void process(const ArenaWorld& world, int tick, CommandAdd& view); }
namespace SnapshotPortalEnergySystem { void process(const ArenaWorld& world, CommandAdd& view); }
// clang-format on

}  // namespace zarn::ecs
