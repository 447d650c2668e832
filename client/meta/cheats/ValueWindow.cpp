#include "client/meta/cheats/ValueWindow.h"

#include "core/tasks/TaskUtils.h"
#include "core/values/ParseLoosely.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::cheats {
namespace {

const TemplateClass<DebugCheatSetValueWindowView> kDebugCheatSetValueWindowView;

/// -1 for what is no whole number.
int GetInput(const DebugCheatSetValueWindowView& view) {
    return ParseLoosely<int>(view.Value->GetText()).value_or(-1);
}

}  // namespace

Task<> DebugCheatSetValueWindow::Ask(std::string refusal, OnAccept onAccept) {
    m_refusal = std::move(refusal);
    m_onAccept = std::move(onAccept);
    ++m_question;
    if (IsShown()) {
        WindowView().Value->SetText("");
    } else {
        Dispatcher()->GoTo({Location()});
    }
    co_return;
}

void DebugCheatSetValueWindow::OnOpening(DebugCheatSetValueWindowView& view) {
    view.Value->SetText("");
    WhileOpen += view.AcceptButton->OnSinglePressEvent.Subscribe([this, &view] {
        TaskUtils::HVForgetWithCancelling(AcceptAsync(GetInput(view)), shared_from_this());
    });
}

Task<> DebugCheatSetValueWindow::AcceptAsync(int number) {
    if (number < 0) co_return HVLogger::Error(m_refusal);
    const int question = m_question;
    const OnAccept onAccept = m_onAccept;
    const bool mayClose = onAccept && co_await onAccept(number);
    if (mayClose && question == m_question && IsShown()) CloseWindow();
}

}  // namespace zarn::cheats
