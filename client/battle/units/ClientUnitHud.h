#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "platform/reactive/Event.h"

namespace zarn::view {

FLAGS(ClientUnitIndicators, None = 0, Selected = 1, HealthBar = 2, BonusHealthBar = 4, EnergyBar = 8,
      GroupIcon = 16, TaskIcon = 32, HideIcon = 64, BuffIcon = 128)

/// Where the bars and the mark of a selection go on a model.
class UnitTemplateSettings final : public Component {
 public:
    float SelectionScale = 1, BarScale = 1, BarOffset = 1;

    Vector3 WorldHealthBarPosition() const { return GetTransform().Position() + kUp * BarOffset; }
};

/// Decides in every frame which bars and icons its unit shows.
class ClientUnitHud final : public AbstractUnitComponent, public IUnitTransfer {
 public:
    static constexpr int SHOW_HEALTH_BAR_DURATION = 5000;  // ms

    ClientUnitIndicators Indicators() const { return m_indicators; }
    Event<> OnIndicatorsUpdated;

    void ShowHealthBar();
    void HideHealthBar() { m_showHealthBarToTime = 0; }
    void Reset();

    void Destroy() override;
    void ToTransfer(ClientBattleSide& toSide) override;

 private:
    void OnUpdate() override;
    ClientUnitIndicators CalculateIndicators() const;
    void ShowContext(bool shown);

    ClientUnitIndicators m_indicators{};
    std::int64_t m_showHealthBarToTime = 0;
    bool m_hasContext = false;
};

}  // namespace zarn::view
