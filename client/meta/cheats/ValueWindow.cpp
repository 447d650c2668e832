#include "client/meta/cheats/ValueWindow.h"

#include <charconv>

#include "core/tasks/TaskUtils.h"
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
    constexpr std::string_view kBlanks = " \t\r\n";
    typed.remove_prefix(std::min(typed.find_first_not_of(kBlanks), typed.size()));
    typed = typed.substr(0, typed.find_last_not_of(kBlanks) + 1);
    if (typed.starts_with('+')) typed.remove_prefix(1);
    int value = 0;
    const auto [end, failure] = std::from_chars(typed.data(), typed.data() + typed.size(), value);
    return failure == std::errc() && end == typed.data() + typed.size() ? value : -1;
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
