/*
 * Shows the chosen army by the places, order and glow of two icons. Initialize sets that state at
 * once, while a press changes the display faction and then plays the swap towards the same state.
 * The flag for the running animation refuses further presses and is what others wait for.
 */
#include "client/meta/faction/MainSelectedFactionView.h"

#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/UiTweens.h"

namespace zarn::faction {
namespace {
const TemplateClass<MainSelectedFactionView> kMainSelectedFactionView;
const TemplateClass<FactionSpriteSelectionView> kFactionSpriteSelectionView;
}  // namespace

void MainSelectedFactionView::OnCreated() {
    m_factionSwitcherButton->OnSinglePressEvent.Add(this, &MainSelectedFactionView::OnToggleButtonPressed);
}

void FactionSpriteSelectionView::SwitchFaction(FactionEnum faction) const {
    Live(Object().GetComponent<Image>())->Sprite = faction == FactionEnum::DARK    ? m_darkSprite
                                                   : faction == FactionEnum::LIGHT ? m_lightSprite
                                                                                   : m_defaultSprite;
}

void FactionSpriteSelectionView::DataParts(DataFields& data) {
    data("Light", m_lightSprite);
    data("Dark", m_darkSprite);
    data("Default", m_defaultSprite);
}

void MainSelectedFactionView::Initialize(FactionEnum faction) {
    m_currentDisplayFaction = faction;
    PlayFactionVFX();
}

void MainSelectedFactionView::SetInteractiveFactionSwitcherButton(bool isInteractive) const {
    GUIUtils::SetButtonInteractive(*m_factionSwitcherButton, isInteractive,
                                   LocalizationStringIds::CHANGE_FACTION_NOT_AVAILABLE_HINT);
}

void MainSelectedFactionView::OnToggleButtonPressed() {
    // The flag is set before the display faction changes, so whoever hears of the change already
    // finds the animation running.
    if (std::exchange(m_isToggleAnimationPlaying, true)) return;
    m_currentDisplayFaction = IsDark() ? FactionEnum::LIGHT : FactionEnum::DARK;
    PressMeaning::Set(*m_factionSwitcherButton, IsDark());
    TaskUtils::HVForget(PlayToggleAsync(), Shared(*this));
}

Task<> MainSelectedFactionView::PlayToggleAsync() {
    co_await PlayIconTweensAsync();
    // Cleared even if the view is gone, so that nobody waits for it forever; only the effects need
    // a living object.
    m_isToggleAnimationPlaying = false;
    if (!IsDestroyed()) PlayFactionVFX();
}

Task<> MainSelectedFactionView::PlayIconTweensAsync() {
    m_changeFactionVFX->SetActive(true);
    m_lightFactionVFX->SetActive(false);
    m_darkFactionVFX->SetActive(false);
    // The faction has already changed, so this is the newly chosen icon, which comes to the front
    // before it moves.
    ChosenIcon().SetAsLastSibling();

    const Seconds time = m_animationDuration;
    const Ref<Sequence> swap = NewSequence({.Owner = &Object()});
    // With the defaults, the swap runs from 0.2 s to 0.4 s. The chosen icon goes to x = -40 and
    // grows to 1.2 at 0.3 s, the other goes to x = 40 and shrinks to 0.8; both end at 1.
    for (const auto& [icon, sign] : {std::pair{&ChosenIcon(), 1.f}, {&OtherIcon(), -1.f}}) {
        swap->Insert(time, MoveAnchoredTo(*icon, -sign * m_iconTargetVector, time))
            .Insert(time, ScaleTo(*icon, Vector3(1 + sign * m_iconScaleOffset), time / 2))
            .Insert(time + time / 2, ScaleTo(*icon, Vector3(1), time / 2));
    }
    co_await swap->Ended();
}

void MainSelectedFactionView::PlayFactionVFX() const {
    m_changeFactionVFX->SetActive(false);
    m_lightFactionVFX->SetActive(!IsDark());
    m_darkFactionVFX->SetActive(IsDark());
    ChosenIcon().SetAsLastSibling();
    // The same places as at the end of the swap, so nothing jumps when this follows it.
    ChosenIcon().SetAnchoredPosition(-m_iconTargetVector);
    OtherIcon().SetAnchoredPosition(m_iconTargetVector);
}

void MainSelectedFactionView::DataParts(DataFields& data) {
    data("IconTargetVector", m_iconTargetVector);
    data("AnimationDuration", m_animationDuration);
    data("IconScaleOffset", m_iconScaleOffset);
}

}  // namespace zarn::faction
