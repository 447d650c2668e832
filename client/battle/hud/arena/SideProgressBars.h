#pragma once

#include <map>

#include "client/battle/hud/arena/ProgressBarFill.h"
#include "client/gui/elements/UIElement.h"
#include "platform/motion/Sequence.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

class ClientBattleSide;
class UIBattleObjective;

/// What a script says of a side's bar. Texts go by their ids.
struct ProgressBarOrder {
    int Amount, Header, Hint;
    bool ShowValue, ValueHint;
    int ObjectiveId;
    bool ShowHeader;
    int Flags;

    bool WantsSideBar() const { return Flags ? Flags & 1 : ObjectiveId == 0; }
    bool WantsObjectiveBar() const { return Flags ? Flags & 2 : ObjectiveId > 0; }
};

/// Template "Hud/Arena/SideBar".
class UIBattleProgressBarSide final : public View {
 public:
    void Initiate(const ClientBattleSide& side, const ProgressBarOrder& order);
    int CurrentProgress() const { return m_currentProgress; }
    void SetCurrentProgress(int position);
    /// The only bar is larger and adorned, and need not tell whose it is.
    void SetAlone(bool isAlone);

    void ArenaBlink();
    /// One that has blinked stays lit.
    void StopBlinking();

    void DataParts(DataFields& data);

 private:
    struct HeaderLook {
        float Size = 0;
        zarn::Color Color;
        void DataParts(DataFields& data);
    };

    void OnCreated() override;
    void ShowValue() const;
    void TellWhoseItIs() const;

    Part<ProgressBarFill> m_bar{this, "Fill"};
    Part<TextLabel> m_label{this, "Value"}, m_header{this, "Header"};
    Part<SceneObject> m_decor{this, "Decor"};
    Part<Image> m_blinkImage{this, "Blink"}, m_glowImage{this, "Glow"};
    Gradient m_standardGradient;
    HeaderLook m_headerForOneBar, m_headerForSeveralBars;
    Seconds m_blinkSpeed{0};
    float m_blinkFadeIn = 1, m_blinkFadeOut = 0;
    int m_blinksCount = 0;

    const ClientBattleSide* m_side = nullptr;
    ProgressBarOrder m_order{};
    int m_currentProgress = 0;
    Ref<Sequence> m_blink;
};

/// The bars of the sides: one below the other, and in the arena side by side. A bar may also stand on an
/// objective.
class UIBattleProgressBarSideReconstructor final : public UIElement {
 public:
    static constexpr int BAR_HEIGHT = 69, BAR_HEIGHT_FOR_ONE_BAR = 110, ARENA_BAR_HORIZONTAL_SPACING = 4;

    using UIElement::Show;
    void Show(const ClientBattleSide& side, const ProgressBarOrder& order);
    void UpdateBar(const ClientBattleSide& side, int position) const;
    /// In the arena it stays, and the player's own blinks.
    void HideOrBlink(const ClientBattleSide& side);
    void StopProgressBarsBlinkingIfPossible() const;

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    /// False when the order is to be dropped.
    bool ShowOnObjective(const ClientBattleSide& side, const ProgressBarOrder& order);
    void Arrange();

    int m_barWidthForOneBar = 0, m_barWidthForSeveralBars = 0;
    std::map<const ClientBattleSide*, Live<UIBattleProgressBarSide>> m_bars;
    std::map<const ClientBattleSide*, Live<UIBattleObjective>> m_objectiveBars;
};

}  // namespace zarn::view
