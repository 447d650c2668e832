#pragma once

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/hud/menus/UIBattleCard.h"

namespace zarn::inline battle {
struct AIComm;
}

namespace zarn::view {

/// A type of unit to train, with how many are ordered and a button that takes one back. Template
/// "Hud/Menus/UnitCard".
class UIBattleUnitCard : public UIBattleCard {
 protected:
    void Present(const UnitType& unitType);
    void ShowTraining(ClientBuildingHelper::TrainingCount training);
    ResourceLack ShowCost() const;
    virtual void OnDeleteClick() = 0;

    void OnCreated() override;
    /// Counts an order at the tap, until the simulation has answered it.
    void CountOrder();

    const UnitType* m_unitType = nullptr;

 private:
    void OnAnswered(const AIComm& order, int code);

    Part<UIButton> m_buttonDelete{this, "Delete"};
    Part<FlatBar> m_progress{this, "Progress"};
    int m_unanswered = 0;
    Seconds m_lastOrder{0};
};

/// It orders from the side as a whole; the simulation picks the building.
class UIBattleUnitEntity final : public UIBattleUnitCard {
 public:
    void Initiate(const UnitType& unitType) { Present(unitType); }

 private:
    void Refresh() override;
    void OnClick() override;
    void OnDeleteClick() override;
};

/// It orders from one building.
class UIBattleBuildingUnitEntity final : public UIBattleUnitCard {
 public:
    void Initiate(ClientBuilding& building, const UnitType& unitType, bool hiringEnabled);

 private:
    void Refresh() override;
    void OnClick() override;
    void OnDeleteClick() override;

    Live<ClientBuilding> m_building;
    bool m_hiringEnabled = true;
};

}  // namespace zarn::view
