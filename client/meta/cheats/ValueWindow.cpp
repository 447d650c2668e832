#include "client/meta/cheats/ValueWindow.h"

#include "core/tasks/TaskUtils.h"
#include "core/values/ParseLoosely.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::cheats {
namespace {

const TemplateClass<DebugCheatSetValueWindowView> kDebugCheatSetValueWindowView;

}  // namespace

Task<> DebugCheatSetValueWindow::Ask(OnAccept onAccept) {
    m_onAccept = std::move(onAccept);
    ++m_question;
    if (IsShown()) {
        WindowView().Value->SetText("");
    } else {
        Dispatcher()->GoTo({Location()});
    }
    co_return;
}

int DebugCheatSetValueWindow::GetInput(std::string_view typed) {
    return ParseLoosely<int>(typed).value_or(-1);
}

void DebugCheatSetValueWindow::OnOpening(DebugCheatSetValueWindowView& view) {
    view.Value->SetText("");
    WhileOpen += view.AcceptButton->OnSinglePressEvent.Subscribe([this, &view] {
        TaskUtils::HVForgetWithCancelling(AcceptAsync(view.Value->GetText()), shared_from_this());
    });
}

Task<> DebugCheatSetValueWindow::AcceptAsync(std::string typed) {
    const int question = m_question;
    const OnAccept onAccept = m_onAccept;
    const bool mayClose = onAccept && co_await onAccept(std::move(typed));
    if (mayClose && question == m_question && IsShown()) CloseWindow();
}

}  // namespace zarn::cheats
