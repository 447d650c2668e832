#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/spectator/SpectatorSideViews.h"

namespace zarn::view {

/// A spectator's part of the HUD, template "Hud/Spectator/Indicators": the time, a panel for each alliance,
/// on the left and on the right in turn, and the result of the latest combat.
class UIBattleSpectatorIndicatorsView final : public UIElement {
 public:
    void DataParts(DataFields& data);

 private:
    struct Watch {
        SpectatorModel Model;
        SpectatorCombatResults Combat;
        std::map<int, UIBattleSpectatorIndicatorsSideView*> IndicatorsViewBySideId;
    };

    void OnCreated() override;
    void OnUpdate() override;
    void InitializeModel();
    void AddSideView(std::size_t alliance, std::size_t side);

    void OnShowBattleResultButtonPressed();
    void ShowLosses(const SpectatorAllianceModel& alliance, const CombatResult& result) const;

    void OnUnitDied(ClientUnit& unit, ShellCategoryEnum deathType);
    void OnUnitDamaged(ClientUnit& unit);
    void OnScrollActivated(int sideId, const ScrollType& scroll);

    Part<IndicatorView> m_timeIndicator{this, "Time"};
    Part<RectTransform> m_left{this, "LeftAlliances"}, m_right{this, "RightAlliances"};
    Part<RectTransform> m_combatResultView{this, "CombatResult"};
    Part<UIButton> m_showCombatResultButton{this, "ShowCombatResult"};
    SpectatorParams m_params;
    bool m_showHeroesInArmyList = false;
    std::shared_ptr<Watch> m_watch;  // from when the battle runs
};

}  // namespace zarn::view
