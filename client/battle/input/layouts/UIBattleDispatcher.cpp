#include "client/battle/input/layouts/UIBattleDispatcher.h"

#include "client/battle/entities/ComponentEventExecutor.h"
#include "client/battle/input/layouts/UIBattleLayouts.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/selection/UnitSelection.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::view {

namespace {

BattleLayout LayoutOfSelection() {
    if (BattleStartModeHelper::IsReplay())
        return BattleStartModeHelper::IsSpectatorReplay() ? BattleLayout::ReplayObserver
                                                          : BattleLayout::ReplayDefault;
    switch (PlayerSelection().SelectionType()) {
        case UnitSelectionType::None:
            return BattleLayout::Default;
        case UnitSelectionType::Units:
            return BattleLayout::FilterUnitSelection;
        case UnitSelectionType::Building:
            return BattleLayout::SelectionBuilding;
    }
    std::unreachable();
}

bool IsForWatching(BattleLayout layout) {
    return layout == BattleLayout::ReplayDefault || layout == BattleLayout::ReplayObserver ||
           layout == BattleLayout::SelectPolygon;
}

}  // namespace

UIBattleDispatcher::UIBattleDispatcher() : m_layouts(std::make_unique<UIBattleLayouts>()) {}

UIBattleDispatcher::~UIBattleDispatcher() = default;

UIBattleAbstractLayout& UIBattleDispatcher::Layout(BattleLayout layout) const {
    return m_layouts->Get(layout);
}

void UIBattleDispatcher::Start() {
    if (!BattleStartModeHelper::IsReplay())
        m_selectionChanges =
            PlayerSelection().OnSelectionChanged.Subscribe(this, &UIBattleDispatcher::OnSelectionChanged);
    ActivateLayoutBySelection();
}

void UIBattleDispatcher::Stop() {
    m_selectionChanges.Dispose();
    m_activeLayout = m_prevActiveLayout = nullptr;
}

void UIBattleDispatcher::Update() {
    if (m_activeLayout) m_activeLayout->UpdateLayout();
}

void UIBattleDispatcher::OnUISwitcherChanged() {
    if (m_activeLayout) m_activeLayout->OnUISwitcherChanged();
}

void UIBattleDispatcher::OnSelectionChanged() {
    if (!m_activeLayout ||
        !HasFlag(m_activeLayout->Styles(), GUIBattleLayoutStyles::DeactivateAtSelectionChanges))
        return;
    // The panel of units stays when it runs empty; workers have other orders than soldiers.
    const UnitSelection& selection = PlayerSelection();
    const bool needsOtherPanel =
        selection.SelectedBuilding() || (!selection.IsEmpty() && selection.IsWorkersOnly());
    if (needsOtherPanel || !IsActive(BattleLayout::FilterUnitSelection)) ActivateLayoutBySelection();
}

void UIBattleDispatcher::ActivateLayout(UIBattleAbstractLayout* layout, const std::any& argument) {
    if (m_isBusy) {
        const std::string busy = "Can not be activated layout until the activation is another layout";
        throw HVException(fmt::format("{} (layout={})", busy, layout ? layout->Name() : "null"), busy);
    }
    m_isBusy = true;
    const Subscription end([this] { m_isBusy = false; });
    m_prevActiveLayout = m_activeLayout;
    m_newActiveLayout = layout;
    Switch(layout, argument);
    m_newActiveLayout = nullptr;
    SafeRaise(OnLayoutChanged);
}

void UIBattleDispatcher::Switch(UIBattleAbstractLayout* layout, const std::any& argument) {
    HudElements toHide, toShow;
    if (m_activeLayout) HVSafeInvoke([&] { m_activeLayout->OnDeactivate(toHide); });
    m_activeLayout = layout;
    if (layout) {
        HVSafeInvoke([&] {
            layout->OnActivate(toShow, argument);
            HVLogger::Info("UIBattleDispatcher: Current Layout:",
                           {{CEParamNameS::ActiveLayout, layout->Name()}});
        });
    }
    for (const HudElement element : toHide) {
        if (!toShow.contains(element)) BattleHud().SetShown(element, false);
    }
    for (const HudElement element : toShow) BattleHud().SetShown(element, true);
    if (!layout) return;
    HVSafeInvoke([&] {
        layout->OnPostActivate(argument);
        layout->UpdateLayout();
    });
}

void UIBattleDispatcher::ActivateLayout(BattleLayout layout, const std::any& argument) {
    if (BattleStartModeHelper::IsReplay() && !IsForWatching(layout)) layout = LayoutOfSelection();
    ActivateLayout(&Layout(layout), argument);
}

void UIBattleDispatcher::ActivateLayoutBySelection() { ActivateLayout(LayoutOfSelection()); }

void UIBattleDispatcher::ActivatePreviousLayout() {
    if (m_prevActiveLayout) ActivateLayout(m_prevActiveLayout);
}

void UIBattleDispatcher::Cancel() {
    m_activeLayout && m_activeLayout->IsCancelledToPrevious() ? ActivatePreviousLayout()
                                                              : ActivateLayoutBySelection();
}

void UIBattleDispatcher::DeactivateLayout(const UIBattleAbstractLayout& layout) {
    if (&layout == m_activeLayout) ActivateLayoutBySelection();
}

void UIBattleDispatcher::ReplayRestart() {
    ActivateLayout(nullptr);
    Gestures().SetActiveGestureHandler(&GestureHandlers().Empty);
    m_isBusy = true;
}

void UIBattleDispatcher::OnSceneReset() {
    m_isBusy = false;
    m_prevActiveLayout = m_newActiveLayout = nullptr;
}

}  // namespace zarn::view
