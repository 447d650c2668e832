#pragma once
#include <memory>
#include <vector>

#include "platform/injection/Lifecycle.h"
#include "platform/reactive/Event.h"

namespace zarn::view {

/// A developer's settings for looking at one moment of a replay again and again.
class ExecuteToTickConfig {
 public:
    bool ShowReplayUI = false;
    bool StartFromTick = false;
    int Tick = 0;

    Event<int> OnGoToTick;
    Event<> OnClear;

    /// Each is there once.
    const std::vector<int>& FavouriteTicks() const { return m_favouriteTicks; }
    void AddFavouriteTick(int tick);
    void SaveTick() { AddFavouriteTick(Tick); }
    void GoToTick() { GoToTick(Tick); }
    /// It becomes a favourite.
    void GoToTick(int tick);
    void Clear();

 private:
    std::vector<int> m_favouriteTicks;
};

/// Has the battle follow those settings.
class ExecuteToTickController final : public IInitializable, public ITickable {
 public:
    explicit ExecuteToTickController(std::shared_ptr<ExecuteToTickConfig> config)
        : m_executeToTickConfig(std::move(config)), m_showUI(m_executeToTickConfig->ShowReplayUI) {}

    void Initialize() override;
    void Tick() override;

 private:
    const std::shared_ptr<ExecuteToTickConfig> m_executeToTickConfig;
    bool m_showUI;
    Subscription m_jumps;
};

}  // namespace zarn::view
