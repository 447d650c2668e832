/*
 * Keeps the army list, the top bar and the section's sub-location in step with the chosen tab and
 * faction. Opening subscribes to both and shows the parts. A change of either builds the whole
 * sub-location map anew and replaces the old one.
 */
#include "client/meta/army/ArmySection.h"

#include "client/meta/main_screen/bars/ResourceIndicators.h"

namespace zarn::army {

void ArmySectionUILayer::OpenInternal() {
    const auto update = [this](const auto&) { UpdateSubLocationData(); };
    const auto& group = m_view->TabsChecker->TriggeredSceneObjectIndex();
    WhileOpen += group.Subscribe(update);
    WhileOpen += group.Subscribe([this](int shown) {
        Frame->TopBar->Element<ArmyCurrencyCountView>().SetActiveCurrencyPanel(
            static_cast<ArmyItemType>(shown) == ArmyItemType::Scroll);
    });
    WhileOpen += Frame->Factions->SelectedFaction().Subscribe(update);
    ShowParts(true);
}

void ArmySectionUILayer::ShowParts(bool isShown) const {
    m_view->SetActive(isShown);
    Frame->TopBar->Element<main_screen::UIMainIndicatorsContainerView>().ShowBooks(isShown);
}

void ArmySectionUILayer::UpdateSubLocationData() {
    // Both values are read afresh, so it does not matter which of them changed: the scrolls tab in
    // the dark army gives {"Scroll", 3} and {"Faction", 2}.
    const int group = m_view->TabsChecker->TriggeredSceneObjectIndex().Value();
    SubLocationDatas = std::make_shared<const std::map<std::string, int>>(std::map<std::string, int>{
        {EnumText(static_cast<ArmyItemType>(group)), group},
        {FACTION_SUB_LOCATION, static_cast<int>(Frame->Factions->SelectedFaction().Value())}});
}

void ArmySectionUILayer::Back() {
    m_animation->ArmyListCardsAnimationType = ArmyListCardsAnimationType::MoveAnimationWithDelay;
    m_view->TabsChecker->ResetScroll();
    MainSubSectionUILayer::Back();
}

}  // namespace zarn::army
