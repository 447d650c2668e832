/*
 * Blocks the UI for as long as somebody holds a Subscription from BlockUI, showing a waiting
 * window for each holder if the scene has one.
 */
#include "client/gui/windows/BlockUIService.h"

#include "client/gui/windows/UIWaitingWindow.h"

namespace zarn {

Subscription BlockUIService::BlockUI(const UIWaitingWindowSetting& setting) {
    ThrowIfDisposed();
    const Live<UIWaitingWindow> window(UIWaitingWindow::OfScene());
    const WindowHandlePtr handle = window ? window->Show(setting) : nullptr;
    ++m_holders;
    s_blocked = true;
    return Subscription([=, this, life = ListenerLife()] {
        if (life.expired() || IsDisposed()) return;
        // With two holders, the first release leaves 1 and the UI stays blocked.
        s_blocked = --m_holders > 0;
        if (window) window->Close(handle);
    });
}

}  // namespace zarn
