// The points of the minimap that stand for one thing each.

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/minimap/UIBattleMinimapRenderer.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/objects/ClientCheckPoint.h"
#include "client/battle/objects/ClientFlag.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "shared/script/commands/view/MarkCommands.h"

namespace zarn::view {
namespace {

using enum GAIMarkGroundType;

/// From 0 up to 1 and back, once in a period.
float Swing(Seconds time, Seconds period) { return 1 - std::abs(2 * std::fmod(time / period, 1.0) - 1); }

/// Lets a point swell and shrink.
class MinimapPulse final : public Component {
 public:
    void DataParts(DataFields& data) {
        data("Largest", m_largest);
        data("Period", m_period);
    }

 private:
    void OnCreated() override { m_start = GameTime(); }
    void OnUpdate() override {
        GetTransform().SetLocalScale(
            Vector3(std::lerp(1.0f, m_largest, Swing(GameTime() - m_start, m_period))));
    }

    float m_largest = 1.1f;
    Seconds m_period{2}, m_start{0};
};

/// The point of a box that is yet to come is faint, and pulses shortly before it does.
class BonusBoxIconView final : public Component {
 public:
    void SetAsPreviewState(int untilTick) {
        m_start = GameTime();
        m_isPreview = true;
        if (untilTick - ClientBattleContext::CurrentTick() >= kPulseTicks)
            m_pulseTick = untilTick - kPulseTicks;
    }
    void SetAsNormalState() { m_isPreview = false; }

 private:
    static constexpr int kPulseTicks = 50;

    void OnUpdate() override {
        constexpr float kFaint = 0.35f, kSmallest = 0.55f;
        constexpr Seconds kGrowth{0.5}, kFadeIn{0.2}, kPulse{1};
        const Seconds age = GameTime() - m_start;
        const float grown = m_isPreview ? 1 - std::pow(1 - std::min(1.0, age / kGrowth), 3) : 1;
        GetTransform().SetLocalScale(Vector3(std::lerp(kSmallest, 1.0f, grown)));

        const bool pulses = m_pulseTick && ClientBattleContext::CurrentTick() >= *m_pulseTick;
        const float previewAlpha =
            pulses ? std::lerp(kFaint, 1.0f, Swing(age, kPulse)) : kFaint * std::min(1.0, age / kFadeIn);
        Object().GetComponent<Image>()->Color.A = m_isPreview ? previewAlpha : 1;
    }

    Seconds m_start{0};
    bool m_isPreview = false;
    std::optional<int> m_pulseTick;
};

const TemplateClass<MinimapPulse> kPulse;
const TemplateClass<BonusBoxIconView> kBonusBoxIcon;

void Recolor(const SceneObject& point, const ClientBattleSide* side) {
    const ClientBattleSideAppearance& look =
        side ? side->Appearance : ClientBattleAppearanceSettings::Current().NeutralSideAppearance;
    point.GetComponent<Image>()->Color =
        look.GetOtherMinimapColorByBiome(ClientMapInstance::GetCurrentBiome());
}

}  // namespace

SceneObject& UIBattleMinimapRenderer::CreateActionPoint(std::string_view templateName,
                                                        Vector3 worldPoint) const {
    const Transform* const original = m_templates->FindChild(templateName);
    if (!original) throw ArgumentOutOfRangeException(fmt::format("templateName={}", templateName));
    SceneObject& point = SceneObject::Copy(original->Object(), {.Parent = &*m_actionsParent});
    RectOf(point).SetAnchors({0, 0});
    RectOf(point).SetAnchoredPosition(ConvertPosition(worldPoint));
    return point;
}

SceneObject& UIBattleMinimapRenderer::AddPoint(const ClientEntity& entity, std::string_view templateName) {
    Live<SceneObject>& point = m_entityPoints[&entity];
    if (!point) point = &CreateActionPoint(templateName, entity.Position());
    return *point;
}

void UIBattleMinimapRenderer::RemovePoint(const ClientEntity& entity) {
    if (const auto removed = m_entityPoints.extract(&entity); removed && removed.mapped())
        removed.mapped()->Destroy();
}

void UIBattleMinimapRenderer::GoldMineAdd(ClientGoldMine& goldMine) { AddPoint(goldMine, "GoldMine"); }

void UIBattleMinimapRenderer::GoldMineRemove(ClientGoldMine& goldMine) { RemovePoint(goldMine); }

void UIBattleMinimapRenderer::FlagAdd(ClientFlag& flag) {
    Recolor(
        AddPoint(flag, EnumText(flag.Kind() == ClientFlagType::None ? ClientFlagType::Tavern : flag.Kind())),
        flag.Side());
}

void UIBattleMinimapRenderer::FlagChange(ClientFlag& flag) {
    Recolor(*m_entityPoints.at(&flag), flag.Side());
}

void UIBattleMinimapRenderer::CheckPointAdd(ClientCheckPoint& checkPoint) {
    AddPoint(checkPoint, "CheckPoint");
}

void UIBattleMinimapRenderer::CheckPointRemove(ClientCheckPoint& checkPoint) { RemovePoint(checkPoint); }

void UIBattleMinimapRenderer::BonusBoxAdd(ClientBonusBox& box) {
    SceneObject& point =
        AddPoint(box, box.Model() == ClientEventObjectModelType::SummonStone ? "SummonStone" : "Chest");
    Recolor(point, nullptr);
    box.IsInPreviewState() ? point.GetComponent<BonusBoxIconView>()->SetAsPreviewState(box.PreviewUntilTick())
                           : SetBonusBoxNormalState(box);
}

void UIBattleMinimapRenderer::BonusBoxRemove(ClientBonusBox& box) { RemovePoint(box); }

void UIBattleMinimapRenderer::SetBonusBoxNormalState(ClientBonusBox& box) {
    const auto point = m_entityPoints.find(&box);
    if (point == m_entityPoints.end()) return;
    point->second->GetComponent<BonusBoxIconView>()->SetAsNormalState();
    BonusBoxDetected(box);
}

void UIBattleMinimapRenderer::BonusBoxDetected(const ClientBonusBox& box) {
    CreateOnceAction(box.Position(), "BonusBoxPulse");
}

void UIBattleMinimapRenderer::BonusBoxTakeable(const ClientBonusBox& box) {
    if (m_entityPoints.contains(&box)) BonusBoxDetected(box);
}

void UIBattleMinimapRenderer::ArenaSpawnZoneAdd(Vector3 position, const ClientBattleSide& side) {
    if (m_sidesWithSpawnZone.insert(side.Id).second) Recolor(CreateActionPoint("SpawnZone", position), &side);
}

SceneObject& UIBattleMinimapRenderer::CreateGhostMarkGround(Point2I cell, GAIMarkGroundType type) const {
    if (type < GhostChestSmallGround || type > GhostSummoningStone) throw ArgumentOutOfRangeException("type");
    return CreateActionPoint(type == GhostSummoningStone ? "SummonStoneGhost" : "ChestGhost",
                             Entities().Map.CenterCellWorldPoint(cell));
}

SceneObject* UIBattleMinimapRenderer::CreateMarkGround(Vector3 position, GAIMarkGroundType type, int angle,
                                                       Color color) const {
    constexpr float kBehind = 1.5f;  // cells
    const bool isEdge = type == ArrivalsEdge || type == EvacuationEdge;
    if (!isEdge && type != DestinationArea && type != DestinationAreaWithoutColor) {
        HVLogger::ErrorFmt("An invalid value of GroundMark type (type={})", type);
        return nullptr;
    }
    const float turn = glm::radians(float(angle));
    SceneObject& point = CreateActionPoint(isEdge ? "Edge" : "Arrow",
                                           position + kBehind * Vector3(std::sin(turn), 0, -std::cos(turn)));
    point.GetTransform().SetLocalEulerAngles({0, 0, type == EvacuationEdge ? angle + 180 : angle});
    for (Image* image : point.GetComponentsInChildren<Image>(Inactive::Include))
        image->Color = color.WithAlpha(image->Color.A);
    return &point;
}

}  // namespace zarn::view
