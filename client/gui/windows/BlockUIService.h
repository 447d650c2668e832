#pragma once
#include <chrono>

#include "client/gui/windows/WindowDepth.h"
#include "client/net/messages/WaitingWindowOptions.h"
#include "client/texts/TextOrId.h"
#include "core/tasks/Disposable.h"

namespace zarn {

struct UIWaitingWindowSetting {
    /// Without either the player is asked to wait.
    TextOrId Text, Text2;
    GUIWaitingWindowOptions Options = GUIWaitingWindowOptions::Unostentatious;
    GUIManagedWindowDepth Depth = GUIManagedWindowDepth::NetworkOrError;
    /// For how long it is invisible; 0 leaves that to the window.
    std::chrono::milliseconds WaitDuration{0};
};

/// Shows that the player has to wait, and takes no input meanwhile. A dialog that comes up can be answered
/// all the same.
class IBlockUIService {
 public:
    virtual ~IBlockUIService() = default;

    /// Until the subscription ends.
    virtual Subscription BlockUI(const UIWaitingWindowSetting& setting) = 0;
    Subscription BlockUI() { return BlockUI(UIWaitingWindowSetting()); }
};

class UIWaitingWindow;

/// Does that with the waiting window of the current scene.
class BlockUIService final : public IBlockUIService, public DisposableWithCts {
 public:
    using Interfaces = Types<IBlockUIService>;

    ~BlockUIService() override { s_blocked = false; }

    /// Whether anybody holds a block; buttons then ignore presses, but for those of dialogs.
    static bool Blocked() { return s_blocked; }

    using IBlockUIService::BlockUI;
    Subscription BlockUI(const UIWaitingWindowSetting& setting) override;

 private:
    void DisposeInternal() override { s_blocked = false; }

    static inline bool s_blocked = false;
    int m_holders = 0;
};

}  // namespace zarn
