#include "client/battle/hud/world/WorldWidgets.h"

#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/hud/world/AllianceColors.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/AwaitedOrders.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/battle/units/ClientUnitHud.h"
#include "client/battle/units/UnitMoveEngine.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/commands/BuildingCommands.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleUnitContext> kUnitContext;
const TemplateClass<UIBattleBuildingPlanContext> kPlanContext;
const TemplateClass<UIBattleGoldMineContext> kGoldMineContext;

constexpr std::nullopt_t kHidden = std::nullopt;

}  // namespace

void UIBattleUnitContext::Initiate(ClientUnit& unit) {
    m_unit = &unit;
    m_version = -1;
    const Vector3 scale(unit.TemplateSettings().BarScale);
    m_health->GetTransform().SetLocalScale(scale);
    m_bonusHealth->GetTransform().SetLocalScale(scale);
    // The signs at its ends stay beside it.
    RectOf(*this).SetSize({RectOf(*m_health).Size().x * scale.x, RectOf(*this).Size().y});
    SetHealthBarColorBySide(unit.Side());
    OnLateUpdate();
}

void UIBattleUnitContext::SetHealthBarColorBySide(const ClientBattleSide& side) const {
    m_health->Color = HealthBarColorOf(side);
    m_bonusHealth->Color = ClientBattleAppearanceSettings::Current().SecondHealthBarColor;
}

void UIBattleUnitContext::OnLateUpdate() {
    if (!m_unit) return;
    if (!m_unit->IsExists()) {
        HVLogger::Warning(
            "UIBattleUnitContext.LateUpdate::Trying to set UI Context of unexisting unit. Is it already "
            "erased?",
            {{CEParamNameS::Unit, m_unit->Object().Name}});
        return m_unit.Reset();
    }
    try {
        UpdateContent(*m_unit);
        UpdatePosition(*m_unit);
    } catch (...) {
        HVLogger::Exception("Exception in LateUpdate of UIBattleUnitContext", std::current_exception());
    }
}

void UIBattleUnitContext::UpdateContent(const ClientUnit& unit) const {
    using enum ClientUnitIndicators;
    const auto shows = [indicators = unit.Indicators().Indicators()](ClientUnitIndicators one) {
        return HasFlag(indicators, one);
    };

    m_health->Show(shows(HealthBar) ? std::optional(unit.NormalizedHealth()) : kHidden);
    m_bonusHealth->Show(shows(BonusHealthBar) ? std::optional(unit.NormalizedBonusHealth()) : kHidden);
    const bool showsEnergy = shows(EnergyBar) && ClientUnitHelper::IsEnergyBarIndicatorRequired(unit);
    m_energy->Show(showsEnergy ? std::optional(unit.NormalizedEnergy()) : kHidden);

    m_buffs->UpdateBuffPriorities(shows(BuffIcon) ? &unit : nullptr);

    m_groupNumber->Object().SetActive(shows(GroupIcon));
    if (shows(GroupIcon) && unit.Group()) m_groupNumber->SetText(std::to_string(unit.Group()->Index()));

    m_effect->Object().SetActive(shows(TaskIcon));
    if (!shows(TaskIcon)) return;
    switch (unit.TaskType()) {
        case ClientUnitTaskType::Patrol:
            m_effect->Sprite = m_patrolSprite;
            break;
        case ClientUnitTaskType::HoldPosition:
            m_effect->Sprite = m_holdPositionSprite;
            break;
        case ClientUnitTaskType::Bombard:
            m_effect->Sprite = m_bombardSprite;
            break;
        default:
            m_effect->Sprite = m_defaultSprite;
    }
}

void UIBattleUnitContext::UpdatePosition(const ClientUnit& unit) {
    const int version = std::max(Stage().Camera.TransformVersion(), unit.MoveEngine().Version());
    if (std::exchange(m_version, version) == version) return;
    PlaceOver(*this, unit.TemplateSettings().WorldHealthBarPosition());
    m_buffs->GetTransform().SetLocalScale(Vector3(ContextMenuScale(Stage().Camera.Distance())));
}

void UIBattleUnitContext::DataParts(DataFields& data) {
    data("PatrolSprite", m_patrolSprite);
    data("HoldPositionSprite", m_holdPositionSprite);
    data("BombardSprite", m_bombardSprite);
    data("DefaultSprite", m_defaultSprite);
}

void UIBattleBuildingPlanContext::OnLateUpdate() {
    const bool isTakenBack =
        m_buildingPlan && AwaitedOrders::HasAny<AICommBuildingRemove>(
                              [this](const auto& order) { return order.Bu == m_buildingPlan->Id(); });
    m_cancelButton->Object().SetActive(UISwitcher().ButtonBuildingPlanCancel() &&
                                       !BattleStartModeHelper::IsReplay() && !isTakenBack);
    if (m_buildingPlan) PlaceOver(*this, m_buildingPlan->Position() + Vector3(m_offset, 0));
}

void UIBattleBuildingPlanContext::OnClickRemove() {
    if (!m_buildingPlan) return HVLogger::Error("Building Plan is null.");
    AICommandHelper::SendBuildingPlanRemove(m_buildingPlan->Id());
}

void UIBattleGoldMineContext::SetSaturation(Vector3 worldPoint, int current, int optimal) {
    m_worldPoint = worldPoint;
    OnLateUpdate();  // a new one has none before it is first drawn
    m_count->SetText(optimal > 0 ? fmt::format("{}/{}", current, optimal) : std::to_string(current));
    m_count->Color = optimal > 0 || current == optimal ? m_normal : m_bad;
}

void UIBattleGoldMineContext::DataParts(DataFields& data) {
    data("Normal", m_normal);
    data("Bad", m_bad);
}

}  // namespace zarn::view
