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
    return std::nullopt;
}

}  // namespace

MainBarsController::MainBarsController(std::shared_ptr<frame::SectionFrame> frame,
                                       std::shared_ptr<UIMainDefaultBottomBar> bottomBar,
                                       std::shared_ptr<ScreenDispatcher> screens,
                                       std::shared_ptr<PersistentFeaturePacksRepository> packs,
                                       std::shared_ptr<PersistentFeatureToggleRepository> toggles)
    : m_frame(std::move(frame)),
      m_bottomBar(std::move(bottomBar)),
      m_screens(std::move(screens)),
      m_packs(std::move(packs)),
      m_toggles(std::move(toggles)) {}

void MainBarsController::Initialize() {
    m_subscriptions += m_frame->Factions->SelectedFaction().Subscribe(
        [this](FactionEnum faction) { m_frame->TopBar->Profile->SetBackgroundFaction(faction); });
    JoinButtonsOf(*m_frame->TopBar);
    JoinButtonsOf(*m_bottomBar);

    m_bottomBar->TalentsButton->SetButtonInteractive(false);
    m_subscriptions += SubscribeToAllDataReady([this] { UpdateTalentsButton(); }, m_packs, m_toggles);
}

void MainBarsController::JoinButtonsOf(const UIElement& bar) {
    for (UIMainLayoutButton* button :
         bar.Object().GetComponentsInChildren<UIMainLayoutButton>(Inactive::Include)) {
        if (!m_screens->HasLocation(button->Location)) continue;
        // The shop looks first whether there is anything to buy, and the clans where the player belongs.
        if (button->Location != LocationType::Shop && button->Location != LocationType::ClanList)
            m_subscriptions += button->OnCenterButtonClick.Subscribe(
                [this](LocationType location) { m_screens->GoTo({location}); });
        m_subscriptions += SubscribeToAllDataReady([=, this] { UpdateButton(*button); }, m_packs);
    }
}

void MainBarsController::UpdateButton(UIMainLayoutButton& button) const {
    const std::optional<FeaturePackEffectEnum> pack = PackFor(button.Location);
    button.SetActive(!pack || m_packs->IsFeaturePackEnabled(*pack));
    RecalculateLayoutsAround(button.Object());
}

/// Once it is open, it stays so until the scene ends.
void MainBarsController::UpdateTalentsButton() {
    if (m_areTalentsOpen) return;
    const UIMainLayoutButton& button = *m_bottomBar->TalentsButton;
    if (!m_toggles->IsFeatureEnabled(CommonFeature::TALENT_SYSTEM)) return button.SetButtonInteractive(false);
    m_areTalentsOpen = m_packs->IsFeaturePackEnabled(FeaturePackEffectEnum::Talents);
    button.SetButtonInteractive(m_areTalentsOpen, LocalizationStringIds::TALENTS_NOT_AVAILABLE_HINT);
}

}  // namespace zarn::main_screen
