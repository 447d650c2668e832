#pragma once
#include <cstdint>
#include <memory>

#include "platform/values/Enum.h"

namespace zarn {
class IGUIManagedWindowHandle;
}

namespace zarn::view {

FLAGS(WaitingWindowTypes, None = 0, Suspension = 1, Resumption = 2)

/// Tells the player why the battle does not go on as it should: the server's intervals stay away, or the
/// logic is making up for lost ticks.
class LogicWaitingWindows {
 public:
    /// The milliseconds for which a battle among players may stand still unexplained.
    static constexpr int LOGIC_SUSPENSION_TIMEOUT = 3000;

    /// There is one window for all types.
    void Show(WaitingWindowTypes type);
    void Hide(WaitingWindowTypes type);
    // In every frame.
    void ShowFastExecution(bool isFast);
    void CheckLogicSuspension(int currentTick);

    void Reset();

 private:
    void SetTypes(WaitingWindowTypes types);

    WaitingWindowTypes m_waitingWindowTypes{};
    std::shared_ptr<IGUIManagedWindowHandle> m_waitingWindowHandle, m_fastExecutionWindowHandle;
    int m_checkLogicSuspensionTick = -1;
    std::int64_t m_checkLogicSuspensionTime = 0;
};

}  // namespace zarn::view
