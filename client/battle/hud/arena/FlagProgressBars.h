#pragma once

#include <array>

#include "client/battle/hud/arena/ProgressBarFill.h"
#include "client/gui/elements/UIElement.h"

namespace zarn::view {

class ClientBattleSide;

/// How many points a side has from its flags, with an arrow for each flag that it holds. Template
/// "Hud/Arena/FlagBar".
class UIBattleProgressBarFlags final : public View {
 public:
    void Initiate(const ClientBattleSide& side, int amount);
    void SetPosition(int position, int velocity);

    void DataParts(DataFields& data);

 private:
    void OnLateUpdate() override;

    Part<ProgressBarFill> m_bar{this, "Fill"};
    Part<Image> m_thumb{this, "Thumb"};
    Part<RectTransform> m_arrowContent{this, "Arrows"};
    std::vector<Live<Image>> m_arrows;
    Color m_arrowColor;
    int m_amount = 0;
    bool m_swipeGradientColors = false;
};

/// Two of them, against each other; that of the player's alliance is on the left.
class UIBattleProgressBarFlagsReconstructor final : public UIElement {
 public:
    using UIElement::Show;
    void Show(int amount, const ClientBattleSide& side1, const ClientBattleSide& side2);
    /// Throws ObjectDisposedException while there are no bars.
    void UpdateBar(int position1, int position2, int velocity1, int velocity2) const;
    void Hide() override;

 private:
    void OnCreated() override;

    Part<UIBattleProgressBarFlags> m_bar1{this, "Ours"}, m_bar2{this, "Theirs"};
    std::optional<std::array<UIBattleProgressBarFlags*, 2>> m_bars;  // as the simulation counts the sides
};

}  // namespace zarn::view
