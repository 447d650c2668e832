#include "client/battle/hud/world/WorldContextsController.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/EventBuses.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/world/BuildingContextView.h"
#include "client/battle/hud/world/WorldWidgets.h"
#include "client/battle/map/ClientGoldMine.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::view {

WorldContextsController::WorldContextsController()
    : m_units("Hud/World/Unit", Hud().UnitContextRoot()),
      m_buildings("Hud/World/Building", Hud().BuildingContextRoot()),
      m_plans("Hud/World/Plan", Hud().DynamicRoot()),
      m_goldMines("Hud/World/GoldMine", Hud().DynamicRoot()) {
    m_subscriptions += Buses::Building.IndicatorsChanged.Subscribe(
        [this](ClientBuilding& building, ClientBuildingIndicators indicators) {
            indicators > ClientBuildingIndicators::Selected ? OpenPanel(building)
                                                            : m_buildings.PutAway(building);
        });
    m_subscriptions += Buses::Building.TrainingQueueItemAdded.Subscribe(
        [this](ClientBuilding& building, const UnitTrainingQueueItem&) { OpenPanel(building); });
    m_subscriptions += Entities().Buildings.Removed.Subscribe(
        [this](ClientBuilding& building) { m_buildings.PutAway(building); });
    m_subscriptions += Entities().BuildingPlans.Added.Subscribe(
        [this](ClientBuildingPlan& plan) { m_plans.Of<UIBattleBuildingPlanContext>(plan).Initiate(plan); });
    m_subscriptions += Entities().BuildingPlans.Removed.Subscribe(
        [this](ClientBuildingPlan& plan) { m_plans.PutAway(plan); });
}

void WorldContextsController::OpenPanel(ClientBuilding& building) {
    m_buildings.Of<BuildingContextView>(building).Initiate(building);
}

void WorldContextsController::ShowContext(ClientUnit& unit) {
    m_units.Of<UIBattleUnitContext>(unit).Initiate(unit);
}

void WorldContextsController::HideContext(ClientUnit& unit) { m_units.PutAway(unit); }

void WorldContextsController::Recolor(ClientUnit& unit, ClientBattleSide& toSide) {
    m_units.Of<UIBattleUnitContext>(unit).SetHealthBarColorBySide(toSide);
}

void WorldContextsController::SetSaturation(ClientGoldMine& goldMine, int current, int optimal) {
    if (current == 0) return m_goldMines.PutAway(goldMine);
    m_goldMines.Of<UIBattleGoldMineContext>(goldMine).SetSaturation(
        goldMine.Position() + kUp * goldMine.Size().y, current, optimal);
}

WorldContextsController::Widgets::Widgets(const char* templateName, Transform& parent)
    : m_template(BuiltInResources::Current().LoadTemplate(templateName)), m_parent(parent) {}

SceneObject& WorldContextsController::Widgets::Take(const ClientEntity& entity) {
    Live<SceneObject>& widget = m_shown[&entity];
    if (widget) return *widget;
    if (m_spare.empty()) m_spare.emplace_back(&SceneObject::Copy(*m_template, {.Parent = &m_parent}));
    widget = m_spare.back();
    m_spare.pop_back();
    widget->SetActive(true);
    return *widget;
}

void WorldContextsController::Widgets::PutAway(const ClientEntity& entity) {
    const auto shown = m_shown.extract(&entity);
    if (!shown || !shown.mapped()) return;
    shown.mapped()->SetActive(false);
    m_spare.push_back(shown.mapped());
}

}  // namespace zarn::view
