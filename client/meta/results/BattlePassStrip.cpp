/*
 * Shows the battle pass level and its bar after a battle, with the earned points counting up. Fill
 * must come first: it stores the progress from before the battle, which AddPoints then builds on,
 * and sets up the texts and the daily limit. Each step of the count ends in ShowPoints, which
 * draws the bar from that stored progress plus the points added so far.
 */
#include "client/meta/results/BattlePassStrip.h"

#include <cmath>

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::results {
namespace {

const TemplateClass<PostCombatBattlePassView> kBattlePassView;

}  // namespace

void PostCombatBattlePassView::Fill(const BPLevelProgress& progress, int earnedPoints,
                                    PersistentCurrencyRepository& currencies) {
    constexpr int kPoints = Currency::ID_BATTLE_PASS_POINT;
    m_progress = progress;
    // Makes any count that still runs outdated, so it cannot draw over the new values.
    ++m_additions;
    m_bpLevelText->SetText(std::to_string(progress.Level));
    m_bpNextLevelPanel->SetActive(progress.Level < progress.LastLevel);
    m_bpNextLevelText->SetText(std::to_string(progress.Level + 1));

    const auto* const limit = currencies.CurrencyLimitInfo().Find(kPoints);
    // Without a limit the largest int stands for it, and SetProgressBarValues then hides the limit
    // text.
    SetProgressBarValues(progress.PointsCount, earnedPoints,
                         currencies.CurrencyLimitCollection().GetOr(kPoints, 0),
                         limit ? limit->Amount : std::numeric_limits<int>::max());
    ShowPoints(0);
}

void PostCombatBattlePassView::SetProgressBarValues(int previousPoints, int earnedPoints, int spentLimit,
                                                    int maxLimit) const {
    using Ids = LocalizationStringIds;
    const bool isLimitReached = earnedPoints + spentLimit >= maxLimit;
    // Only points within the limit can complete the level. With a limit of 100, 80 spent and 30
    // earned, 110 reaches the limit and 20 count. Hitting it exactly also counts as reached.
    const int counted = isLimitReached ? std::min(earnedPoints, maxLimit - spentLimit) : earnedPoints;
    m_blockerEffect->SetActive(isLimitReached);
    m_limitText->Object().SetActive(maxLimit != std::numeric_limits<int>::max());
    m_limitText->SetText(isLimitReached ? Localized(Ids::DAILY_LIMIT_REACHED)
                                        : Localized(Ids::DAILY_LIMIT, earnedPoints + spentLimit, maxLimit));
    m_limitText->Color = isLimitReached ? m_limitColor : m_normalColor;
    m_pointsPlusText->Color = isLimitReached ? m_limitColor : m_normalColor;
    m_pointsPlusText->Object().SetActive(isLimitReached || earnedPoints != 0);
    // True only if this battle crosses the line: 90 of 100 with 20 counted gives 110 and completes
    // the level, while a level that was full before does not light up again.
    const bool isCompleted =
        previousPoints < m_progress.PointsMax && previousPoints + counted >= m_progress.PointsMax;
    m_bpNextLevelActive->SetActive(isCompleted);
    m_awardedSliderBackground->SetActive(isCompleted);
}

void PostCombatBattlePassView::AddPoints(Pace pace, int from, int to, Seconds duration) {
    // Each call takes a new number, and a step draws only while its number is the latest. Older
    // counts run on without drawing. From 10 to 30, a share of 0.5 shows 20.
    const auto show = [=, this, addition = ++m_additions](float share) {
        if (addition == m_additions)
            ShowPoints(static_cast<float>(from) + share * static_cast<float>(to - from));
    };
    StartEffect(CountUp(std::move(pace), *this, duration, show, SoundEventType::UIMetaBattlepassAddProgress));
}

void PostCombatBattlePassView::ShowPoints(float addedPoints) const {
    const auto before = static_cast<float>(m_progress.PointsCount),
               needed = static_cast<float>(m_progress.PointsMax);
    const auto shareOf = [needed](float points) {
        // A level that needs no points shows a full bar, which also avoids dividing by zero.
        return needed > 0 ? std::clamp(points / needed, 0.0f, 1.0f) : 1;
    };
    const float old = shareOf(before), now = shareOf(before + addedPoints);
    m_pointsPlusText->SetText(fmt::format("+{}", static_cast<int>(addedPoints)));
    // Rounds up and stops at the maximum, while the plus text cuts off: at 40 + 2.3 of 100 they
    // read "43/100" and "+2". Whole numbers agree.
    m_pointsText->SetText(fmt::format(
        "{}/{}", std::clamp(static_cast<int>(std::ceil(before + addedPoints)), 0, m_progress.PointsMax),
        m_progress.PointsMax));
    m_mainSlider->SetValue(now);
    m_oldSlider->SetValue(old);
    m_edgeVfx->SetX(now);
    // The edge glows only while the bar is ahead of its old value, so not at 0 added points or on
    // a bar that was already full.
    m_edgeVfx->SetEmitting(now > old);
}

void PostCombatBattlePassView::DataParts(DataFields& data) {
    data("Normal", m_normalColor);
    data("LimitReached", m_limitColor);
}

}  // namespace zarn::results
