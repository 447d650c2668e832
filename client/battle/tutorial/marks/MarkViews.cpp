#include "client/battle/tutorial/marks/MarkViews.h"

#include "client/battle/buildings/BuildingTemplateSettings.h"
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/tutorial/marks/ActionMarks.h"
#include "client/battle/units/ClientUnit.h"
#include "client/battle/units/ClientUnitHud.h"
#include "core/scene/EngineUtils.h"
#include "platform/physics/Collider.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {
namespace {

const TemplateClass<MarkUnitRecolored> kUnit;
const TemplateClass<MarkBuildingRecolored> kBuilding;
const TemplateClass<MarkGroundRecolored> kGround;
const TemplateClass<MarkGroundAreaWithArrow> kAreaWithArrow;
const TemplateClass<MarkGroundAreaWithCornerArrows> kAreaWithCornerArrows;

/// The way from the middle of an area to the edge that the angle names; none for an odd one.
Vector2 TowardsEdge(int angle) {
    switch (angle) {
        case 0:
            return {0, -1};
        case 90:
            return {1, 0};
        case 180:
            return {0, 1};
        case 270:
            return {-1, 0};
        default:
            return {0, 0};
    }
}

}  // namespace

void AbstractMark::Recolor(Color color) const {
    EngineUtils::Recolore(Object().GetComponentsInChildren<Image>(Inactive::Include), color);
}

void AbstractMark::TieTo(IEntityLivingWeaponOwner& entity) {
    m_entity = entity.EntityReference();
    OnLateUpdate();
}

void AbstractMark::OnLateUpdate() {
    if (!m_entity) return;
    auto* const entity = static_cast<IEntityLivingWeaponOwner*>(m_entity->TryGetEntity());
    // He may have fallen and gone since the last picture.
    if (!entity || !Entities().Dynamics.Contains(entity->Id()) || entity->IsDead())
        return Marks().RemoveEntityMark(m_entity->RefId());
    m_plane->Object().SetActive(entity->IsVisibleForUser());
    Follow(*entity);
}

void AbstractMark::FaceCamera() const { GetTransform().LookAt(Stage().Camera.GetTransform().Position()); }

void AbstractMark::Cover(RectI cells) const {
    const Vector2 size(cells.Width(), cells.Height());
    GetTransform().SetPosition(
        BattleMap3DUtils::GetPointOnSurface({cells.XMin() + size.x / 2, 0, cells.YMin() + size.y / 2}));
    m_area->SetSizeDelta(size * kUnitsOfCell);
}

void MarkUnitRecolored::Initiate(ClientUnit& unit, bool isBillboard, Color color) {
    m_isBillboard = isBillboard;
    Recolor(color);
    TieTo(unit);
}

void MarkUnitRecolored::Follow(IEntityLivingWeaponOwner& entity) {
    constexpr float kBarHeight = 0.05f;
    GetTransform().SetPosition(entity.Position());
    if (m_isBillboard) FaceCamera();
    if (!m_lifted) return;
    const auto& unit = static_cast<ClientUnit&>(entity);
    const ClientUnitIndicators shown = unit.Indicators().Indicators();
    const int bars = HasFlag(shown, ClientUnitIndicators::HealthBar) +
                     HasFlag(shown, ClientUnitIndicators::BonusHealthBar);
    m_lifted->SetAnchoredPosition(
        {0, (unit.Collider().WorldBounds().Size().y + bars * kBarHeight) * kUnitsOfCell});
}

void MarkBuildingRecolored::DataParts(DataFields& data) {
    data("ArrowOffsetByIndicator", m_arrowOffsetByIndicator);
    data("MaxCameraScaleOffset", m_maxCameraScaleOffset);
    data("AnimationDuration", m_animationDuration);
}

void MarkBuildingRecolored::Initiate(ClientBuilding& building, Color color) {
    m_indicators = building.Indicators();
    Recolor(color);
    TieTo(building);
}

void MarkBuildingRecolored::Follow(IEntityLivingWeaponOwner& entity) {
    const auto& building = static_cast<ClientBuilding&>(entity);
    if (std::exchange(m_indicators, building.Indicators()) != building.Indicators()) {
        m_liftedFrom = GetTransform().Position();
        m_liftTimeLeft = m_animationDuration;
    }
    m_liftTimeLeft = std::max(m_liftTimeLeft - FrameLoop::Current().Delta(), Seconds(0));
    const double lifted = EaseFunction(Ease::OutCubic)(1 - m_liftTimeLeft / m_animationDuration);
    GetTransform().SetPosition(Mix(m_liftedFrom, ShownPosition(building), static_cast<float>(lifted)));
    FaceCamera();
}

/// Bars keep their size on the screen, so in the world they take more room the farther the camera is.
Vector3 MarkBuildingRecolored::ShownPosition(const ClientBuilding& building) const {
    if (building.IsBarrier()) return building.TemplateSettings().MarkAnchor().Position();  // it has no bars
    float barsHeight = 0;
    for (const auto& [indicators, height] : m_arrowOffsetByIndicator) {
        if ((std::to_underlying(indicators) & ~std::to_underlying(m_indicators)) == 0) barsHeight += height;
    }
    const Vector3 resting = building.TemplateSettings().WorldHealthBarPosition() + kUp * barsHeight;
    const BattlefieldCamera& camera = Stage().Camera;
    const float distance = glm::distance(camera.GetTransform().Position(), resting);
    const float far =
        (distance - camera.DistanceMin()) / std::max(camera.DistanceMax() - camera.DistanceMin(), 1.0f);
    return resting + kUp * (std::clamp(far, 0.0f, 1.0f) * m_maxCameraScaleOffset * barsHeight);
}

void MarkGroundRecolored::DataParts(DataFields& data) {
    data("EnableFadeAnimation", m_enableFadeAnimation);
    data("UseRecolor", m_useRecolor);
}

void MarkGroundRecolored::Initiate(Vector3 position, int width, int angle, Color color) {
    GetTransform().SetPosition(position);
    GetTransform().SetRotation(BattleMap3DUtils::Orientate(static_cast<float>(angle)));
    GetTransform().SetLocalScale({width, 1, width});
    if (m_useRecolor) Recolor(color);
}

void MarkGroundRecolored::OnEnabled() {
    if (!m_enableFadeAnimation) return;
    for (Image* image : Object().GetComponentsInChildren<Image>())
        FadeTo(*image, std::exchange(image->Color.A, 0), FADE_DURATION, {.Clock = FrameClock::Unscaled});
}

void MarkGroundAreaWithArrow::Initiate(RectI cells, int angle, Color color, bool revers) {
    Cover(cells);
    // Half a cell inside the edge, or outside of it.
    const Vector2 span = Vector2(cells.Width(), cells.Height()) + (revers ? 1.0f : -1.0f);
    m_arrow->SetAnchoredPosition(TowardsEdge(angle) * span * (kUnitsOfCell / 2));
    m_arrow->SetLocalEulerAngles({0, 0, revers ? angle - 180 : angle});
    Recolor(color);
}

void MarkGroundAreaWithCornerArrows::Initiate(ClientBuilding* building, RectI cells, Color color) {
    Cover(cells);
    Recolor(color);
    if (building) TieTo(*building);
}

}  // namespace zarn::view
