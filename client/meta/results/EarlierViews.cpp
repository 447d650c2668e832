/*
 * Fills a set of separate result widgets from the data of a finished battle: medals, header,
 * mission goals, sums and a player's row. The mission and the player battle views take their
 * reward cards from a pool that the caller passes in, and give their former cards back before they
 * spawn new ones. In a battle against players, Fill leaves the medals invisible and the sums at
 * what the battle itself brought; PlayAsync then lets the medals appear one by one and counts up
 * to the totals. The other widgets need a single call and have no animation.
 */
#include "client/meta/results/EarlierViews.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/logging/HVLogger.h"
#include "core/time/TimeUtils.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::results::earlier {
namespace {

using namespace std::chrono_literals;
using Ids = LocalizationStringIds;
using Lock = rewards::UIMainCommonRewardLockView;

const TemplateClass<PostCombatMedalView> kEarlierMedalView;
const TemplateClass<PostCombatHeaderView> kEarlierHeaderView;
const TemplateClass<PostCombatObjectiveView> kObjectiveView;
const TemplateClass<PostCombatPveView> kPveView;
const TemplateClass<PostCombatPvpView> kPvpView;
const TemplateClass<UIMainBattleResultsPlayerStatisticsView> kStatisticsView;

/// Of two looks, the light faction's or the dark one's.
void ShowFaction(SwitchableImage& image, FactionEnum faction) {
    // The image has two looks, index 0 for light and 1 for dark, so a third faction is refused
    // rather than shown wrongly.
    if (faction != FactionEnum::LIGHT && faction != FactionEnum::DARK)
        throw ArgumentOutOfRangeException("faction");
    image.UpdateIndex(faction == FactionEnum::LIGHT ? 0 : 1);
}

void LockAtRight(rewards::UIMainCommonRewardView& card, bool isLocked) {
    card.SetLock(isLocked, Lock::LockType::Gold, Lock::LockPositionType::Right);
}

}  // namespace

// A medal

void PostCombatMedalView::SetMedal(MedalTypeEnum type, const MedalData& medal) {
    const MedalTexts texts = MedalTexts::Of(type, medal);
    // A timer means used up, whatever the state: such a medal gets the grey background even if it
    // is Open.
    const bool isUsedUp = medal.ExpiredTimer.has_value();
    const bool isOpen = medal.State == MedalState::Open && !isUsedUp;
    // Has to be stored before TryUpdateTimer below, which reads it.
    m_expiredDateTime = medal.ExpiredTimer;
    m_image->Sprite = m_medalNewView->IconOf(type);
    m_background->Color = isOpen ? m_medalNewView->ColorOf(medal.Grade) : ThemeValue<Color>("Grey");
    m_lockImage->SetActive(medal.State == MedalState::Lock);
    // Depends on the state and not on isOpen, because the same label shows the remaining time of a
    // bonus that is used up.
    m_rewardPoints->Object().SetActive(medal.State == MedalState::Open);
    m_rewardPoints->SetText(MedalInfo::Of(type).IsGoldShown ? texts.Gold + "\n" + texts.Points
                                                            : texts.Points);
    // Comes after the points were written, so that the time replaces them.
    TryUpdateTimer();
    m_button->HintBuilder = [text = medal.Hint] { return RichHintData{.DescriptionText = text}; };
    m_button->HintEnable = m_button->ShowHintIfInteractive = true;
}

void PostCombatMedalView::TryUpdateTimer() const {
    // Without a timer the label keeps its points, so this can be called on any medal.
    if (!m_expiredDateTime) return;
    const std::string left =
        GUIUtils::FormatLocalizedTime(*m_expiredDateTime - TimeUtils::ServerDateTimeNow());
    // An empty text is not written; the label then keeps what it showed before.
    if (!left.empty()) m_rewardPoints->SetText(left);
}

// Makes the medal invisible, larger and not pressable. PlayAnimationsAsync has to follow, as it is
// what undoes all three.
void PostCombatMedalView::PrepareAnimation() const {
    CanvasGroupOf(*this).Alpha = 0;
    GetTransform().SetLocalScale(Vector3(1.3f));
    m_button->SetInteractive(false);
}

Task<> PostCombatMedalView::PlayAnimationsAsync(CancellationToken token) const {
    const Ref<Sequence> entrance = NewSequence({.Owner = &Object()});
    // The fade and the fall start together, so the entrance lasts 300 ms and the medal is fully
    // visible after the first 100. OutBack goes a little past its target, so the medal shrinks
    // below its size before it settles.
    entrance->Append(FadeTo(CanvasGroupOf(*this), 1, 100ms))
        .Join(ScaleTo(GetTransform(), Vector3(1), 300ms, {.Ease = Ease::OutBack}));
    co_await entrance->Ended(std::move(token));
    // Waits for the entrance, so that a medal still in motion cannot be pressed.
    m_button->SetInteractive(true);
}

// The header

void PostCombatHeaderView::SetResult(const PostCombatData& data) const {
    m_battleResultImage->UpdateIndex(data.IsWin ? 0 : 1);
    // The builder captures just the flag, so it stays usable after data is gone.
    SetLocalizedText(*m_battleResultText, [isWin = data.IsWin] {
        return isWin ? Localized(Ids::WIN_CAPS) : Localized(Ids::LOSE_CAPS) + "!";
    });
    // Reads through ExtendedBattleResult and BaseResult without a check, so both must be set.
    m_timeText->SetText(GUIUtils::FormatLocalizedTime(
        TimeUtils::ConvertTicksToSeconds(data.ExtendedBattleResult->BaseResult->Duration)));
    m_activity->SetText(fmt::format("{}%", data.CurrentActivity));
    // Both hints are about battles between players, so a mission hides the button.
    m_activityHintButton->Object().SetActive(!data.IsPve);
    m_activityHintButton->HintBuilder = [isArena = data.IsArena] {
        return RichHintData{.DescriptionText = Localized(isArena ? Ids::ACTIVITY_AFTER_ARENA_HINT
                                                                 : Ids::ACTIVITY_AFTER_PVP_HINT)};
    };
    m_activityHintButton->HintEnable = m_activityHintButton->ShowHintIfInteractive = true;
    // Throws for a faction that is neither light nor dark, after the rest of the header has been
    // set.
    ShowFaction(*m_flagImage, data.BattleSideStatistics->Faction);
}

// A mission

void PostCombatObjectiveView::SetObjective(const Goal& goal, bool isReached, bool isNew,
                                           bool isSurvival) const {
    const int points = PostCombatUtils::GetBattlePassPoints(*goal.Products);
    m_toggle->UpdateIndex(isReached ? 0 : 1);
    SetLocalizedText(*m_text, goal.Desc);
    // The text follows isReached, but the points below follow isNew: a goal reached in an earlier
    // battle has an active text and inactive points.
    m_text->Color = isReached ? m_activeColor : m_unActiveColor;
    // Outside survival the points are shown even if they are zero. In survival a goal with a
    // rating below 1 and no battle pass points hides them.
    m_points->Object().SetActive(!isSurvival || goal.VisualRating >= 1 || points > 0);
    m_points->SetText(
        GetFormattedPointsString(points, goal.VisualRating, isNew ? m_activeColor : m_unActiveColor));
}

std::string PostCombatObjectiveView::GetFormattedPointsString(int battlePassPoints, int rankPoints,
                                                              const Color& color) {
    // The colour comes as bare hex digits, since the format below writes the # itself.
    const std::string hex = ToHtmlStringRGB(color);
    const auto line = [&hex](const char* icon, int points) {
        return fmt::format("<sprite name=\"{0}\" color=#{1}> <color=#{1}>{2}</color>", icon, hex, points);
    };
    return line("icon_battle_pass_points", battlePassPoints) + "\n" + line("icon_rank", rankPoints);
}

void PostCombatObjectiveView::DataParts(DataFields& data) {
    data("Active", m_activeColor);
    data("Inactive", m_unActiveColor);
}

void PostCombatPveView::Fill(const PostCombatData& data, rewards::CommonRewardsPool& cards) {
    using enum rewards::CommonRewardFlags;
    // Comes first, so that the list holds the cards of this call alone.
    Clear(cards);
    SetLocalizedText(*m_missionName, data.MissionDescription->Name);
    // Counts the thresholds that were met: with 10, 20 and 30 needed, 25 points give two stars. A
    // defeat gives none, however many points there are.
    int count = static_cast<int>(std::ranges::count_if(
        data.StarPointsAmounts, [&](int needed) { return data.IsWin && data.TotalPointsAmount >= needed; }));
    const std::vector<StarView*> stars = PartsNamed<StarView>(*this, "Star");
    // Too many stars are logged and nothing more; the loop below then turns every star it has
    // gold.
    if (count > std::ssize(stars))
        HVLogger::Error("PostCombatView::SetStars:: starts count great than start images count");
    // Uses count up: for 2 of three stars it reads 2, 1 and 0, which gives gold, gold and gray.
    for (StarView* star : stars) star->SetType(count-- > 0 ? StarType::Gold : StarType::Gray);

    const List<Ref<Goal>>& goals = data.MissionDescription->Goal;
    for (int i = 0;
         const PostCombatObjectiveView* line : PartsNamed<PostCombatObjectiveView>(*this, "Goal")) {
        line->Object().SetActive(i < goals.Count());
        // Once i equals the number of goals it no longer moves, so all further lines stay hidden.
        if (i == goals.Count()) continue;
        // Takes the paid goals to be the first ones in the list: with 1 reward received, goal 0 is
        // paid and goal 1 is not.
        const bool isPaid = i < data.AlreadyReceivedRewardsCount;
        const bool isNew = data.GoalsComplete.Contains(goals[i]);
        // In survival an earlier payment is not enough; the goal has to be among those completed
        // now.
        const bool isReached = isNew || (isPaid && !data.IsSurvival);
        line->SetObjective(*goals[i], isReached, isNew, data.IsSurvival);
        const Ref<ProductItem> reward = PostCombatUtils::GetMainReward(*goals[i]->Products);
        rewards::UIMainCommonRewardView& card = cards.SpawnRewardWithFullIcon(
            *line->RewardLocation, reward, rewards::CommonRewardSource::BattleReward,
            {data.IsSingleGoal() ? rewards::RewardSize::Normal : rewards::RewardSize::Medium,
             StateComponents | NewSystemComponents | ShowHintOnSingleTap},
            {.Currency = reward->Amount > 1, .Multiplier = true});
        card.SetZeroPosition();
        // The glow marks a reward that is new. A paid one is shaded and cannot be pressed, and in
        // survival it can be locked as well.
        card.SetGlow(isReached && !isPaid).SetInteractive(!isPaid).SetShadeActive(isPaid, isPaid);
        LockAtRight(card, !isReached);
        m_currentRewards.push_back(&card);
        ++i;
    }
}

// A battle against players

void PostCombatPvpView::Fill(const PostCombatData& data, const MedalDataFactory& medals,
                             rewards::CommonRewardsPool& cards) {
    using enum rewards::CommonRewardFlags;
    Clear(cards);
    // The same sums from which PlayAsync starts counting.
    SetRewardPoints(data.CoinsAmountFromBattle, data.BattlePassPointsAmountFromBattle, 0);
    const auto types = MedalTypesOf(data.IsArena);
    for (std::size_t i = 0; PostCombatMedalView * view : PartsNamed<PostCombatMedalView>(*this, "Medal")) {
        view->Object().SetActive(i < types.size());
        // Views without a type are hidden and not prepared; PlayAsync passes over them because
        // they are inactive.
        if (i == types.size()) continue;
        view->SetMedal(types[i], medals.GetMedalData(types[i]));
        view->PrepareAnimation();
        ++i;
    }
    // Without a product there is no card, and the former one has already gone back.
    if (!data.ProductToView) return;
    rewards::UIMainCommonRewardView& card = cards.SpawnRewardScaledByParent(
        *m_rewardLocation, data.ProductToView, rewards::CommonRewardSource::BattleReward,
        {rewards::RewardSize::Small,
         StateComponents | NewSystemComponents | ShowHintOnSingleTap | ShowCurrencyPrefix});
    // With a trophy the card glows; without one it is shaded and locked.
    card.SetGlow(data.IsTrophyAvailable).SetShadeActive(!data.IsTrophyAvailable, false);
    LockAtRight(card, !data.IsTrophyAvailable);
    m_currentReward.push_back(&card);
}

// Medals are awaited one after another, so three of them take 900 ms before the sums begin to
// move.
Task<> PostCombatPvpView::PlayAsync(const PostCombatData& data, Seconds duration,
                                    CancellationToken token) const {
    for (const PostCombatMedalView* medal : PartsNamed<PostCombatMedalView>(*this, "Medal")) {
        if (medal->Object().IsActive()) co_await medal->PlayAnimationsAsync(token);
    }
    // Runs a share from 0 to 1 at an even pace and sets all three sums from it, so they arrive
    // together. The callback reads data by reference, so data must live until the counting has
    // ended.
    const auto counting = TweenValue(
        Object(), [](SceneObject&) { return 0.0f; },
        [=, this, &data](SceneObject&, float share) {
            SetRewardPoints(
                CountedTo(data.CoinsAmountFromBattle, data.TotalCoinsAmount, share),
                CountedTo(data.BattlePassPointsAmountFromBattle, data.TotalBattlePassPointsAmount, share),
                CountedTo(0, data.TotalArenaPointsAmount, share));
        },
        1.0f, duration, {.Ease = Ease::Linear});
    co_await counting->Ended(token);
}

void PostCombatPvpView::SetRewardPoints(int gold, int battlePassPoints, int arenaPoints) const {
    m_coinsText->SetText(std::to_string(gold));
    m_bpPointsText->SetText(std::to_string(battlePassPoints));
    m_arenaPointsText->SetText(std::to_string(arenaPoints));
    // Zero hides the label, so it stays away at the start and in battles that bring no arena
    // points.
    m_arenaPointsText->Object().SetActive(arenaPoints > 0);
}

// A row

void UIMainBattleResultsPlayerStatisticsView::Initiate(const BattleSideStatistics& side,
                                                       const HistorySideStatistics& totals,
                                                       const Color& playerColor) const {
    // For example, 12 killed and 30 trained are shown as 12/30.
    const auto pair = [](int first, int second) { return fmt::format("{}/{}", first, second); };
    // Throws for an unknown faction before anything in the row has changed.
    ShowFaction(*m_factionIcon, side.Faction);
    m_winTape->SetActive(side.AliveState == AliveEnum::WIN);
    m_playerColor->Color = playerColor;
    m_unitsText->SetText(pair(totals.UnitsKilled, totals.UnitsTrained));
    m_buildingsText->SetText(pair(totals.BuErased, totals.BuConstructed));
    m_heroesText->SetText(pair(totals.HeroesKilled, totals.HeroesTrained));
}

}  // namespace zarn::results::earlier
