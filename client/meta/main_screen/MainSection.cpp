/*
 * Shows and hides the main screen as one section and blinks the veils of its locked tiles. Opening
 * the section follows the selected faction and turns on the tiles, the profile and both bars;
 * closing turns the same four off through the same method. Back does not leave the section but
 * asks whether to quit.
 */
#include "client/meta/main_screen/MainSection.h"

#include "client/gui/elements/AnimationHelpers.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/ApplicationUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<UIMainScreenView> kUIMainScreenView;
const TemplateClass<UIMainDefaultBottomBar> kUIMainDefaultBottomBar;

}  // namespace

Task<> UIMainScreenView::BlinkLockedModesAsync(CancellationToken token) const {
    // One fade has to end before the other starts, or both would pull at the same colours. The
    // last one leaves the veils at full strength.
    co_await FadeLockedModes(0, token);
    co_await FadeLockedModes(1, token);
}

Task<> UIMainScreenView::FadeLockedModes(float alpha, CancellationToken token) const {
    // Gathered anew for each fade, so the second one works with the veils present at that time.
    const std::vector<Image*> veils = PartsNamed<Image>(*this, "LockedMode");
    // With no locked tile there is nothing to animate, and the blink ends at once.
    if (veils.empty()) co_return;
    // The fades are joined, not appended, so they run side by side and many veils take no longer
    // than one.
    const Ref<Sequence> fade = NewSequence({.Owner = &Object()});
    for (Image* veil : veils)
        fade->Join(FadeTo(*veil, alpha, UIAnimationsConstants::MAIN_SCREEN_FADE_DURATION));
    co_await fade->Ended(std::move(token));
}

MainSectionUILayer::MainSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                                       std::shared_ptr<UIMainScreenView> mainScreenView,
                                       std::shared_ptr<UIMainDefaultBottomBar> bottomBar,
                                       std::shared_ptr<IDialogWindowUIService> dialogs)
    : MainSubSectionUILayer(std::move(frame), LocationType::MainScreen,
                            {frame::MainSubSectionViewElements::FactionSelector}),
      m_mainScreenView(std::move(mainScreenView)),
      m_bottomBar(std::move(bottomBar)),
      m_dialogWindowUIService(std::move(dialogs)) {}

void MainSectionUILayer::Back() {
    // Quit is only handed over here; it runs if the player confirms.
    m_dialogWindowUIService->ShowConfirmation(LocalizationStringIds::ARE_YOU_SURE_YOU_WANT_TO_EXIT,
                                              &ApplicationUtils::Quit);
}

void MainSectionUILayer::OpenInternal() {
    WhileOpen += Frame->Factions->SelectedFaction().Subscribe([this](FactionEnum faction) {
        const std::map<std::string, int> place{{FACTION_SUB_LOCATION, static_cast<int>(faction)}};
        // A new map is made for each faction and never changed afterwards, so whoever still holds
        // the previous one keeps it intact.
        SubLocationDatas = std::make_shared<const std::map<std::string, int>>(place);
    });
    SetShown(true);
}

// Opening and closing both pass through here, so a part added to the screen needs one line to be
// shown and hidden alike.
void MainSectionUILayer::SetShown(bool isShown) const {
    m_mainScreenView->SetActive(isShown);
    Frame->TopBar->Profile->SetActive(isShown);
    Frame->TopBar->SetActive(isShown);
    m_bottomBar->SetActive(isShown);
}

}  // namespace zarn::main_screen
