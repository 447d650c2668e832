#pragma once
#include <memory>

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::ecs {

struct World;

/// Runs a battle. The commands of a tick are performed first, then `process` is called once.
class IBattleProcessor {
 public:
    virtual ~IBattleProcessor() = default;
    /// One tick.
    virtual void process() = 0;
};

/// A whole tick: that of BattleAct, then that of the world and the arena in it. All state is the battle's.
class MainModule final : public IBattleProcessor {
 public:
    /// Gives the battle a world if it has none. The battle must outlive the processor.
    static std::unique_ptr<IBattleProcessor> create(Battle& battle);

    MainModule(World& world, Battle& battle) : m_world(world), m_battle(battle) {}
    void process() override;

 private:
    World& m_world;
    Battle& m_battle;
};

}  // namespace zarn::ecs
