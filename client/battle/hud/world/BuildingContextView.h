#pragma once

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/hud/widgets/UnitTile.h"
#include "client/battle/hud/world/BattleBuffContext.h"

namespace zarn::view {

/// What a building's indicators ask for: its name, its health, its buffs, the time until its work is done,
/// and the units that it is to train. Template "Hud/World/Building".
class BuildingContextView final : public View {
 public:
    void Initiate(ClientBuilding& building);

    /// Of its construction, its upgrade or the unit in training, whichever it shows.
    static std::optional<int> SecondsLeft(const ClientBuilding& building);

 private:
    void OnLateUpdate() override;
    void ShowQueue(ClientBuilding& building);
    void Place(const ClientBuilding& building) const;

    Part<TextLabel> m_nameText{this, "Name"}, m_timerText{this, "Time"};
    Part<RectTransform> m_timerPanel{this, "Timer"}, m_queueContent{this, "Queue"};
    Part<FlatBar> m_health{this, "Health"}, m_bonusHealth{this, "BonusHealth"};
    Part<BattleBuffContext> m_buffs{this, "Buffs"};

    Live<ClientBuilding> m_building;
    std::vector<Live<UnitTile>> m_queueViews;
};

}  // namespace zarn::view
