#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/math/Math.h"

namespace zarn::view {

/// A new player who does what the screen shows, and nothing else: reads what is said, presses what an arrow
/// points at, taps who is marked, and does what a hand does. All with real pointer events.
///
///     HintFollower player([&] { client.RunFrame(); });
///     client.RunUntil([&] { player.Follow(); return ClientBattleContext::Run.IsBattleFinished.load(); });
class HintFollower {
 public:
    explicit HintFollower(std::function<void()> runFrame) : m_runFrame(std::move(runFrame)) {}

    /// Acts once if there is something to do, which takes a few frames. It may be called in any scene.
    void Follow();

    /// What the player has read and acted on, each once.
    std::vector<std::string> Read;
    /// Called before the first action for each of them, for a test that wants a picture.
    std::function<void()> OnRead;

 private:
    struct Advice {
        std::string Text;
        /// In pixels.
        Vector2 Point;
        int Taps = 1;
        std::optional<Vector2> DragTo{};
        bool HoldsFirst = false;
    };

    static std::optional<Advice> Look();
    void Act(const Advice& advice);
    void Wait(double seconds) const;

    const std::function<void()> m_runFrame;
};

}  // namespace zarn::view
