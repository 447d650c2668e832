#pragma once

// The heroes of a player in the arena: its own and those that wait in the spawn zone.

namespace zarn::ecs {

struct ArenaWorld;

namespace InitialHeroInfoSetupSystem {
void process(ArenaWorld& arenaWorld);
/// Ties records that were loaded to their sides' heroes again.
void initHeroInfoSnapshot(ArenaWorld& arenaWorld);
}  // namespace InitialHeroInfoSetupSystem

namespace CountHeroesSystem {
void process(ArenaWorld& arenaWorld);
}

}  // namespace zarn::ecs
