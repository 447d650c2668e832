#pragma once
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/ManagedWindow.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// Covers the scene, but for a dialog, while the client waits for something. It is shown directly, not
/// through the window manager, and there is one for all who wait.
class UIWaitingWindow final : public IGUIManagedWindow {
 public:
    NESTED_ENUM(WindowVisibleState, None, UnostentatiousShowing, Showed, Hidden)

    /// The one that was initiated last; null where that is gone.
    static UIWaitingWindow* OfScene() { return s_ofScene.Get(); }
    /// Before it is first shown. While the manager has other windows, this one does not wait invisibly.
    void Initiate(std::shared_ptr<IUIWindowManager> windowManager);

    using UIElement::Show;
    /// Throws ArgumentException for options that do not go together.
    WindowHandlePtr Show(const UIWaitingWindowSetting& setting);
    void ChangeText(const WindowHandlePtr& windowHandle, const TextOrId& newText,
                    const TextOrId& newText2 = {});
    /// For whoever has shown it. It stays for the others, as the last of them has shown it.
    void Close(const WindowHandlePtr& windowHandle);
    WindowVisibleState VisibleState() const { return m_visibleState; }

    WindowTraits Traits() const override {
        return {.Location = LocationType::WaitingWindow, .CanBeCancelled = false};
    }
    void OnWindowActivate(const WindowHandlePtr& handle) override;
    void OnWindowDeactivate(const WindowHandlePtr& handle) override;
    void OnWindowClose(const WindowHandlePtr&) override { m_visibleState = WindowVisibleState::None; }
    /// Before its time, as somebody presses.
    void Appear();

    void DataParts(DataFields& data);

 protected:
    void OnUpdate() override;

 private:
    struct WindowData {
        std::string Text, Text2;
        GUIWaitingWindowOptions Options{};
        GUIManagedWindowDepth Depth{};
        Seconds AppearTime{0};
        WindowVisibleState VisibleState = WindowVisibleState::None;
    };
    static WindowData& DataOf(const WindowHandlePtr& handle) {
        return std::any_cast<WindowData&>(handle->Data);
    }

    WindowData GetWindowData(const UIWaitingWindowSetting& setting) const;
    void ShowWindow(WindowData& data);
    /// So that the one on top can be answered.
    void PlaceBelowDialog(const WindowData& data) const;
    void ShowTexts(const WindowData& data) const;
    bool IsDeferred(const WindowData& data) const;
    void SetState(WindowVisibleState state, bool blocksTouches);
    void DoWindowsChanged();

    static inline Live<UIWaitingWindow> s_ofScene;
    Part<CanvasGroup> m_look{this, "Look"};
    Part<RectTransform> m_spinner{this, "Spinner"};
    Part<TextLabel> m_labelText{this, "Text"}, m_labelText2{this, "Text2"};
    Seconds m_unostentatiousAppearDuration{1};

    std::shared_ptr<IUIWindowManager> m_windowManager;
    WindowHandlePtr m_activeWindowHandle;
    std::vector<WindowHandlePtr> m_shown;  // by all who still wait
    WindowVisibleState m_visibleState = WindowVisibleState::None;
};

namespace WaitingWindowInstaller {

/// Gives the scene its waiting window, below the root.
void UseWaitingWindow(Container& container, Transform& root);

}  // namespace WaitingWindowInstaller

}  // namespace zarn
