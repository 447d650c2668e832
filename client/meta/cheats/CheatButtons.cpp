#include "client/meta/cheats/CheatButtons.h"

#include "client/gui/elements/UIButton.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::cheats {
namespace {

const TemplateClass<DebugCheatButtonView> kDebugCheatButtonView;

Task<> RunPress(std::function<Task<>()> onPress, std::string failure) {
    try {
        co_await onPress();
    } catch (const OperationCanceledException&) {
        // The scene has ended, or the player was told already.
    } catch (...) {
        HVLogger::Exception(failure, std::current_exception());
    }
}

}  // namespace

Task<Ref<UniversalDebugAnswer>> DebugCheatCommandSender::SendCheatCommandAsync(
    DebugCheatCommandType commandType, std::string command, Options options, CancellationToken token) {
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    const auto request = New<UniversalDebugRequest>();
    request->Command = fmt::format(R"({{"type": "{}", "command": {}}})", commandType, command);
    const auto answer = co_await m_sms->Ask(request, linked.Token(), options);
    MessageHelper::ThrowIfNotConfirmed(*answer);
    co_return answer;
}

void DebugCheatButtonView::SetButtonText(std::string_view text) const {
    Object().GetComponent<UIButton>()->Caption()->SetText(text);
}

Event<>& DebugCheatButtonView::OnClick() const {
    return Object().GetComponent<UIButton>()->OnSinglePressEvent;
}

void CheatButtonControllerBase::Initialize() {
    if (!ButtonsSupported()) return HideButtons();
    SetupButtons();
    Subscriptions += m_rights.DebugButtons->Enabled.Subscribe(
        [this](bool visible) { visible ? ShowButtons() : HideButtons(); });
}

bool CheatButtonControllerBase::ButtonsVisible() const { return m_rights.DebugButtons->Enabled.Value(); }

bool CheatButtonControllerBase::ButtonsSupported() const {
    return m_rights.Features->IsFeatureEnabledSafe(CommonFeature::CHEATS);
}

void CheatButtonControllerBase::AddButton(DebugCheatButtonView& button, std::function<Task<>()> onPress,
                                          std::string failure) {
    Subscriptions += button.OnClick().Subscribe([onPress = std::move(onPress), failure = std::move(failure)] {
        TaskUtils::HVForget(RunPress(onPress, failure));
    });
    m_buttons.emplace_back(&button);
    button.SetActive(ButtonsVisible());
}

void CheatButtonControllerBase::SetButtonsActive(bool active) {
    for (const Live<DebugCheatButtonView>& button : m_buttons) {
        if (button) button->SetActive(active);
    }
}

}  // namespace zarn::cheats
