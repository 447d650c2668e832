#pragma once
#include <any>

#include "client/app/utils/Locker.h"
#include "client/battle/input/layouts/UIBattleAbstractLayout.h"
#include "platform/values/Ambient.h"

namespace zarn::view {

/// The layouts of a battle, for those who activate them:
/// `Dispatcher().ActivateLayout(BattleLayout::UnitBuilder)`. BuildingSet takes GHBuildingSetArgs, and
/// BuildingRallyPointSet may take GHRallyPointSetArgs.
ENUM(BattleLayout, Default, ReplayDefault, ReplayObserver, SelectionUnits, SelectionBuilding,
     FilterUnitSelection, SelectRectangle, SelectPolygon, ScrollBuilder, ArenaCardsBuilder, UnitBuilder,
     BuildingBuilder, HeroBuilder, TrainingQueue, BuildingSet, UnitSet, BuildingRallyPointSet, MarkerPointSet,
     BuildingRemove, UnitPatrolTargeting, UnitBombardTargeting)

class UIBattleLayouts;

/// Holds the one layout that is active, and switches to another: only the elements of the HUD in which the
/// two differ are touched. What a layout throws meanwhile is logged, and the switch goes on.
class UIBattleDispatcher : public Ambient<UIBattleDispatcher>, public EventListener {
 public:
    static constexpr const char* AmbientName = "dispatcher of layouts";

    UIBattleDispatcher();
    ~UIBattleDispatcher();

    /// Activates the first layout, and follows the selection from then on.
    void Start();
    void Update();
    void OnUISwitcherChanged();

    UIBattleAbstractLayout& Layout(BattleLayout layout) const;
    UIBattleAbstractLayout* ActiveLayout() const { return m_activeLayout; }
    UIBattleAbstractLayout* PrevActiveLayout() const { return m_prevActiveLayout; }
    /// Only during a switch.
    UIBattleAbstractLayout* NewActiveLayout() const { return m_newActiveLayout; }
    bool IsActive(BattleLayout layout) const { return m_activeLayout == &Layout(layout); }
    Event<> OnLayoutChanged;

    /// Throws during another switch. Null leaves none active.
    void ActivateLayout(UIBattleAbstractLayout* layout, const std::any& argument = {});
    void ActivateLayout(BattleLayout layout, const std::any& argument = {}) {
        ActivateLayout(&Layout(layout), argument);
    }
    void ActivateLayoutBySelection();
    /// Without its argument.
    void ActivatePreviousLayout();
    void DeactivateLayout(const UIBattleAbstractLayout& layout);

    /// While the second is held a long tap spans no rectangle.
    Locker HotkeyLocker, LongTapLocker;

    /// Between these two nothing can be activated.
    void ReplayRestart();
    void OnSceneReset();

 private:
    void OnSelectionChanged();
    HudElements Switch(UIBattleAbstractLayout* layout, const std::any& argument, HudElements& toShow);

    std::unique_ptr<UIBattleLayouts> m_layouts;
    bool m_isBusy = false;
    UIBattleAbstractLayout *m_activeLayout = nullptr, *m_prevActiveLayout = nullptr,
                           *m_newActiveLayout = nullptr;
};

/// There from the battle's initialization on.
inline UIBattleDispatcher& Dispatcher() { return UIBattleDispatcher::Current(); }

}  // namespace zarn::view
