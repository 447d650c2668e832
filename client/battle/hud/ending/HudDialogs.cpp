#include "client/battle/hud/ending/HudDialogs.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UI.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattlePanelConfirm> kPanelConfirm;
const TemplateClass<UIBattleSoonBattleEndNotification> kSoonBattleEnd;
const TemplateClass<UIBattleScreenDimmer> kScreenDimmer;

void ShowProgress(Slider& bar, int percent, int sideId) {
    bar.SetValue(percent);
    PartsNamed<TextLabel>(bar, "Text").at(0)->SetText(fmt::format("{}%", percent));
    const auto side = Entities().Sides.find(sideId);
    if (side == Entities().Sides.end())
        return HVLogger::Error(fmt::format(
            "UIBattleSoonBattleEndNotification.Initiate::Battle side with id:{} not found", sideId));
    const Gradient& colors = side->second->Appearance.ProgressBarGradient;
    PartsNamed<Image>(bar, "Fill").at(0)->Gradient = Shading{colors.Evaluate(0), colors.Evaluate(1)};
}

}  // namespace

// An answer hides the panel, so it is called on a copy.
void UIBattlePanelConfirm::OnCreated() {
    m_okButton->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(std::function(m_okClick)); });
    m_cancelButton->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(std::function(m_cancelClick)); });
    UISwitcher().ValuesChanged.Add(this, [this](const GUIBattleSwitcher&) { UpdateCancelButton(); });
}

void UIBattlePanelConfirm::Initiate(std::function<void()> okClick, std::function<void()> cancelClick) {
    m_okClick = std::move(okClick);
    m_cancelClick = std::move(cancelClick);
}

void UIBattlePanelConfirm::OnEnabled() {
    UIElement::OnEnabled();
    UpdateCancelButton();
}

void UIBattlePanelConfirm::OnDisabled() {
    UIElement::OnDisabled();
    m_okClick = m_cancelClick = nullptr;
}

void UIBattlePanelConfirm::UpdateCancelButton() const {
    m_cancelButton->Object().SetActive(UISwitcher().ButtonBuildingBuildCancel());
}

void UIBattleSoonBattleEndNotification::Initiate(int leftTime, int ownPercent, int enemyPercent, int ownSide,
                                                 int enemySide) {
    m_textSoonEndTime->SetText(Localized(LocalizationStringIds::TECH_0_MIN, leftTime));
    ShowProgress(*m_sliderOwn, ownPercent, ownSide);
    ShowProgress(*m_sliderEnemy, enemyPercent, enemySide);
    m_mainPanel->Alpha = 1;
    m_shownTime = 0;
    UI::InfoFeed().MessageLimit = FEED_MESSAGES_LIMIT_WHEN_NOTIFICATION_VISIBLE;
}

void UIBattleSoonBattleEndNotification::OnUpdate() {
    m_shownTime += FrameLoop::Current().Delta().count();
    m_mainPanel->Alpha = 1 - std::clamp((m_shownTime - m_delayBeforeClose) / m_panelFadeoutTime, 0.0f, 1.0f);
    if (m_mainPanel->Alpha == 0) Hide();
}

void UIBattleSoonBattleEndNotification::DataParts(DataFields& data) {
    data("DelayBeforeClose", m_delayBeforeClose);
    data("PanelFadeoutTime", m_panelFadeoutTime);
}

void UIBattleScreenDimmer::OnUpdate() {
    const float step = FrameLoop::Current().Delta(FrameClock::Unscaled) / m_fadeLength;
    float& alpha = CanvasGroupOf(*this).Alpha;
    alpha = std::clamp(alpha + (m_isDimmed ? step : -step), 0.0f, 1.0f);
}

}  // namespace zarn::view
