#include "client/meta/leagues/DivisionViews.h"

#include "client/gui/layers/ViewLoader.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/League.h"

namespace zarn::leagues {
namespace {

const TemplateClass<LeaguesProgressBarView> kLeaguesProgressBarView;
const TemplateClass<UIMainLeaguesProgressItem> kUIMainLeaguesProgressItem;
const TemplateClass<LeaguesProgressAdapter> kLeaguesProgressAdapter;
const TemplateClass<LeaguesFactionRewardView> kLeaguesFactionRewardView;
const TemplateClass<LeaguesProgressView> kLeaguesProgressView;

struct DivisionHolder final : ViewsHolder {
    UIMainLeaguesProgressItem* View = nullptr;

    void CollectViews() override { View = Root().GetComponent<UIMainLeaguesProgressItem>(); }
};

}  // namespace

void LeaguesProgressBarView::SetProgress(const DivisionProgress& progress, int minimalRatingToDraw) const {
    const float share = std::clamp(progress.Normalized, 0.f, 1.f);
    m_slider->SetValue(share);
    m_handler->SetAnchors({share, m_handler->AnchorMin().y}, {share, m_handler->AnchorMax().y});
    m_handler->Object().SetActive(progress.IsHere);
    m_handlerIcon->Object().SetActive(progress.Rating >= minimalRatingToDraw);
    // Behind the middle the rating stands before its mark, so that it does not leave the division.
    const bool isBefore = share > 0.5f;
    RectTransform& text = RectOf(*m_handlerText);
    text.SetAnchoredPosition({std::copysign(text.AnchoredPosition().x, isBefore ? -1 : 1), 0});
    m_handlerText->Align = isBefore ? TextAlign::Right : TextAlign::Left;
    m_handlerText->SetText(std::to_string(progress.Rating));
}

void LeaguesProgressBarView::SetIsSelected(bool isSelected) const {
    const Place& place = isSelected ? m_selected : m_other;
    RectTransform& rect = RectOf(*this);
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, place.Y});
    rect.SetSize({rect.Size().x, place.Height});
    RectOf(*m_handlerIcon).SetSize(place.IconSize);
}

void LeaguesProgressBarView::DataParts(DataFields& data) {
    data("Selected", m_selected);
    data("Other", m_other);
}

void LeaguesProgressBarView::Place::DataParts(DataFields& data) {
    data("Y", Y);
    data("Height", Height);
    data("IconSize", IconSize);
}

void UIMainLeaguesProgressItem::SetDivision(const LeaguesProgressItemModel& division) const {
    const zarn::Division& rule = *division.Division->Division;
    m_leagueIcon->Sprite = division.Icon;
    m_leagueBackground->Sprite = division.Background;
    m_leagueName->SetText(division.Name);
    m_leagueRating->SetText(std::to_string(rule.Rating));
    m_leagueRating->Object().SetActive(rule.Rating >= m_minimalRatingToDraw);
    const std::vector<Image*> stars = PartsNamed<Image>(*this, "Star");
    for (int star = 0; star < std::ssize(stars); ++star) stars[star]->Object().SetActive(star < rule.Number);
    RecalculateLayoutsAround(stars.front()->Object());
    m_rewardLabel->SetActive(!division.Rewards.IsEmpty());

    m_openText->SetText(division.Cards.empty() ? "" : division.Hint);
    m_openText->Color = division.Division->HintColor;
    m_openedPanelSeparator->Color = division.Division->HintColor;
    m_openedPanelSeparator->Object().SetActive(!division.Cards.empty());

    const bool isDark = division.Faction == FactionEnum::DARK;
    m_lightProgress->SetProgress(division.Progress.Light, m_minimalRatingToDraw);
    m_darkProgress->SetProgress(division.Progress.Dark, m_minimalRatingToDraw);
    m_lightProgress->SetIsSelected(!isDark);
    m_darkProgress->SetIsSelected(isDark);
    m_currentLeagueFrame->Sprite = m_currentLeagueSprites[division.Faction];
    m_currentLeagueFrame->Object().SetActive(division.Progress.Of(division.Faction).IsHere);
}

void UIMainLeaguesProgressItem::DataParts(DataFields& data) {
    data("CurrentFrames", m_currentLeagueSprites);
    data("MinimalRatingToDraw", m_minimalRatingToDraw);
}

void LeaguesProgressAdapter::OnCreated() {
    RecyclingList::OnCreated();
    m_data = ItemStore<LeaguesProgressItemModel>(*this);
}

std::shared_ptr<ViewsHolder> LeaguesProgressAdapter::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<DivisionHolder>();
    holder->Init(ViewTemplate("Leagues/Division"), Scroll().Content(), index);
    return holder;
}

void LeaguesProgressAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    UIMainLeaguesProgressItem& view = *static_cast<DivisionHolder&>(holder).View;
    const LeaguesProgressItemModel& division = m_data[holder.ItemIndex];
    Emptying.Raise(view);
    view.SetDivision(division);
    Filling.Raise(view, division);
}

void LeaguesProgressAdapter::OnBeforeRecycle(ViewsHolder& holder, int) {
    Emptying.Raise(*static_cast<DivisionHolder&>(holder).View);
}

void LeaguesProgressAdapter::DataParts(DataFields& data) {
    data("DivisionWidth", ItemSize);
    if (const auto padding = data.Get<float>("Padding")) Padding.Left = Padding.Right = *padding;
}

void LeaguesFactionRewardView::SetUp(bool isPassedByLight, bool isPassedByDark) const {
    const bool isCollected = isPassedByLight && isPassedByDark;
    m_lightIcon->SetEnabled(isPassedByLight);
    m_darkIcon->SetEnabled(isPassedByDark);
    m_collected->SetEnabled(isCollected);
    m_glow->SetEnabled(isCollected);
    m_chest->Color = isCollected ? m_collectedColor : m_activeColor;
}

void LeaguesFactionRewardView::DataParts(DataFields& data) {
    data("Active", m_activeColor);
    data("Collected", m_collectedColor);
}

void LeaguesProgressView::SwitchFaction(FactionEnum faction) const {
    const bool isDark = faction == FactionEnum::DARK;
    m_lightFactionIcon->Color = isDark ? m_inactiveIconColor : m_activeIconColor;
    m_darkFactionIcon->Color = isDark ? m_activeIconColor : m_inactiveIconColor;
    m_factionShieldImage.SetSpriteByFaction(faction);
}

void LeaguesProgressView::DataParts(DataFields& data) {
    data("FirstDivisionCards", FirstDivisionCards);
    data("Shield", m_factionShieldImage);
    data("ActiveIcon", m_activeIconColor);
    data("InactiveIcon", m_inactiveIconColor);
}

}  // namespace zarn::leagues
