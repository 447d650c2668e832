#pragma once

// The heroes of a player in the arena: its own and those that wait in the spawn zone. OurHeroes and
// AllyHeroes are copies of the two sides' Heroes, taken anew before each count; nothing later in a tick
// changes those.

namespace zarn::ecs {

struct ArenaWorld;

namespace InitialHeroInfoSetupSystem {
void process(ArenaWorld& arenaWorld);
/// Brings the copies up to date.
void initHeroInfoSnapshot(ArenaWorld& arenaWorld);
}  // namespace InitialHeroInfoSetupSystem

namespace CountHeroesSystem {
void process(ArenaWorld& arenaWorld);
}

}  // namespace zarn::ecs
