#pragma once

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/hud/menus/UIBattleCard.h"

namespace zarn::inline battle {
struct AIComm;
struct AICommBuyUnit;
}  // namespace zarn::inline battle

namespace zarn::view {

/// A type of unit to train, with how many are ordered and a button that takes one back. Template
/// "Hud/Menus/UnitCard".
class UIBattleUnitCard : public UIBattleCard {
 protected:
    void Present(const UnitType& unitType);
    void ShowTraining(ClientBuildingHelper::TrainingCount training);
    ResourceLack ShowCost() const;
    virtual void OnDeleteClick() = 0;
    /// Whether it is for what the card shows.
    virtual bool IsMeantBy(const AICommBuyUnit& order) const;

    void OnCreated() override;

    const UnitType* m_unitType = nullptr;

 private:
    void OnAnswered(const AIComm& order, int code);

    Part<UIButton> m_buttonDelete{this, "Delete"};
    Part<FlatBar> m_progress{this, "Progress"};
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
    bool IsMeantBy(const AICommBuyUnit& order) const override;

    Live<ClientBuilding> m_building;
    bool m_hiringEnabled = true;
};

}  // namespace zarn::view
