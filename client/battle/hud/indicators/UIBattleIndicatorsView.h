#pragma once

#include "client/battle/hud/indicators/IndicatorViews.h"

namespace zarn::view {

/// Between players it goes by the server's time, however far the views lag behind.
int SecondsOfBattle();

/// The row of resources and the battle's clock. A tap on one explains it.
class UIBattleIndicatorsView final : public UIElement {
 public:
    Part<IndicatorView> Gold{this, "Gold"}, Lumber{this, "Lumber"}, Food{this, "Food"}, Mana{this, "Mana"};
    /// The portal energy of the arena, where it takes the place of gold, lumber and mana.
    Part<IndicatorView> Silver{this, "Silver"};
    Part<IndicatorView> Time{this, "Time"};
    Event<> GoldClicked, LumberClicked, FoodClicked, ManaClicked, PortalEnergyClicked, TimerClicked;

    bool IsArena() const { return m_isArena; }

 private:
    void OnCreated() override;
    void OnUpdate() override;
    void Explain(IndicatorView& indicator, const Event<>& clicked, std::string (*hint)());
    void FollowResources();
    void ShowPanels() const;

    bool m_isArena = false;
    CompositeDisposable m_subscriptions;
};

}  // namespace zarn::view
