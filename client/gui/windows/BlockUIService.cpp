#include "client/gui/windows/BlockUIService.h"

#include "client/gui/windows/UIWaitingWindow.h"

namespace zarn {

Subscription BlockUIService::BlockUI(const UIWaitingWindowSetting& setting) {
    ThrowIfDisposed();
    if (UIWaitingWindow* window = UIWaitingWindow::OfScene()) window->Show(setting);
    ++m_holders;
    s_blocked = true;
    return Subscription([this, life = ListenerLife()] {
        if (!life.expired() && !IsDisposed()) Release();
    });
}

void BlockUIService::Release() {
    s_blocked = --m_holders > 0;
    if (UIWaitingWindow* window = UIWaitingWindow::OfScene(); window && !s_blocked) window->Close();
}

}  // namespace zarn
