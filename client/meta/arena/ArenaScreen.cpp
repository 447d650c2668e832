#include "client/meta/arena/ArenaScreen.h"

#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/CompositeFormat.h"
#include "platform/motion/ValueTween.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"

namespace zarn::arena {
namespace {

const TemplateClass<RangedSlider> kRangedSlider;
const TemplateClass<ArenaRewardView> kArenaRewardView;
const TemplateClass<ArenaRewardsPanelView> kArenaRewardsPanelView;
const TemplateClass<ArenaView> kArenaView;

constexpr const char* REWARD_TEXT_FORMAT =
    "{0} <size=30><voffset=4><sprite name=\"icon_arena_postcombat_coin\"></voffset></size>";

}  // namespace

void RangedSlider::SetRangeValues(std::vector<float> values) {
    if (values.size() != m_ranges.size()) {
        throw ArgumentException(
            fmt::format("{0} length must be equal to length of {1}. Expected: {2}, but got {3}.", "values",
                        "m_ranges", m_ranges.size(), values.size()));
    }
    m_rangeValues = std::move(values);
}

float RangedSlider::ConvertPointsToSliderValue(float points, const std::vector<float>& ranges,
                                               const std::vector<float>& rangeValues) {
    if (ranges.size() <= 1 || rangeValues.size() != ranges.size()) return points;
    std::size_t i = 1;
    while (i < ranges.size() - 1 && rangeValues[i] < points) ++i;
    const float length = rangeValues[i] - rangeValues[i - 1];
    const float share = length == 0 ? 0 : std::clamp((points - rangeValues[i - 1]) / length, 0.0f, 1.0f);
    return std::lerp(ranges[i - 1], ranges[i], share);
}

void RangedSlider::SetValue(float points) const {
    m_slider->SetValue(PlaceOf(points));
    m_edgeVfx->SetEmitting(false);
}

Task<> RangedSlider::SetValueWithAnim(float last, float points, CancellationToken token) const {
    const float from = PlaceOf(last), to = PlaceOf(points);
    if (from == to) co_return;
    PlaySound(SoundEventType::UIMetaBattlepassAddProgress);
    const Subscription end([this, life = Live(this)] {
        StopSound(SoundEventType::UIMetaBattlepassAddProgress);
        if (life) m_edgeVfx->SetEmitting(false);
    });
    co_await Delay(Seconds(0.25), token);
    const auto show = [this](float place) { m_slider->SetValue(place); };
    co_await m_edgeVfx->SlideAsync(from, to, Seconds(m_fillTime), show, token);
}

void RangedSlider::DataParts(DataFields& data) {
    data("Ranges", m_ranges);
    data("FillTime", m_fillTime);
}

void ArenaRewardsPanelView::OnEnabled() {
    UIElement::OnEnabled();
    std::vector<float> values = m_rewardsPoints;
    values.insert(values.begin(), 0);
    Points->SetRangeValues(std::move(values));
    const std::vector<ArenaRewardView*> rewards = Rewards();
    for (std::size_t i = 0; i < rewards.size(); ++i)
        rewards[i]->RewardText->SetText(
            FormatWith(REWARD_TEXT_FORMAT, static_cast<int>(m_rewardsPoints.at(i))));
    SetArenaHintsEnabled(rewards.back()->WinCheckmark->IsEnabled());
}

void ArenaRewardsPanelView::UpdateCheckmarkState(int index, bool isPassed) const {
    const std::vector<ArenaRewardView*> rewards = Rewards();
    if (index >= std::ssize(rewards)) return;
    rewards[index]->WinCheckmark->SetEnabled(isPassed);
    if (rewards[index] == rewards.back()) SetArenaHintsEnabled(isPassed);
}

void ArenaRewardsPanelView::SetArenaHintsEnabled(bool lastRewardCollected) const {
    m_hintArenaRewardsCollected->SetActive(lastRewardCollected);
    m_hintArenaDescription->SetActive(!lastRewardCollected);
}

void ArenaRewardsPanelView::DataParts(DataFields& data) { data("RewardsPoints", m_rewardsPoints); }

void ArenaView::Show() {
    UIElement::Show();
    if (m_fadeInTweener) m_fadeInTweener->Complete();
    if (m_screenOpenTweener) TaskUtils::HVForgetWithCancelling(m_screenOpenTweener->PlayAsync());
}

Task<> ArenaView::ZoomToBannerAsync() {
    if (m_hideBattleTweener) co_await PlayWithoutPressesAsync(*m_hideBattleTweener);
}

Task<> ArenaView::CancelZoomAsync() {
    if (m_hideBattleTweener) m_hideBattleTweener->Reset();
    if (m_showBattleTweener) co_await PlayWithoutPressesAsync(*m_showBattleTweener);
}

Task<> ArenaView::PlayWithoutPressesAsync(HVTweener& animation) const {
    const Live<CanvasGroup> group(Object().GetComponent<CanvasGroup>());
    group->BlocksHits = false;
    const Subscription end([group] {
        if (group) group->BlocksHits = true;
    });
    co_await animation.PlayAsync();
}

Task<> ArenaView::PrepareChangeFactionAsync(FactionEnum faction, CancellationToken token) {
    TweenValue(*m_background, &Graphic::Color, m_background.Of(faction), Seconds(0.45),
               {.Ease = Ease::InOutSine, .Delay = Seconds(0.15)});
    if (!m_fadeOutTweener) co_return;
    m_fadeOutPlayed = true;
    co_await m_fadeOutTweener->PlayAsync(std::move(token));
}

void ArenaView::CompleteChangeFaction(FactionEnum faction) {
    m_factionPanel->UpdateFactionEnum(faction);
    m_art.SetSpriteByFaction(faction);
    m_background.SetColorByFaction(faction);
    m_bannerPanel.SetColorByFaction(faction);
    for (const HeaderView* header : {&*m_header, &*RewardsPanelView->Header})
        header->SetColors(m_headerColors.Of(faction));
    if (std::exchange(m_fadeOutPlayed, false) && m_fadeInTweener)
        TaskUtils::HVForgetWithCancelling(m_fadeInTweener->PlayAsync());
}

void ArenaView::DataParts(DataFields& data) {
    data("Tint", m_background);
    data("Ground", m_bannerPanel);
    data("Art", m_art);
    data("HeaderColors", m_headerColors);
}

}  // namespace zarn::arena
