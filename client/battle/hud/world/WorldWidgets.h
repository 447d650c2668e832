#pragma once

#include "client/battle/buildings/ClientBuildingPlan.h"
#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/battle/hud/world/BattleBuffContext.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/elements/UIButton.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

// What hangs over things of the battlefield and follows them on the screen.

namespace zarn::view {

/// The bars and icons that a unit's ClientUnitHud asks for. Template "Hud/World/Unit".
class UIBattleUnitContext final : public View {
 public:
    void Initiate(ClientUnit& unit);
    void SetHealthBarColorBySide(const ClientBattleSide& side) const;

    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;
    void UpdateContent(const ClientUnit& unit) const;
    void UpdatePosition(const ClientUnit& unit);

    Part<FlatBar> m_health{this, "Health"}, m_bonusHealth{this, "BonusHealth"}, m_energy{this, "Energy"};
    Part<BattleBuffContext> m_buffs{this, "Buffs"};
    Part<Image> m_effect{this, "Task"};
    Part<TextLabel> m_groupNumber{this, "Group"};
    std::shared_ptr<const Sprite> m_patrolSprite, m_holdPositionSprite, m_bombardSprite, m_defaultSprite;
    Live<ClientUnit> m_unit;
    int m_version = 0;
};

/// The button that takes a plan back. Template "Hud/World/Plan".
class UIBattleBuildingPlanContext final : public View {
 public:
    void Initiate(ClientBuildingPlan& plan) {
        m_buildingPlan = &plan;
        OnLateUpdate();
    }

 private:
    void OnCreated() override {
        m_cancelButton->OnSinglePressEvent.Add(this, &UIBattleBuildingPlanContext::OnClickRemove);
    }
    void OnLateUpdate() override;
    void OnClickRemove();

    Part<UIButton> m_cancelButton{this, "CancelPlan"};
    Live<ClientBuildingPlan> m_buildingPlan;
    Vector2 m_offset{0.75f, 1.75f};
};

/// How many workers a mine has. Template "Hud/World/GoldMine".
class UIBattleGoldMineContext final : public View {
 public:
    void SetSaturation(Vector3 worldPoint, int current, int optimal);

    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override { PlaceOver(*this, m_worldPoint); }

    Part<TextLabel> m_count{this, "Count"};
    Vector3 m_worldPoint{0};
    Color m_normal{0, 1, 0}, m_bad{1, 0, 0};
};

}  // namespace zarn::view
