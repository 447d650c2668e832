#pragma once

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::ecs {

struct World;

/// The arena's part of a tick, which follows the battle's own.
class ArenaModule {
 public:
    ArenaModule(World& world, Battle& battle) : m_world(world), m_battle(battle) {}
    void process();

 private:
    World& m_world;
    Battle& m_battle;
};

}  // namespace zarn::ecs
