#pragma once
#include <functional>

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
class Container;
}

namespace zarn::frame {

ENUM(CancelButtonState, Hidden, NotInteractive, Interactive)

/// Counts the seconds of a matching that keeps the player from everything else. The back key is its cancel
/// button; whoever has shown it also hides it.
class UIMainMatchingWindow final : public UIDialog {
 public:
    Event<>& OnCancelButtonPressed() const { return m_cancelButton->OnSinglePressEvent; }

    using UIDialog::Show;
    /// The action may be null. It is forgotten when the window is hidden.
    void Show(std::function<void()> cancelAction);
    /// The time stays where it is.
    void StopTimer() { m_timer.Dispose(); }
    void SetCancelButtonState(CancelButtonState state) const;

 private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnBackKeyPressed() override { InvokeCancelAction(); }
    void InvokeCancelAction();
    void ShowTime(int seconds) const;

    Part<TextLabel> m_timerText{this, "Time"};
    Part<UIButton> m_cancelButton{this, "Cancel"};
    std::function<void()> m_cancelAction;
    NotCopied<Subscription> m_timer;
};

/// Gives the scene its window, hidden.
void UseMatchingWindow(Container& scene, Transform& root);

}  // namespace zarn::frame
