/*
 * Runs the waiting window of a matching: it shows the elapsed seconds and passes a cancel on to
 * whoever opened it. Show stores the action and starts the clock, and OnDisabled undoes both. The
 * cancel button and the back key meet in InvokeCancelAction.
 */
#include "client/meta/frame/UIMainMatchingWindow.h"

#include "client/gui/layers/HiddenView.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Timers.h"

namespace zarn::frame {
namespace {
const TemplateClass<UIMainMatchingWindow> kUIMainMatchingWindow;
}

void UIMainMatchingWindow::OnCreated() {
    OnCancelButtonPressed().Add(this, &UIMainMatchingWindow::InvokeCancelAction);
}

void UIMainMatchingWindow::Show(std::function<void()> cancelAction) {
    m_cancelAction = std::move(cancelAction);
    SetCancelButtonState(CancelButtonState::Interactive);
    Show();
    ShowTime(0);
    // The count lives in the lambda, so a new Show starts again from zero; the first tick shows 1.
    m_timer = RunEvery(Seconds(1), [this, seconds = 0]() mutable { ShowTime(++seconds); });
}

void UIMainMatchingWindow::OnDisabled() {
    UIDialog::OnDisabled();
    StopTimer();
    // This also releases whatever the action has captured.
    m_cancelAction = nullptr;
}

void UIMainMatchingWindow::SetCancelButtonState(CancelButtonState state) const {
    using enum CancelButtonState;
    if (state != Hidden && state != NotInteractive && state != Interactive)
        throw ArgumentOutOfRangeException("state");
    m_cancelButton->Object().SetActive(state != Hidden);
    // A hidden button keeps its former interactivity until a visible state is set.
    if (state != Hidden) m_cancelButton->SetInteractive(state == Interactive);
}

void UIMainMatchingWindow::InvokeCancelAction() {
    // A copy, because the action may hide the window.
    HVSafeInvoke(std::function(m_cancelAction));
}

void UIMainMatchingWindow::ShowTime(int seconds) const {
    m_timerText->SetText(GUIUtils::FormatTime(seconds));
}

void UseMatchingWindow(Container& scene, Transform& root) {
    BindHiddenView<UIMainMatchingWindow>(scene, "Main/MatchingWindow", root);
}

}  // namespace zarn::frame
