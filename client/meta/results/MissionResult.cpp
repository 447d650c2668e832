/*
 * Plays the outcome of a mission step by step: goals slide in, their points run up a total, and
 * the total lights stars that open rewards. Fill puts all views into their starting state and has
 * to run before PlayAsync, which reads back what it left there, such as the state images and the
 * reward cards. Goals, stars and cards are matched by index. Most steps await only the slide or
 * the pause and start flashes and counting as effects that run on beside them. A pace is handed
 * through every step and carries the player's wish to skip.
 */
#include "client/meta/results/MissionResult.h"

#include <cmath>

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/results/BattlePassStrip.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::results {
namespace {

using namespace std::chrono_literals;
using Ids = LocalizationStringIds;
using Lock = rewards::UIMainCommonRewardLockView;

constexpr Seconds BEFORE_GOALS_DELAY = 300ms, START_STARS_DELAY = 500ms, BEFORE_STARS_DELAY = 800ms;
constexpr Seconds BATTLE_PASS_SET_VALUE_DURATION = 300ms, kCounting = 400ms;
// The delay is a plain number because PlayOpenGlowAsync takes milliseconds, unlike the pauses
// above.
constexpr int MAXIMUM_STARS_COUNT = 3, OPEN_REWARD_DELAY = 100;  // milliseconds

const TemplateClass<PostcombatGoalView> kGoalView;
const TemplateClass<PostcombatBonusView> kBonusView;
const TemplateClass<PostcombatStarView> kStarView;
const TemplateClass<PostcombatMissionView> kMissionView;

void PlayStateSound(bool isDone) {
    PlaySound(isDone ? SoundEventType::UIMetaPostcombatObjectiveSucceeded
                     : SoundEventType::UIMetaPostcombatObjectiveFailed);
}

// A goal that was missed brings 0, whatever it is worth.
int PointsOf(const PostCombatData& data, const Ref<Goal>& goal) {
    return data.GoalsComplete.Contains(goal) ? goal->PointsAmount : 0;
}

// A goal need not have products; without them it brings no battle pass points.
int BattlePassPointsOf(const Goal& goal) {
    return goal.Products ? PostCombatUtils::GetBattlePassPoints(*goal.Products) : 0;
}

}  // namespace

// A goal

void PostcombatGoalView::SetGoal(const Goal& goal, bool isDone) const {
    // Checked before anything is changed, so a goal without a type leaves the view as it was.
    if (goal.GoalType == GoalTypeEnum::NONE) throw ArgumentOutOfRangeException("value");
    // The index also serves as the stored state: AppearAsync takes 0 for done when it picks the
    // sound.
    m_stateImage->UpdateIndex(isDone ? 0 : 1);
    m_image->UpdateIndex(goal.GoalType == GoalTypeEnum::MAIN ? 0 : 1);
    m_text->SetText(Localization::Instance().ParseLocalizationString(goal.Desc.Str()));
    m_scoreText->SetText("");
    PrepareToSlideIn(RectOf(*Line));
}

void PostcombatGoalView::SetScore(int value) const {
    m_scoreText->SetText(fmt::format("{}{}", value == 0 ? "" : "+", value));
}

// Only the slide is awaited. The flash starts the count from its callback, which may run after
// this coroutine has ended, so the pace and score are captured by value.
Task<> PostcombatGoalView::AppearAsync(Pace pace, int score) const {
    co_await SlideIn(pace, RectOf(*Line));
    PlayStateSound(m_stateImage->Index() == 0);
    StartEffect(m_scoreChangeEffect->PlayAsync(pace, [=, this] {
        StartEffect(CountUp(pace, *this, kCounting,
                            [=, this](float share) { SetScore(CountedTo(0, score, share)); }));
    }));
}

// The bonus

void PostcombatBonusView::SetEnable(bool isEnabled) const {
    m_stateImage->UpdateIndex(isEnabled ? 0 : 1);
    m_text->Color = isEnabled ? m_enabledColor : m_disabledColor;
    m_multiplierText->SetText("");
    PrepareToSlideIn(RectOf(*Line));
}

Task<> PostcombatBonusView::AppearAsync(Pace pace, float multiplier) const {
    co_await SlideIn(pace, RectOf(*Line));
    const bool isEnabled = m_stateImage->Index() == 0;
    PlayStateSound(isEnabled);
    // A bonus that was not earned still slides in with the sound of failure, but gets no flash and
    // no number.
    if (!isEnabled) co_return;
    StartEffect(m_multiplierChangeEffect->PlayAsync(pace, [=, this] {
        m_multiplierText->SetText(GUIUtils::WithDecimalMark(fmt::format("×{:.2f}", multiplier)));
    }));
}

void PostcombatBonusView::DataParts(DataFields& data) {
    data("Enabled", m_enabledColor);
    data("Disabled", m_disabledColor);
}

// A star

void PostcombatStarView::SetScores(int battlePassPoints, int rating) const {
    m_scores->SetActive(battlePassPoints > 0 || rating > 0);
    m_battlePassScoreText->SetText(fmt::format("+{}", battlePassPoints));
    m_battlePassScoreText->Object().SetActive(battlePassPoints > 0);
    m_scoreText->SetText(fmt::format("+{}", rating));
    m_scoreText->Object().SetActive(rating > 0);
    SetScoresEnabled(false);
}

void PostcombatStarView::SetScoresEnabled(bool isEnabled) const {
    CanvasGroupOf(*m_scores).Alpha = isEnabled ? 1 : 0.45f;
}

// This is no coroutine, so the sound plays at the call itself, while the star turns gold only when
// the flash runs its callback.
Task<> PostcombatStarView::ShineAsync(Pace pace, int index) const {
    StarView::PlayGoldStarAppearSound(index);
    return m_openEffect->PlayAsync(pace, [this] {
        Star->SetType(StarType::Gold);
        SetScoresEnabled(true);
    });
}

// All of it

void PostcombatMissionView::Fill(const PostCombatData& data, const Needs& needs, Period& whileShown) {
    const auto explain = [&](const zarn::Part<UIButton>& button, std::string text) {
        whileShown += button->OnSinglePressEvent.Subscribe(
            [hints = needs.Hints, text = std::move(text)] { hints->ShowHint({.DescriptionText = text}); });
    };
    m_name->SetText(Localized(data.MissionDescription->Name));
    m_totalText->SetText("0");
    const List<Ref<Goal>>& goals = data.MissionDescription->Goal;
    for (int i = 0; const PostcombatGoalView* view : Goals()) {
        view->Object().SetActive(i < goals.Count());
        if (i < goals.Count()) view->SetGoal(*goals[i], data.GoalsComplete.Contains(goals[i]));
        // The first goal is the main one and gets no hint about additional goals.
        if (i > 0) explain(view->Line, Localized(Ids::POST_COMBAT_PVE_ADDITIONAL_GOALS));
        ++i;
    }
    m_bonus->SetEnable(data.IsWin);
    explain(m_bonus->Line, data.BonusMultiplierHintText);

    m_whyNoStars->SetActive(!data.IsWin);
    // Cards of an earlier showing go back to the pool first, since PlayStarsAsync finds a star's
    // card by its index in this list.
    needs.Cards->DeSpawnRewards(m_cards);
    for (int i = 0; const PostcombatStarView* star : Stars()) {
        // There are three amounts, so the template must not have more than three star columns.
        star->SetValue(data.StarPointsAmounts[i]);
        star->Star->SetType(StarType::Gray);
        explain(star->Button, Localized(Ids::POST_COMBAT_PVE_GET_STARS));
        star->HideScores();
        if (i < goals.Count()) {
            // A goal without a main reward adds a null card, which keeps the later indexes in step
            // with the stars.
            m_cards.push_back(
                CreateReward(*star, *goals[i], i < data.AlreadyReceivedRewardsCount, *needs.Cards));
            // With a single goal the battle pass points are not split among the stars, so their
            // scores stay hidden.
            if (!data.IsSingleGoal()) star->SetScores(BattlePassPointsOf(*goals[i]), goals[i]->VisualRating);
        }
        ++i;
    }
    RecalculateLayoutsAround(m_bonus->Object());
}

rewards::UIMainCommonRewardView* PostcombatMissionView::CreateReward(
    const PostcombatStarView& star, const Goal& goal, bool isReceived,
    rewards::CommonRewardsPool& cards) const {
    using enum rewards::CommonRewardFlags;
    // Null both when the goal has no products and when these are nothing but battle pass points,
    // which the star shows as a number.
    const Ref<ProductItem> reward = goal.Products ? PostCombatUtils::GetMainReward(*goal.Products) : nullptr;
    if (!reward) return nullptr;
    Card& card = cards.SpawnRewardWithFullIcon(
        *star.RewardRoot, reward, rewards::CommonRewardSource::BattleReward,
        {rewards::RewardSize::Normal, StateComponents | NewSystemComponents | ShowHintOnSingleTap},
        {.Currency = reward->Amount > 1, .Multiplier = true});
    card.SetZeroPosition();
    // A reward still to be won waits behind a gold lock until OpenRewardAsync takes it off; one
    // received earlier is unlocked, shaded and cannot be tapped.
    card.SetLock(!isReceived, Lock::LockType::Gold, Lock::LockPositionType::Middle,
                 Vector2(REWARD_LOCK_SIZE));
    card.SetOpenGlow(false).SetGlow(false).SetInteractive(!isReceived).SetShadeActive(true, isReceived);
    return &card;
}

// The data is held by reference across every wait, so it must outlive the returned task.
Task<> PostcombatMissionView::PlayAsync(Pace pace, const PostCombatData& data,
                                        PostCombatBattlePassView* battlePass) const {
    co_await PlayGoalsAsync(pace, data);
    // The last count may still be running when the goals are through. Only after it ends is the
    // total from the result written, so that no late step of the count can replace it.
    co_await Pause(pace, kCounting);
    co_await NextFrame(pace.Closed);  // what was skipped has still counted
    m_totalText->SetText(std::to_string(data.TotalPointsAmount));
    if (data.IsWin) co_await PlayStarsAsync(pace, data, battlePass);
}

Task<> PostcombatMissionView::PlayGoalsAsync(Pace pace, const PostCombatData& data) const {
    const List<Ref<Goal>>& goals = data.MissionDescription->Goal;
    int total = 0;
    const auto announce = [&pace] {
        if (!pace.Skipped.IsCancellationRequested())
            PlaySound(SoundEventType::UIMetaPostcombatObjectiveAppeared);
    };
    const auto add = [&](int points) {
        // The sum is raised before the call: with 5 so far and 3 more, total becomes 8 and the
        // label counts from 5 to 8.
        total += points;
        return AddToTotalAsync(pace, total - points, total);
    };
    for (int i = 0; const PostcombatGoalView* view : Goals()) {
        if (i == goals.Count()) break;
        const int points = PointsOf(data, goals[i]);
        co_await Pause(pace, BEFORE_GOALS_DELAY);
        announce();
        co_await view->AppearAsync(pace, points);
        co_await add(points);
        // The index goes up for every goal, but only the first one passes on to the bonus below.
        if (i++ > 0) continue;

        // The bonus is for the first goal alone.
        co_await Pause(pace, BEFORE_GOALS_DELAY);
        announce();
        co_await m_bonus->AppearAsync(pace, data.BonusMultiplier);
        // Only the part above the points already counted is added, rounded up: 5 points at 1.5
        // bring ceil(0.5 * 5) = 3 more.
        co_await add(static_cast<int>(std::ceil((data.BonusMultiplier - 1) * static_cast<float>(points))));
    }
}

Task<> PostcombatMissionView::AddToTotalAsync(Pace pace, int from, int to) const {
    // A goal that brought nothing causes neither a sound nor a flash.
    if (from == to) co_return;
    if (!pace.Skipped.IsCancellationRequested()) PlaySound(SoundEventType::UIMetaPostcombatScoreFlash);
    co_await m_totalChangeEffect->PlayAsync(pace, [=, this] {
        StartEffect(CountUp(pace, *this, kCounting, [=, this](float share) {
            m_totalText->SetText(std::to_string(CountedTo(from, to, share)));
        }));
    });
}

Task<> PostcombatMissionView::PlayStarsAsync(Pace pace, const PostCombatData& data,
                                             PostCombatBattlePassView* battlePass) const {
    const auto addPoints = [=](int from, int to, Seconds duration) {
        if (battlePass && from != to) battlePass->AddPoints(pace, from, to, duration);
    };
    int points = 0;
    const List<Ref<Goal>>& goals = data.MissionDescription->Goal;
    for (int i = 0; const PostcombatStarView* star : Stars()) {
        co_await Pause(pace, i == 0 ? START_STARS_DELAY : BEFORE_STARS_DELAY);
        // A single goal sends all its points to the strip at once with the first star, over 3 *
        // 300 = 900 ms, the time that three separate steps would take.
        if (i == 0 && data.IsSingleGoal())
            addPoints(0, data.EarnedBattlePassPoints, MAXIMUM_STARS_COUNT * BATTLE_PASS_SET_VALUE_DURATION);
        // With amounts of 10, 20 and 30, a total of 25 lights the first two stars.
        if (data.TotalPointsAmount >= data.StarPointsAmounts[i]) {
            StartEffect(star->ShineAsync(pace, i));
            // A star can shine again on a replay, but its reward opens only once. With one reward
            // already received, the first star just shines. The check against the cards also keeps
            // goals[i] in range, as there is one card for each goal.
            const bool isNew = i >= data.AlreadyReceivedRewardsCount && i < std::ssize(m_cards);
            if (isNew && m_cards[i]) StartEffect(OpenRewardAsync(pace, *m_cards[i], OPEN_REWARD_DELAY));
            if (isNew && !data.IsSingleGoal()) {
                const int more = BattlePassPointsOf(*goals[i]);
                addPoints(points, points + more, BATTLE_PASS_SET_VALUE_DURATION);
                points += more;
            }
        }
        ++i;
    }
}

// Sound and glow start at the call, and the lock comes off in the callback after the delay. The
// card may be destroyed by then, so the callback holds a live handle and checks it.
Task<> OpenRewardAsync(Pace pace, rewards::UIMainCommonRewardView& card, int delayInMilliseconds) {
    card.GetTransform().SetAsLastSibling();
    PlaySound(SoundEventType::UIMetaPostcombatRewardOpened);
    card.SetOpenGlow(true);
    return card.PlayOpenGlowAsync(
        delayInMilliseconds,
        [card = Live(&card)] {
            if (!card) return;  // with the scene
            card->SetLock(false).SetGlow(true).SetInteractive(true).SetShadeActive(false, false);
        },
        pace.Skipped);
}

}  // namespace zarn::results
