/*
 * Puts cheat buttons on screens and runs what they stand for, provided that the CHEATS feature is
 * on. Initialize lets the derived class add its buttons, then follows the DebugButtons setting and
 * shows or hides them with it. A press starts a task that nobody awaits, so its errors end in the
 * log. The debug controllers add helpers that build the text of a billing command from the
 * player's account and the products to grant.
 */
#include "client/meta/cheats/CheatButtons.h"

#include "client/gui/elements/UIButton.h"
#include "client/layout/ManualLayout.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::cheats {
namespace {

const TemplateClass<DebugCheatButtonView> kDebugCheatButtonView;
const TemplateClass<DebugCheatPanelView> kDebugCheatPanelView;

/// Null where it has none yet. What stands on the screen may have panels of its own.
DebugCheatPanelView* PanelOf(Transform& screen) {
    // Looks at direct children only, so that a panel belonging to something deeper in the screen
    // is not taken for its own.
    for (int i = 0; i < screen.ChildCount(); ++i) {
        if (auto* panel = screen.Child(i).Object().GetComponent<DebugCheatPanelView>()) return panel;
    }
    return nullptr;
}

// Takes its arguments by value: the coroutine keeps its own copies, which last even if the button
// goes while the action is running.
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

void DebugCheatButtonView::SetButtonText(std::string_view text) const {
    Object().GetComponent<UIButton>()->Caption()->SetText(text);
}

Event<>& DebugCheatButtonView::OnClick() const {
    return Object().GetComponent<UIButton>()->OnSinglePressEvent;
}

void CheatButtonControllerBase::Initialize() {
    // Without the feature no button is made and the setting is not followed.
    if (!m_rights.Features->IsFeatureEnabledSafe(CommonFeature::CHEATS)) return;
    SetupButtons();
    Subscriptions += m_rights.DebugButtons->Enabled.Subscribe([this](bool) { UpdateButtons(); });
}

bool CheatButtonControllerBase::ButtonsVisible() const { return m_rights.DebugButtons->Enabled.Value(); }

DebugCheatButtonView& CheatButtonControllerBase::AddButton(const Component& screen, CheatButton button,
                                                           const std::string& panelTemplate) {
    // The first button of a screen creates the panel, and later ones join it, so panelTemplate
    // matters only for the first.
    DebugCheatPanelView* panel = PanelOf(screen.GetTransform());
    if (!panel)
        panel = SceneObject::Copy(ViewTemplate(panelTemplate), {.Parent = &screen.GetTransform()})
                    .GetComponent<DebugCheatPanelView>();
    SceneObject& made = SceneObject::Copy(ViewTemplate("Cheats/Button"), {.Parent = &panel->GetTransform()});
    made.Name = button.Caption;
    DebugCheatButtonView& view = *made.GetComponent<DebugCheatButtonView>();
    view.SetButtonText(button.Caption);
    Subscriptions +=
        view.OnClick().Subscribe([onPress = std::move(button.OnPress), failure = std::move(button.Failure)] {
            TaskUtils::HVForget(RunPress(onPress, failure));
        });
    // Sets the visibility at once, since the setting may not change for a long time.
    Update(m_buttons.emplace_back(&view, std::move(button.IsUseful)));
    return view;
}

void CheatButtonControllerBase::Update(const Known& button) const {
    // A button without IsUseful is always useful. The condition is asked only while the buttons
    // are visible at all.
    button.View->SetActive(ButtonsVisible() && (!button.IsUseful || button.IsUseful()));
    RecalculateLayoutsAround(button.View->Object());
}

void CheatButtonControllerBase::UpdateButtons() {
    // Buttons can go with their screen. Their entries are dropped first, because Update uses the
    // view without a check.
    std::erase_if(m_buttons, [](const Known& button) { return !button.View; });
    for (const Known& button : m_buttons) Update(button);
}

int DebugCheatButtonControllerBase::AccountId() const { return m_account->Account()->Id; }

// The products go into the command as they are, so they must already be JSON text.
Task<> DebugCheatButtonControllerBase::GrantAsync(std::string_view products) const {
    std::string command =
        fmt::format(R"("newInvoice", "accountID": {}, "product":{})", AccountId(), products);
    co_await SendCheatCommandAsync(DebugCheatCommandType::Billing, std::move(command));
}

// Doubled braces are how fmt writes a single one. For currency 2 and amount 50 the list is
// [{"type": "CURRENCY", "typeId": 2, "amount": 50 }].
Task<> DebugCheatButtonControllerBase::GrantCurrencyAsync(int currencyId, int amount) const {
    return GrantAsync(
        fmt::format(R"( [{{"type": "CURRENCY", "typeId": {}, "amount": {} }}])", currencyId, amount));
}

}  // namespace zarn::cheats
