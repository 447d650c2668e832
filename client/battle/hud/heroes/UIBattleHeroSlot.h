#pragma once

#include "client/battle/heroes/ClientHeroesController.h"
#include "client/battle/hud/heroes/HeroSlotButtons.h"
#include "client/gui/elements/UIButton.h"

namespace zarn::inline battle {
struct AIComm;
}

namespace zarn::view {

/// One of a side's places for a hero. Its state is only ever what the simulation has said. Template
/// "Hud/Heroes/Slot".
class UIBattleHeroSlot final : public UIElement {
 public:
    static constexpr int CAMERA_MOTION_DURATION = 200;  // ms

    int Index = 0;
    void DataParts(DataFields& data);

    /// Only a spectator names the side.
    void UpdateSlot(const HeroSlot& now, const ClientBattleSide* side = nullptr);
    /// With the highest level of the side's altars.
    void UpdateSlotAvailable(int maxLevel);
    /// It takes a hero that has just come onto the field.
    void Initiate(ClientUnit& clientUnit);
    void Refresh(ClientUnit* hero) { m_hero = hero; }
    void SetHeroAbilityActive(bool value);

    void SetResurrectTime(int startTick, int finishTick) const {
        m_heroMainButton->SetResurrectTime(startTick, finishTick);
    }

    HeroSlotStateEnum CurrentSlotState() const { return m_now.State; }
    bool IsEmpty() const { return m_now.State == HeroSlotStateEnum::EMPTY; }
    // These two may be null.
    const UnitType* Prototype() const { return m_now.Type; }
    ClientUnit* Hero() const { return m_hero.Living(); }
    int TickUntil() const { return m_now.ResurrectUntil; }
    Point2I DeadHeroLogicLastCell() const { return m_now.Grave; }

 private:
    void OnCreated() override;
    void ExplainRefusal(const AIComm& order, int code);
    void ShowHero(const ClientBattleSide* side);

    void OnAddClick();
    void OnHeroClick();
    void OnLongTapHeroClick();
    void OnAbilityClick();
    void OpenHeroBuilder();
    void TryBuyUnit() const;

    Part<UIButton> m_heroAddButton{this, "Add"};
    Part<SceneObject> m_addShadow{this, "AddShadow"};
    Part<UIBattleHeroMainButton> m_heroMainButton{this, "Main"};
    Part<UIBattleHeroAbilityButton> m_heroAbilityButton{this, "Ability"};

    HeroSlot m_now;
    HeroReference m_hero;
    int m_maxLevel = -1;
    bool m_isAbilityEnable = true;
};

}  // namespace zarn::view
