#pragma once
#include "client/gui/windows/ManagedWindow.h"

namespace zarn {

/// A managed window that shows and closes itself. The back key closes it, and so does a tap beside it unless
/// its traits say otherwise. What a subscriber throws is logged.
class UIMainAbstractUniversalWindow : public UIManagedWindowBehaviour {
 public:
    Event<> OnWindowShown, OnWindowClosed, OnWindowActivated, OnWindowDeactivated;

    /// A window that is open stays as it is, unless it can be used several times at once.
    virtual void ShowWindow();
    /// Throws InvalidOperationException for a window that is not open.
    virtual void Close();
    /// Also while it waits below another window.
    bool IsOpen() const;

    WindowTraits Traits() const override;
    void OnWindowShow(const WindowHandlePtr& handle) override;
    void OnWindowActivate(const WindowHandlePtr& handle) override;
    void OnWindowDeactivate(const WindowHandlePtr& handle) override;
    void OnWindowClose(const WindowHandlePtr& handle) override;

 protected:
    void OnWindowCancel(const WindowHandlePtr&) override { Close(); }

 private:
    void ThrowIfClosed() const;

    WindowHandlePtr m_currentWindowHandle;
};

}  // namespace zarn
