#include "client/battle/hud/arena/FlagProgressBars.h"

#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/hud/widgets/UIBattleAlphaGroupFader.h"
#include "client/gui/lists/FillRow.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {

namespace {

using FlagBar = UIBattleProgressBarFlags;
using FlagBars = UIBattleProgressBarFlagsReconstructor;

const TemplateClass<FlagBar> kFlagBar;
const TemplateClass<FlagBars> kFlagBars;

}  // namespace

void FlagBar::DataParts(DataFields& data) { data("SwipeGradientColors", m_swipeGradientColors); }

void FlagBar::Initiate(const ClientBattleSide& side, int amount) {
    m_amount = amount;
    m_arrowColor = side.Appearance.ProgressBarArrowColor;
    m_thumb->Color = side.Appearance.ProgressBarThumbColor;
    m_bar->SetColors(side.Appearance.ProgressBarGradient, m_swipeGradientColors);
    m_bar->Empty();
    SetPosition(0, 0);
}

void FlagBar::SetPosition(int position, int velocity) {
    m_bar->GlideTo(position, m_amount);
    const bool pointsLeft = m_bar->Object().GetComponent<Image>()->FillsFromOtherEnd;
    FillRow(pointsLeft ? "Hud/Arena/ArrowLeft" : "Hud/Arena/ArrowRight",
            std::vector(std::max(velocity, 0), m_arrowColor), m_arrows, *m_arrowContent,
            [](Color color, Image& arrow) { arrow.Color = color; });
}

void FlagBar::OnLateUpdate() {
    const Image& fill = *m_bar->Object().GetComponent<Image>();
    RectOf(*m_thumb).SetAnchors({fill.FillsFromOtherEnd ? 1 - m_bar->Value() : m_bar->Value(), 0.5f});
    m_thumb->Object().SetActive(m_bar->Value() > 0);
}

void FlagBars::OnCreated() {
    UISwitcher().ValuesChanged.Add(this, [this](const GUIBattleSwitcher& switcher) {
        Object().SetActive(m_bars && switcher.PanelProgressBars());
    });
}

void FlagBars::Show(int amount, const ClientBattleSide& side1, const ClientBattleSide& side2) {
    m_bars = {&*m_bar1, &*m_bar2};
    if (!BattleEntityUtils::IsAllySide(side1)) std::ranges::reverse(*m_bars);
    (*m_bars)[0]->Initiate(side1, amount);
    (*m_bars)[1]->Initiate(side2, amount);

    // It must have been active once to hear of the switch.
    UIElement::Show();
    Object().SetActive(UISwitcher().PanelProgressBars());
    const auto& fader = *Object().GetComponent<UIBattleAlphaGroupFader>();
    fader.InstantlyFadeIn();
    fader.FadeOut();
}

void FlagBars::UpdateBar(int position1, int position2, int velocity1, int velocity2) const {
    if (!m_bars) throw ObjectDisposedException("m_bars");
    (*m_bars)[0]->SetPosition(position1, velocity1);
    (*m_bars)[1]->SetPosition(position2, velocity2);
}

void FlagBars::Hide() {
    m_bars.reset();
    UIElement::Hide();
}

}  // namespace zarn::view
