/*
 * Opens a window for the tutorial states in which a character speaks and walks through the
 * messages by taps. OnActiveState turns such a state into a queue of lines, m_toSay, which SayNext
 * works off from the front; OnTap either cuts the typing short or calls SayNext. Once the queue is
 * empty, LeaveAsync hides the character and closes the window. The flag m_isLeaving ties these
 * steps together: a state with a new speaker clears it and so keeps a window open that was about
 * to close.
 */
#include "client/meta/tutorial/TalkingHead.h"

#include "client/app/config/FeatureToggles.h"
#include "client/gui/elements/UI.h"
#include "client/meta/tutorial/Installer.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/reactive/Operators.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::tutorial {
namespace {

const TemplateClass<TutorialTalkingHeadView> kTutorialTalkingHeadView;

std::vector<std::string> MessagesOf(const TutorialHead& head) {
    std::vector<std::string> messages = head.ManualMessageStrings;
    // Manual strings replace the localized ones and are not joined with them: with one manual
    // string and three ids, one message is said.
    if (!messages.empty()) return messages;
    for (const LocalizationStringIds id : head.MessageStringIds) messages.push_back(Localized(id));
    return messages;
}

}  // namespace

WindowTraits TutorialTalkingHeadView::Traits() const {
    return {.Location = LocationType::TutorialTalkingHead,
            .Depth = GUIManagedWindowDepth::Tutorial,
            .DeactivateOtherWindows = true};
}

void TutorialTalkingHeadController::Initialize() {
    // A state that is replaced within THROTTLE_TIME is not spoken, so quick changes of the screen
    // open no window.
    Subscriptions += AfterQuiet(m.States->ActiveState().AsObservable(), THROTTLE_TIME)
                         .Subscribe([this](const auto& state) { OnActiveState(state); });
}

void TutorialTalkingHeadController::OnActiveState(const TutorialActiveStateRepository::State& state) {
    if (!state || !state->TutorialHead) return;
    const TutorialHead& head = *state->TutorialHead;
    m_toSay.clear();
    for (std::string& message : MessagesOf(head))
        m_toSay.push_back({head.Faction, head.Sprite, Localized(head.NameStringId), std::move(message)});

    TutorialTalkingHeadView& window = m.Loader->GetOrLoadWindow();
    window.ShowWindow();
    // Raised before the fast mode closes the window, so that a task waiting for this message is
    // completed in that mode too.
    WindowShown.Raise(head.MessageStringIds.empty() ? LocalizationStringIds{}
                                                    : head.MessageStringIds.front());
    if (m.ClientFeatures->IsFeatureEnabled(ClientFeatureToggleTypes::FastUIMode)) return window.Close();
    m_taps = window.Head->OnCloseClick.Subscribe([this] { OnTap(); });
    m_isLeaving = false;
    SayNext();
}

void TutorialTalkingHeadController::OnTap() {
    const view::UIBattleTalkingHeadWide& head = *m.Loader->GetOrLoadWindow().Head;
    // A tap during the hiding would find the queue empty and start LeaveAsync a second time.
    if (m_isLeaving) return;
    head.IsTypingAnimationPlayed() ? head.CancelTypingAnimation() : SayNext();
}

void TutorialTalkingHeadController::SayNext() {
    if (m_toSay.empty()) return TaskUtils::HVForgetWithCancelling(LeaveAsync());
    TaskUtils::HVForgetWithCancelling(
        m.Loader->GetOrLoadWindow().Head->ShowAsync(std::move(m_toSay.front())));
    m_toSay.pop_front();
}

Task<> TutorialTalkingHeadController::LeaveAsync() {
    const CancellationToken token = Cts.Token();
    m_isLeaving = true;
    co_await m.Loader->GetOrLoadWindow().Head->HideAsync();
    token.ThrowIfCancellationRequested();
    TutorialTalkingHeadView& window = m.Loader->GetOrLoadWindow();
    // While the hiding was awaited, a new state may have begun to speak and cleared the flag; its
    // window must stay.
    if (m_isLeaving && window.IsOpen()) window.Close();
}

void UseTalkingHead(Container& scene) {
    BindViewLoader<TutorialTalkingHeadView>(scene, "Tutorial/TalkingHead", UI::Root());
    scene.BindInterfacesAndSelfTo<TutorialTalkingHeadController>();
}

}  // namespace zarn::tutorial
