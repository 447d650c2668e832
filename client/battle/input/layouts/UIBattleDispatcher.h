#pragma once
#include <any>

#include "client/app/utils/Locker.h"
#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "platform/values/Ambient.h"

namespace zarn::view {

/// The layouts of a battle, for those who activate them:
/// `Dispatcher().ActivateLayout(BattleLayout::UnitBuilder)`. LayoutArguments.h has what some of them
/// take, and UIBattleLayouts.cpp makes them.
ENUM(BattleLayout, Default, ReplayDefault, ReplayObserver, SelectionUnits, SelectionBuilding,
     FilterUnitSelection, SelectRectangle, SelectPolygon, ScrollBuilder, ArenaCardsBuilder, UnitBuilder,
     BuildingBuilder, HeroBuilder, TrainingQueue, BuildingSet, UnitSet, BuildingRallyPointSet, MarkerPointSet,
     BuildingRemove, UnitPatrolTargeting, UnitBombardTargeting, AssemblyPointSet, HeroAbilityTargeting,
     ScrollTargeting, ItemSelector)

class UIBattleLayouts;

/// Holds the one layout that is active, and switches to another: only the elements of the HUD in which the
/// two differ are touched. What a layout throws meanwhile is logged, and the switch goes on.
class UIBattleDispatcher : public Ambient<UIBattleDispatcher> {
 public:
    static constexpr const char* AmbientName = "dispatcher of layouts";

    UIBattleDispatcher();
    ~UIBattleDispatcher();

    /// Activates the first layout, and follows the selection from then on.
    void Start();
    /// Forgets the active one without a word to it or to the HUD: the battle is gone.
    void Stop();
    void Update();
    void OnUISwitcherChanged();

    UIBattleAbstractLayout& Layout(BattleLayout layout) const;
    UIBattleAbstractLayout* ActiveLayout() const { return m_activeLayout; }
    UIBattleAbstractLayout* PrevActiveLayout() const { return m_prevActiveLayout; }
    /// Only during a switch.
    UIBattleAbstractLayout* NewActiveLayout() const { return m_newActiveLayout; }
    bool IsActive(BattleLayout layout) const { return m_activeLayout == &Layout(layout); }
    bool IsAsking() const { return m_activeLayout && m_activeLayout->IsAsking(); }
    Event<> OnLayoutChanged;

    /// Throws during another switch. Null leaves none active.
    void ActivateLayout(UIBattleAbstractLayout* layout, const std::any& argument = {});
    /// In a replay, which takes no orders, those that are there to give one are not entered.
    void ActivateLayout(BattleLayout layout, const std::any& argument = {});
    void ActivateLayoutBySelection();
    /// Without its argument.
    void ActivatePreviousLayout();
    /// What the cancel button does.
    void Cancel();
    void DeactivateLayout(const UIBattleAbstractLayout& layout);

    /// While the second is held a long tap spans no rectangle.
    Locker HotkeyLocker, LongTapLocker;

    /// Between these two nothing can be activated.
    void ReplayRestart();
    void OnSceneReset();

 private:
    void OnSelectionChanged();
    void Switch(UIBattleAbstractLayout* layout, const std::any& argument);

    std::unique_ptr<UIBattleLayouts> m_layouts;
    Subscription m_selectionChanges;
    bool m_isBusy = false;
    UIBattleAbstractLayout *m_activeLayout = nullptr, *m_prevActiveLayout = nullptr,
                           *m_newActiveLayout = nullptr;
};

/// There for as long as the battle's scene.
inline UIBattleDispatcher& Dispatcher() { return UIBattleDispatcher::Current(); }

}  // namespace zarn::view
