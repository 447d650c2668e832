#include "client/meta/queue/SharedWindow.h"

#include "client/gui/layers/ScreenDispatcher.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::queue {

Task<> SharedWindow::ShowAsync(std::function<void()> showNext, CancellationToken token) {
    const Item item = m_item = std::make_shared<TaskCompletionSource<>>();
    if (m_isOpen) {
        showNext();
    } else {
        Forget(OpenWindowAsync(Cts.Token()));
    }
    co_await WithCancellation(item->Task(), token);
    if (ItemsLeft() == 0) {
        CloseWindow();
        // Whatever comes next would take the place that is about to go for its own.
        co_return co_await WaitWhile([this] { return m_isShown; }, token);
    }
    TaskUtils::HVForgetWithCancelling(CloseUnlessAnotherComesAsync(item, Cts.Token()));
}

void SharedWindow::CloseWindow() {
    if (std::exchange(m_isOpen, false)) m.Screens->CloseWindow(m_location);
}

/// Where it cannot be opened, or the player leaves for a battle, the item stays on the server and comes
/// again.
Task<> SharedWindow::OpenWindowAsync(CancellationToken token) {
    try {
        co_await WaitWhile([this] { return m_isShown; }, token);  // it may still be moving out
        m_isOpen = m_isShown = true;
        co_await m.Screens->GoToAndWaitForCloseAsync({m_location}, token);
        if (m_isOpen) m_item->TrySetCanceled();
    } catch (...) {
        m_item->TrySetException(std::current_exception());
    }
    m_isOpen = m_isShown = false;
}

/// The next item may not be shown at all: it has failed, or has a place of its own.
Task<> SharedWindow::CloseUnlessAnotherComesAsync(Item last, CancellationToken token) {
    constexpr Seconds kPatience{5};
    const Seconds end = RealTime() + kPatience;
    int handled = 0;  // the first one is the item that was shown
    const Subscription counting =
        m.Queue->LastHandledReactiveItem().Changes().Subscribe([&handled](const auto&) { ++handled; });
    const auto isOver = [&] {
        return m_item != last || handled > 1 || !m.Queue->IsDequeuingNow().Value() || RealTime() > end;
    };
    co_await WaitUntil(isOver, token);
    if (m_item == last) CloseWindow();
}

}  // namespace zarn::queue
