// The ordinary views of a battle: with nothing selected, with units, with a building, and while a shape is
// drawn.
#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/layouts/UIBattleLayouts.h"
#include "client/battle/input/placement/RallyPoints.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/selection/RangeMarks.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/units/ClientUnitHelper.h"

namespace zarn::view {

namespace {

class UIBattleLayoutDefault final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnActivate(HudElements& activateElements, const std::any& argument) override {
        ListedLayout::OnActivate(activateElements, argument);
        m_isFleetButtonInitialized |= activateElements.contains(HudElement::FleetButton);
    }

 private:
    bool IsShown(HudElement element) const override {
        return ListedLayout::IsShown(element) &&
               (element != HudElement::FleetButton || m_isFleetButtonInitialized || HasFleet());
    }

    static bool HasFleet() {
        if (!ClientMapInstance::Instance->IsFleetAvailable) return false;
        return std::ranges::any_of(Entities().OwnSide().Units(), [](const ClientUnit* unit) {
            return ClientUnitHelper::IsWater(unit->Prototype());
        });
    }

    bool m_isFleetButtonInitialized = false;  // once it was there it stays
};

class UIBattleLayoutFilterUnitSelection final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;
    void UpdateLayout() override { BattleHud().UpdateUnitCommands(); }
};

class UIBattleLayoutSelectionBuilding final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any&) override {
        ClientBuilding& building = *Live(PlayerSelection().SelectedBuilding());
        if (building.Prototype().Type == BuildingTypeEnum::MANA_TOWER)
            RangeMarks::AddScrollDefences(m_radiuses, BattleSideRelation::Friendly);
        if (ClientBuildingHelper::IsRallyPointAllowed(building) || building.IsHeadquarters())
            m_rallyPointsVisualizer.emplace();
        BattleHud().EnterBuildingMenu(&building);
        RangeMarks::AddWeaponsAndAura(m_radiuses, building.GetTransform(), building.PrototypeLevel());
        FieldCamera().StartMovement(building.Position(), kCameraMotionDuration,
                                    BattlefieldCameraMovementMeasure::BySystemTime);
    }

    void UpdateLayout() override {
        if (m_rallyPointsVisualizer) m_rallyPointsVisualizer->Update();
    }

    void OnDeactivate(HudElements& deactivateElements) override {
        ListedLayout::OnDeactivate(deactivateElements);
        m_rallyPointsVisualizer.reset();
        m_radiuses.Clear();
        BattleHud().EnterBuildingMenu(nullptr);
    }

 private:
    static constexpr int kCameraMotionDuration = 150;  // ms

    std::optional<UIBuildingRallyPointsVisualizer> m_rallyPointsVisualizer;
    GroundMarkSet m_radiuses;
};

class UIBattleLayoutUnitsSelectionRectangle final : public ListedLayout {
 public:
    using ListedLayout::ListedLayout;

    void OnPostActivate(const std::any& argument) override {
        const auto* const way = std::any_cast<SelectRectangleActivationWay>(&argument);
        GestureHandlers().SelectionRectangle.ActivationWay = way ? *way : SelectRectangleActivationWay::Other;
    }
};

}  // namespace

void AddSelectionLayouts(UIBattleLayouts& layouts) {
    using enum HudElement;
    using Type = GUIBattleLayoutType;
    constexpr auto kFollows = GUIBattleLayoutStyles::DeactivateAtSelectionChanges,
                   kAdds = GUIBattleLayoutStyles::SupportSelectionModeAdd;
    UIBattleGestureHandlers& handlers = GestureHandlers();
    layouts.Add<UIBattleLayoutDefault>(BattleLayout::Default,
                                       {"UIBattleLayoutDefault", Type::Default, kFollows, &handlers.Idle,
                                        CommonPanels({ArmyButton, FleetButton, EntityButtons})});
    layouts.Add<UIBattleLayoutFilterUnitSelection>(BattleLayout::FilterUnitSelection,
                                                   {"UIBattleLayoutFilterUnitSelection",
                                                    Type::FilterUnitSelection,
                                                    kFollows,
                                                    &handlers.Idle,
                                                    CommonPanels({DeselectButton, EntityButtons}),
                                                    {UnitSpecs, DebugSeeUnitUIPresenter}});
    layouts.Add(BattleLayout::SelectionUnits,
                {"UIBattleLayoutSelectionUnits", Type::SelectionUnits, kFollows | kAdds, &handlers.Idle,
                 CommonPanels({DeselectButton})});
    layouts.Add<UIBattleLayoutSelectionBuilding>(BattleLayout::SelectionBuilding,
                                                 {"UIBattleLayoutSelectionBuilding", Type::SelectionBuilding,
                                                  kFollows, &handlers.Idle, CommonPanels({BuildingSpecs})});
    layouts.Add<UIBattleLayoutUnitsSelectionRectangle>(
        BattleLayout::SelectRectangle, {"UIBattleLayoutUnitsSelectionRectangle", Type::SelectRectangle, kAdds,
                                        &handlers.SelectionRectangle, CommonPanels({CancelButton})});
    layouts.Add(BattleLayout::SelectPolygon,
                {"UIBattleLayoutUnitsSelectionPolygon", Type::SelectPolygon, kAdds,
                 &handlers.SelectionPolygon, CommonPanels({CancelButton})});
}

}  // namespace zarn::view
