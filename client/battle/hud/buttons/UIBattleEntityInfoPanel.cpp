#include "client/battle/hud/buttons/UIBattleEntityInfoPanel.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/objects/ClientFlag.h"
#include "client/battle/units/ClientUnit.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "core/numbers/IntUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleEntityInfoPanel> kEntityInfoPanel;
constexpr Seconds kShowTime{5};

std::string NameOf(const ClientBuilding& building) {
    const std::string name = Localized(building.Prototype().Name);
    if (building.Prototype().Levels.Count() <= 1) return name;
    const bool isUpgrading = building.ProcessState() == ClientBuildingProcessState::Upgrading;
    return fmt::format("{} {}", name,
                       IntUtils::ArabicToRoman(building.VisibleUpgradeLevel() + (isUpgrading ? 2 : 1)));
}

std::string NameOf(const ClientEntity& entity) {
    if (const auto* unit = dynamic_cast<const ClientUnit*>(&entity)) return Localized(unit->Prototype().Name);
    if (const auto* building = dynamic_cast<const ClientBuilding*>(&entity)) return NameOf(*building);
    if (const auto* flag = dynamic_cast<const ClientFlag*>(&entity)) return Localized(flag->TitleId());
    const auto& goldMine = dynamic_cast<const ClientGoldMine&>(entity);
    return fmt::format("{}: {}", Localized(goldMine.Prototype().Name), goldMine.Gold());
}

}  // namespace

void UIBattleEntityInfoPanel::Initiate(ClientEntity& entity) {
    m_labelName->SetText(NameOf(entity));
    m_entity = entity.EntityReference();
    m_deadline = GameTime() + kShowTime;
    Show();
    RecalculateLayoutsAround(m_labelName->Object());
    OnLateUpdate();
}

bool UIBattleEntityInfoPanel::IsStillWanted() const {
    if (!m_entity || !m_entity->CheckReference() || GameTime() >= m_deadline) return false;
    const auto* const living = dynamic_cast<const IEntityLivingWeaponOwner*>(&m_entity->Entity());
    return living ? !living->IsDead() && living->IsVisibleForUser()
                  : ClientBattleContext::Session.IsSpectator;
}

void UIBattleEntityInfoPanel::OnLateUpdate() {
    if (IsStillWanted()) return PlaceOver(*this, m_entity->Entity().Position());
    m_entity.reset();
    Hide();
}

}  // namespace zarn::view
