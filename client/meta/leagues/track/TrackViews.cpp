#include "client/meta/leagues/track/TrackViews.h"

#include "client/gui/lists/FillRow.h"
#include "client/texts/LabelTexts.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::leagues {
namespace {

const TemplateClass<VprProgressBarView> kVprProgressBarView;
const TemplateClass<VprCardView> kVprCardView;
const TemplateClass<VprStepView> kVprStepView;

constexpr float kExpanded = 1.15f;
constexpr Seconds kExpandTime{0.2};

}  // namespace

void VprProgressBarView::SetColors(const zarn::Color& lastSeen, const zarn::Color& active) {
    m_lastSeen = lastSeen;
    m_active = active;
}

void VprProgressBarView::Draw(Painter& painter) {
    const Rect rect = RectOf(*this).LocalRect();
    const float begin = m_fill.IsFirst ? 0.5f : 0, end = m_fill.IsLast ? 0.5f : 1;
    const float radius = rect.Height / 2;
    const auto draw = [&](float share, float inset, const zarn::Color& color) {
        const float to = std::min(share, end);
        if (to <= begin) return;
        const float left = rect.X + begin * rect.Width, right = rect.X + to * rect.Width;
        painter.FillRect({left, rect.Y + inset, right - left, rect.Height - 2 * inset}, color);
        const Vector2 middle{0, rect.Y + radius};
        if (m_fill.IsFirst) painter.FillCircle(middle + Vector2(left, 0), radius - inset, color);
        if (to < 1) painter.FillCircle(middle + Vector2(right, 0), radius - inset, color);
    };
    draw(1, 0, m_rim);
    draw(1, 3, m_background);
    draw(m_fill.Active, 5, m_active);
    draw(m_fill.LastSeen, 5, m_lastSeen);
}

void VprProgressBarView::DataParts(DataFields& data) {
    data("Background", m_background);
    data("Rim", m_rim);
}

void VprCardView::SetFeature(const VprFeatureItemModel& feature) const {
    m_image->Sprite = feature.Sprite;
    SetLocalizedText(*m_titleText, feature.Title);
}

void VprStepView::SetStep(const VprStepsListItemModel& step) {
    const Look& look = m_looks.Of(step.Faction);
    m_progressBar->SetColors(look.LastSeen, look.Active);
    m_node->Color = look.Node;
    m_vprAmount->SetText(std::to_string(step.VprAmount));
    m_leagueBanner->SetActive(step.IsLeagueStep);
    m_divisionBanner->SetActive((step.IsDivisionStep || step.IsLast) && !step.IsLeagueStep);
    SetColorOfParts(*this, "Flag", m_leagueColors.GetOr(step.LeagueId, {}));
    SetDivisionTitleVisibility(step.IsDivisionStep && !step.IsLast);
    SetDivisionName(step.LocalizedDivisionName);
    m_container->Object().SetActive(!step.FeatureItems.empty());
    FillRow("Leagues/Card", step.FeatureItems, m_cards, *m_rewardGroup,
            [](const VprFeatureItemModel& feature, VprCardView& card) { card.SetFeature(feature); });
}

bool VprStepView::SetProgress(const VprUtils::Neighbours& step, VprProgressBarView::Fill points) {
    const auto threshold = static_cast<float>(step.Current);
    const bool isNewlyReached = points.LastSeen < threshold && points.Active >= threshold;
    m_iconPassed->SetActive(points.LastSeen >= threshold);
    m_iconUnreached->SetActive(points.LastSeen < threshold);
    m_graphicsActive->SetActive(isNewlyReached);
    points.LastSeen = VprUtils::CalculateVprSliderFill(step, points.LastSeen);
    points.Active = VprUtils::CalculateVprSliderFill(step, points.Active);
    m_progressBar->SetFill(points);
    return !std::exchange(m_wasActivated, isNewlyReached) && isNewlyReached;
}

Task<> VprStepView::PlayStepReachedAnimationAsync() const { return m_stepReachedAnimation->PlayAsync(); }

void VprStepView::SetContainerScale(bool isExpanded, bool isImmediate) {
    if (!isImmediate && m_expanded == isExpanded) return;
    m_expanded = isExpanded;
    const Vector3 scale(isExpanded ? kExpanded : 1);
    Tweens::Current().KillAll(TargetOf(*m_container));
    isImmediate ? m_container->SetLocalScale(scale) : void(ScaleTo(*m_container, scale, kExpandTime));
}

void VprStepView::OnDisabled() {
    UIElement::OnDisabled();
    m_wasActivated = false;
}

void VprStepView::DataParts(DataFields& data) {
    m_looks.DataParts(data);
    data("LeagueColors", m_leagueColors);
}

void VprStepView::Look::DataParts(DataFields& data) {
    data("LastSeen", LastSeen);
    data("Active", Active);
    data("Node", Node);
}

}  // namespace zarn::leagues
