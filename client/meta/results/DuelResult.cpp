/*
 * Shows the outcome of a battle against players and plays its reveal. Fill sets the opening state:
 * sums at zero, open medals waiting, reward cards locked. PlayAsync then walks the medals that
 * Fill stored, raises the sums step by step and unlocks cards, so Fill has to run first. The
 * changes of the sums run as effects that are not awaited, while PlayAsync keeps the true sums
 * itself and writes them once more at the end. The advert is a separate path, started by its
 * button, that works on the first card.
 */
#include "client/meta/results/DuelResult.h"

#include <cmath>

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/results/BattlePassStrip.h"
#include "client/meta/rewards/CommonRewardsUtils.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/Localization.h"
#include "client/texts/Localizators.h"
#include "core/logging/HVLogger.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn::results {
namespace {

using namespace std::chrono_literals;
using enum MedalTypeEnum;
using Lock = rewards::UIMainCommonRewardLockView;

constexpr Seconds START_ANIMATIONS_DELAY = 400ms, OPEN_ANIMATION_DELAY = 750ms;
constexpr Seconds CHANGE_VALUE_ANIMATION_DURATION = 300ms;
constexpr float PREMIUM_REWARD_LOCK_SIZE = 100, PREMIUM_REWARD_LOCK_LOCAL_POSITION_Y = 20;
constexpr float kDimmed = 0.5f;
constexpr const char* ADS_ICON_SPRITE_NAME = "<sprite name=\"icons_ads_active\">";

const TemplateClass<PostcombatMedalView> kMedalView;
const TemplateClass<PostcombatDuelView> kDuelView;

// Rounds up: 15 by 1.5 is 22.5 and gives 23. A factor of zero or less counts as no factor, so 15
// by 0 stays 15.
int Times(int amount, float factor) {
    return factor > 0 ? static_cast<int>(std::ceil(factor * static_cast<float>(amount))) : amount;
}

std::string PairText(int from, int to) { return fmt::format("({}, {})", from, to); }

}  // namespace

// A medal

void PostcombatMedalView::SetMedal(MedalTypeEnum type, const MedalData& data, FactionEnum faction) const {
    const MedalInfo& info = MedalInfo::Of(type);
    // Whatever is not Open is dimmed, but the lock appears for Lock alone.
    SetEnable(data.State == MedalState::Open, data.State == MedalState::Lock);
    SetPoints(info, data);
    SetLocalizedText(*m_nameText, data.NameStringId);
    m_frame->Color = info.IsPremium ? m_premiumFrame : m_usualFrame;
    m_premiumEffect->SetActive(info.IsPremium && data.State == MedalState::Open);
    m_icon->Sprite = IconOf(type);
    m_disc->Color = ColorOf(data.Grade);
    m_ribbon->Color = m_factions.GetColorOrDefault(faction);
}

void PostcombatMedalView::SetEnable(bool isEnabled, bool isLocked) const {
    CanvasGroupOf(m_medal->Object()).Alpha = isEnabled ? 1 : kDimmed;
    m_lockObject->SetActive(isLocked);
}

void PostcombatMedalView::SetPoints(const MedalInfo& info, const MedalData& data) const {
    // A bonus with a timer shows the time in place of its numbers, whatever its state.
    const bool isTimed = info.Type == BP_BONUS && data.ExpiredTimer;
    const bool hasNumbers = data.State == MedalState::Open && !isTimed;
    m_goldText->Object().SetActive(hasNumbers && info.IsGoldShown);
    m_pointsText->Object().SetActive(hasNumbers);
    m_timerText->Object().SetActive(isTimed);
    const MedalTexts texts = MedalTexts::Of(info.Type, data);
    m_goldText->SetText(texts.Gold);
    m_pointsText->SetText(texts.Points);
    RecalculateLayoutsAround(m_pointsText->Object());
}

void PostcombatMedalView::SetWaiting() const {
    SetEnable(false, false);
    for (const auto* text : {&m_goldText, &m_pointsText, &m_timerText}) (*text)->Object().SetActive(false);
    m_premiumEffect->SetActive(false);
}

Task<> PostcombatMedalView::OpenAsync(Pace pace, MedalTypeEnum type, const MedalData& data,
                                      FactionEnum faction) const {
    // A skip drops the sound and the punch but not the flash below, since its callback is what
    // gives the medal its open look.
    if (!pace.Skipped.IsCancellationRequested()) {
        PlaySound(SoundEventType::UIMetaPostcombatMedalAppeared);
        const Ref<Tween> punch = PunchScale(*m_medal, Vector3(0.25f), 400ms, 1, 0);
        StartEffect(punch->Ended(pace.Skipped, TweenCancel::CompleteQuietly));
    }
    // Captures the medal by value, so the callback does not depend on the caller's references when
    // it runs.
    return m_openEffect->PlayAsync(pace, [=, this] { SetMedal(type, data, faction); });
}

void PostcombatMedalView::DataParts(DataFields& data) {
    data("Icons", m_icons);
    data("Grades", m_grades);
    data("Factions", m_factions);
    data("UsualFrame", m_usualFrame);
    data("PremiumFrame", m_premiumFrame);
}

// The whole result

void PostcombatDuelView::Fill(const PostCombatData& data, const Needs& needs, Period& whileShown) {
    // Comes before FillCards, which splits the amount by it; PlayAsync reads it later to know how
    // many cards to open.
    m_hasPremium = needs.HasPremium;
    m_map->SetText(
        Localization::Instance().ParseLocalizationString(data.MissionDescription->Map->Name.Str()));
    m_arenaText->Object().SetActive(data.IsArena);
    SetTotals({});
    whileShown += m_totalScoresButton->OnSinglePressEvent.Subscribe(
        [hints = needs.Hints, text = data.TotalScoresHintText] {
            hints->ShowHint({.DescriptionText = text});
        });
    FillMedals(data, needs, whileShown);
    FillCards(data, *needs.Cards);
    OfferAdvert(data, needs, whileShown);
}

// Pairs views with medal types by position and stores a Place for each pair, in the order in which
// PlayAsync opens them. With three types and five views, i stops at 3 and the last two views are
// hidden.
void PostcombatDuelView::FillMedals(const PostCombatData& data, const Needs& needs, Period& whileShown) {
    const auto types = MedalTypesOf(data.IsArena);
    m_medals.clear();
    for (std::size_t i = 0; const PostcombatMedalView* view : MedalViews()) {
        view->Object().SetActive(i < types.size());
        if (i == types.size()) continue;
        // The reference holds just until the next emplace_back, which may move the elements, so
        // the hint handler below copies its text.
        const Place& place = m_medals.emplace_back(types[i], needs.Medals->GetMedalData(types[i]));
        ++i;
        view->SetMedal(place.Type, place.Medal, data.BattleSideStatistics->Faction);
        // SetMedal had to come first for icon, frame and name; now an open medal goes back to
        // waiting until OpenAsync shows it in full.
        if (place.Medal.State == MedalState::Open) view->SetWaiting();
        whileShown += view->Button->OnSinglePressEvent.Subscribe(
            [hints = needs.Hints, text = place.Medal.Hint] { hints->ShowHint({.DescriptionText = text}); });
        if (place.Medal.ExpiredTimer)  // the daily bonus alone has one
            needs.Timer->UpdateTimeCycle(
                *place.Medal.ExpiredTimer, [view](const std::string& left) { view->SetTimerValue(left); },
                whileShown.Token());
    }
    RecalculateLayoutsAround(MedalViews()[0]->Object());
}

void PostcombatDuelView::FillCards(const PostCombatData& data, rewards::CommonRewardsPool& cards) {
    using enum rewards::CommonRewardFlags;
    using rewards::RewardSize;
    cards.DeSpawnRewards(m_cards);
    if (!data.ProductToView) return;
    // The premium card has half of it.
    const int amount = data.ProductToView->Amount / (m_hasPremium && !data.IsArena ? 2 : 1);
    const auto product = New<ProductItem>(data.ProductToView->Type, data.ProductToView->TypeId, amount);
    // Makes a locked and shaded card, remembers it in m_cards and returns it, so that the caller
    // can still replace the lock.
    const auto add = [&](RewardSize size) -> Card& {
        Card& card = cards.SpawnRewardWithFullIcon(
            *m_rewardsRoot, product, rewards::CommonRewardSource::BattleReward,
            {size, StateComponents | NewSystemComponents | ShowHintOnSingleTap | ShowCurrencyPrefix},
            {.Currency = true, .Multiplier = true});
        card.SetLock(true, Lock::LockType::Gold, Lock::LockPositionType::Middle, Vector2(REWARD_LOCK_SIZE));
        card.SetLockLocalPosition({0, 0}).SetGlow(false).SetOpenGlow(false).SetShadeActive(true, false);
        m_cards.push_back(&card);
        return card;
    };
    // The order counts: PlayAsync opens cards from the front, and the advert changes index 0.
    add(data.IsArena ? RewardSize::Big : RewardSize::Normal64);
    if (!data.IsArena) {
        add(RewardSize::Normal64)
            .SetLock(true, Lock::LockType::Premium, Lock::LockPositionType::Middle,
                     Vector2(PREMIUM_REWARD_LOCK_SIZE))
            .SetLockLocalPosition({0, PREMIUM_REWARD_LOCK_LOCAL_POSITION_Y});
    }
    Live(LayoutOf(m_rewardsRoot->Object()))->Recalculate();
}

// Without a skip, three open medals take 400 + 3 * 750 + 2 * 750 = 4150 ms of pauses. Both data
// and battlePass are used after pauses and must live until the task ends; battlePass may be null.
Task<> PostcombatDuelView::PlayAsync(Pace pace, const PostCombatData& data,
                                     PostCombatBattlePassView* battlePass) const {
    Totals totals;
    // The new sums are stored before their animation starts, so the next medal builds on the full
    // target and not on a number that the labels are just passing.
    const auto changeTo = [&](const Totals& next) {
        ChangeTotals(pace, std::exchange(totals, next), next, battlePass);
    };
    const auto setTotals = [&](const Totals& next) {
        if (pace.Skipped.IsCancellationRequested() && next != totals)
            HVLogger::Info(
                "PostCombatPvpController.SetTotalScoresAsync::The animation of setting a total scores "
                "has been canceled",
                {{"arenaValues", PairText(totals.Arena, next.Arena)},
                 {"goldValues", PairText(totals.Gold, next.Gold)},
                 {"battlePassValues", PairText(totals.Points, next.Points)}});
        changeTo(next);
    };
    co_await Pause(pace, START_ANIMATIONS_DELAY);
    setTotals({0, data.CoinsAmountFromBattle, data.BattlePassPointsAmountFromBattle});
    for (std::size_t i = 0; const PostcombatMedalView* view : MedalViews()) {
        if (i == m_medals.size()) break;
        const auto& [type, medal] = m_medals[i++];
        // The index has already moved on, so a medal that is not open costs no pause and the pairs
        // stay aligned.
        if (medal.State != MedalState::Open) continue;
        co_await Pause(pace, OPEN_ANIMATION_DELAY);
        StartEffect(view->OpenAsync(pace, type, medal, data.BattleSideStatistics->Faction));
        // The modifier multiplies the whole sum so far, so the order of medals matters. From 100
        // gold, a medal of +50 and then one of x2 give 150 and 300; the other way round they give
        // 200 and 250.
        changeTo({totals.Arena + medal.ArenaPoints,
                  Times(totals.Gold + medal.CoinsCount, medal.CoinsModifier),
                  Times(totals.Points + medal.BpPointsCount, medal.BpPointsModifier)});
    }
    co_await Pause(pace, OPEN_ANIMATION_DELAY);
    // The totals in data have the last word, whatever the medal steps have added up to.
    setTotals({data.TotalArenaPointsAmount, data.TotalCoinsAmount, data.TotalBattlePassPointsAmount});
    // An arena has a single card even with premium; taking two then simply stops at the end of the
    // list.
    const int opened = !data.IsTrophyAvailable ? 0 : m_hasPremium ? 2 : 1;
    for (const Live<Card>& card : m_cards | std::views::take(opened))
        StartEffect(OpenRewardAsync(pace, *card));
    co_await Pause(pace, OPEN_ANIMATION_DELAY);
    // Waits with Closed and not Skipped, so a skip does not count as a reason to stop here; the
    // labels then get the final sums.
    co_await NextFrame(pace.Closed);  // what was skipped has still counted
    SetTotals(totals);
}

void PostcombatDuelView::SetTotals(const Totals& totals) const {
    m_goldText->SetText(fmt::format("{} <sprite name=\"icon_gold\">", totals.Gold));
    m_pointsText->SetText(fmt::format("{} <sprite name=\"icon_battle_pass_points_outline\">", totals.Points));
    m_arenaText->SetText(fmt::format("{} <sprite name=\"icon_arena_postcombat_coin\">", totals.Arena));
    RecalculateLayoutsAround(m_goldText->Object());
}

void PostcombatDuelView::ChangeTotals(Pace pace, const Totals& from, const Totals& to,
                                      PostCombatBattlePassView* battlePass) const {
    // A step that changes nothing makes no sound and no flash.
    if (from == to) return;
    if (battlePass && from.Points != to.Points)
        battlePass->AddPoints(pace, from.Points, to.Points, CHANGE_VALUE_ANIMATION_DURATION);
    if (!pace.Skipped.IsCancellationRequested()) PlaySound(SoundEventType::UIMetaPostcombatScoreFlash);
    // Copies both sums, because the callers pass temporaries that are gone before the counting
    // ends.
    const auto count = [=, this](float share) {
        SetTotals({CountedTo(from.Arena, to.Arena, share), CountedTo(from.Gold, to.Gold, share),
                   CountedTo(from.Points, to.Points, share)});
    };
    StartEffect(m_totalChangeEffect->PlayAsync(
        pace, [=, this] { StartEffect(CountUp(pace, *this, CHANGE_VALUE_ANIMATION_DURATION, count)); }));
}

// More trophies for watching an advert

void PostcombatDuelView::OfferAdvert(const PostCombatData& data, const Needs& needs, Period& whileShown) {
    const auto info = needs.Ads->GetAdsInfo(AdsType::POST_COMBAT);
    // These checks also serve later steps: WatchAdvertAsync reads ProductToView and AdsRewards
    // without asking again, and info is read just below.
    const bool isOffered =
        data.ProductToView && !data.IsArena && data.AdsRewards.Contains(AdsType::POST_COMBAT) && info &&
        needs.Ads->GetAdsAvailableState(AdsType::POST_COMBAT) == ads::AdsAvailableState::Available;
    m_adsButton->Object().SetActive(isOffered);
    if (!isOffered) return;
    m_adsButton->SetReward(fmt::format("+{} {}", info->RewardCount, ADS_ICON_SPRITE_NAME));
    // The handler holds data by reference, so data must outlive the subscription; needs is copied,
    // which keeps its services alive.
    whileShown += m_adsButton->ButtonClicked.Subscribe([this, &data, needs, token = whileShown.Token()] {
        StartEffect(WatchAdvertAsync(data, needs, token));
    });
}

Task<> PostcombatDuelView::WatchAdvertAsync(const PostCombatData& data, Needs needs,
                                            CancellationToken token) {
    const auto info = needs.Ads->GetAdsInfo(AdsType::POST_COMBAT);
    // If ShowAsync yields false, the button stays and can be pressed again.
    if (!info || !co_await needs.AdsWindow->ShowAsync(*info, token)) co_return;
    token.ThrowIfCancellationRequested();
    m_adsButton->Object().SetActive(false);
    // Exists because the advert is offered only with a product, and for a product FillCards adds a
    // first card.
    Card& card = *m_cards[0];
    // If the entry in AdsRewards is 5 and the advert gives 3, the card shows 8 with a trophy and 3
    // without.
    const int earned = data.IsTrophyAvailable ? data.AdsRewards[AdsType::POST_COMBAT]->Amount : 0;
    card.SetCount(std::to_string(earned + info->RewardCount),
                  rewards::CommonRewardsUtils::GetPrefixForChestReward(*data.ProductToView));
    // With a trophy, PlayAsync opens this card itself.
    if (!data.IsTrophyAvailable) co_await OpenRewardAsync({token, token}, card);
}

}  // namespace zarn::results
