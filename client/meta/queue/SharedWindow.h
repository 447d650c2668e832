#pragma once
#include "client/data/locations/DataToGo.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class ScreenDispatcher;
}

namespace zarn::queue {

/// The way of a handler to its window. Items of its type that follow each other are shown in one window,
/// which stays open between them. The window's layer says by EndItem when the player is done with one.
class SharedWindow : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<ReactiveRewardsStorage> Queue;
    };

    SharedWindow(Needs needs, ReactiveQueueItemType type, LocationType location)
        : m(std::move(needs)), m_type(type), m_location(location) {}

    /// Ends when the player is done with the item, for which the layer is ready before. Where the window is
    /// open already, `showNext` tells it to begin anew.
    Task<> ShowAsync(std::function<void()> showNext, CancellationToken token);
    void EndItem() { m_item->TrySetResult(); }
    void CloseWindow();

 protected:
    /// How many are still to come.
    int ItemsLeft() const { return m.Queue->CountOf(m_type); }

 private:
    using Item = std::shared_ptr<TaskCompletionSource<>>;

    Task<> OpenWindowAsync(CancellationToken token);
    Task<> CloseUnlessAnotherComesAsync(Item last, CancellationToken token);

    const Needs m;
    const ReactiveQueueItemType m_type;
    const LocationType m_location;
    Item m_item;
    /// It stays shown for a moment after it was closed.
    bool m_isOpen = false, m_isShown = false;
};

}  // namespace zarn::queue
