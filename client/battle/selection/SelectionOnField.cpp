/*
 * Keeps a ring on the ground under an entity that is marked as selected, in a map keyed by the
 * entity's address. Showing a marker first removes the one the entity had, then builds a ring
 * under the screen's selection node, scales it and adds a component that moves it after the
 * entity. An air unit's ring also carries a half-transparent line, whose own component pulls its
 * lower end down to the ground.
 */
#include "client/battle/selection/SelectionOnField.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/selection/GroundMarks.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/battle/units/ClientUnitHud.h"
#include "platform/render/Lines.h"

namespace zarn::view {

namespace {

class SelectionMarker final : public Component {
 public:
    Live<ClientEntity> Entity;

 private:
    void OnLateUpdate() override {
        // Once the entity is gone, the ring stays where it last was until somebody hides it.
        if (Entity) GetTransform().SetPosition(Entity->Position() + GroundMarks::kLift);
    }
};

/// Stretches the line of its object down to the ground.
class AirTerrainProjection final : public Component {
 private:
    void OnLateUpdate() override {
        const Vector3 top = GetTransform().Position();
        Object().GetComponent<LineRenderer>()->Points = {top, GroundMarks::Laid(top)};
    }
};

}  // namespace

void SelectionOnField::ShowMarker(ClientUnit& unit) {
    SceneObject& marker = Show(unit, unit.TemplateSettings().SelectionScale);
    if (!ClientUnitHelper::IsAir(unit)) return;
    GroundMarks::MakeLine(marker.GetTransform(), ColorOf(Mark::Selected).WithAlpha(0.5f))
        .Object()
        .AddComponent<AirTerrainProjection>();
}

void SelectionOnField::ShowMarker(ClientBuilding& building) {
    Show(building, ClientBuildingHelper::GetActionScale(building));
}

SceneObject& SelectionOnField::Show(ClientEntity& entity, float scale) {
    HideMarker(entity);
    SceneObject& ring =
        GroundMarks::MakeRing(ClientBattleContext::Screen->SelectionNode(), ColorOf(Mark::Selected));
    ring.GetTransform().SetLocalScale(Vector3(scale));
    ring.AddComponent<SelectionMarker>().Entity = &entity;
    m_markers[&entity] = &ring;
    return ring;
}

void SelectionOnField::HideMarker(ClientEntity& entity) {
    // The entry leaves the map even where its ring is gone already, so a second call finds nothing
    // to do.
    const auto shown = m_markers.extract(&entity);
    if (!shown || !shown.mapped()) return;
    shown.mapped()->SetActive(false);
    shown.mapped()->Destroy();
}

void SelectionOnField::DestroyMarkers() {
    // The map is emptied before the first ring goes, so the loop runs over a list that nobody else
    // can reach.
    for (const auto& [entity, marker] : std::exchange(m_markers, {})) {
        if (marker) marker->Destroy();
    }
}

}  // namespace zarn::view
