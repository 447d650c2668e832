/*
 * Connects the layout buttons of the top and bottom bars with the screens they open, and keeps
 * their visibility in step with the feature packs. Initialize goes through both bars once; after
 * that, subscriptions do the work whenever pack or toggle data is ready. The talents button is
 * also enabled or disabled by a rule of its own.
 */
#include "client/meta/main_screen/bars/BarsController.h"

#include "client/layout/ManualLayout.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::main_screen {
namespace {

using frame::UIMainLayoutButton;

/// The pack without which the button is not shown.
std::optional<FeaturePackEffectEnum> PackFor(LocationType location) {
    if (location == LocationType::InboxList) return FeaturePackEffectEnum::Mail;
    if (location == LocationType::Friends) return FeaturePackEffectEnum::Friends;
    // No pack is needed, so UpdateButton shows the button in any case.
    return std::nullopt;
}

}  // namespace

void MainBarsController::Initialize() {
    Subscriptions += m.Frame->Factions->SelectedFaction().Subscribe(
        [this](FactionEnum faction) { m.Frame->TopBar->Profile->SetBackgroundFaction(faction); });
    JoinButtonsOf(*m.Frame->TopBar);
    JoinButtonsOf(*m.BottomBar);

    // Not to be pressed until both packs and toggles are known.
    m.BottomBar->TalentsButton->SetButtonInteractive(false);
    Subscriptions += SubscribeToAllDataReady([this] { UpdateTalentsButton(); }, m.Packs, m.Toggles);
}

void MainBarsController::JoinButtonsOf(const UIElement& bar) {
    // Hidden buttons are included, since it is UpdateButton that shows them later.
    for (UIMainLayoutButton* button :
         bar.Object().GetComponentsInChildren<UIMainLayoutButton>(Inactive::Include)) {
        if (!m.Screens->HasLocation(button->Location)) continue;
        // The shop looks first whether there is anything to buy, and the clans where the player belongs.
        if (button->Location != LocationType::Shop && button->Location != LocationType::ClanList)
            Subscriptions += button->OnCenterButtonClick.Subscribe(
                [this](LocationType location) { m.Screens->GoTo({location}); });
        // This holds for the shop and the clans too; it is just their click that is left to
        // others.
        Subscriptions += SubscribeToAllDataReady([=, this] { UpdateButton(*button); }, m.Packs);
    }
}

void MainBarsController::UpdateButton(UIMainLayoutButton& button) const {
    const std::optional<FeaturePackEffectEnum> pack = PackFor(button.Location);
    button.SetActive(!pack || m.Packs->IsFeaturePackEnabled(*pack));
    // A button that comes or goes changes the room its neighbours have.
    RecalculateLayoutsAround(button.Object());
}

/// Once it is open, it stays so until the scene ends.
void MainBarsController::UpdateTalentsButton() {
    // Later data, even a toggle switched off, cannot close it again.
    if (m_areTalentsOpen) return;
    const UIMainLayoutButton& button = *m.BottomBar->TalentsButton;
    // With the feature off the button is disabled without a hint. With the feature on but the pack
    // missing, the call below passes the hint along.
    if (!m.Toggles->IsFeatureEnabled(CommonFeature::TALENT_SYSTEM)) return button.SetButtonInteractive(false);
    m_areTalentsOpen = m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Talents);
    button.SetButtonInteractive(m_areTalentsOpen, LocalizationStringIds::TALENTS_NOT_AVAILABLE_HINT);
}

}  // namespace zarn::main_screen
