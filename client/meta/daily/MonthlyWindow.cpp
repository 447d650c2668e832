/*
 * Shows the calendar of the month and lets the player take, buy back or watch for its gifts and
 * open its boxes. Each new calendar from the scales repository goes through Draw, which renews the
 * strip, the buttons, the counter and the boxes. Taps lead either to a hint or through Receive to
 * one request at a time, and the window changes when the server's new calendar arrives, not when
 * the request returns. A chest is the special case: the boxes then wait until the player has
 * opened it. Cheat buttons for the same window are bound separately.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/daily/DailyCheats.h"
#include "client/meta/daily/EntranceRewardContentView.h"
#include "client/meta/daily/EntranceRewardScaleView.h"
#include "client/meta/daily/EntranceRewardUtils.h"
#include "client/meta/daily/EntranceRewards.h"
#include "client/meta/daily/Installer.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"

namespace zarn::daily {
namespace {

using Ids = LocalizationStringIds;
using enum EntranceEnum;
using rewards::CommonRewardData;

// Filled with a caption, the days taken and all days, so 3 of 30 ends in 3/30.
constexpr const char* kCounter =
    "<color=#7189B1><size=30.8>{}</size></color> <voffset=-3><b><size=38><color=white>{}/{}";
constexpr const char* kQuestion = "<b>{}</b><line-height=60><br><color=#AFAACC>{}</color>";
constexpr const char* kPrice = "  <size=38>{}</size><voffset=-2><size=48><sprite name=\"icon_gems\">";

class EntranceRewardWindowView final : public OrderedWindowAbstract {
 public:
    Part<EntranceRewardContentView> ContentView{this, "Month"};
    Part<EntranceRewardScaleView> ChestsScaleView{this, "Boxes"};
    Part<TextLabel> CounterText{this, "Counter"}, WhatCounts{this, "WhatCounts"};
    Part<zarn::TimerView> TimerView{this, "Time"};
};
const TemplateClass<EntranceRewardWindowView> kEntranceRewardWindowView;

/// The gifts of the month. Today's is taken by a tap, a missed one is bought or watched for, and many of them
/// open boxes.
class EntranceRewardsWindowUILayer final : public ViewWindowLayer<EntranceRewardWindowView> {
 public:
    struct Services {
        std::shared_ptr<PersistentEntranceRewardsShownModel> Shown;
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<EntranceRewardsRepository> Rewards;
        std::shared_ptr<EntranceRewardsMessagesHandler> Messages;
        std::shared_ptr<EntranceRewardUtils> Utils;
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<ads::AdsRepository> Adverts;
        std::shared_ptr<ads::ShowAdsUIService> Shows;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<RichHintUIService> Hints;
        std::shared_ptr<TimerVisualizer> Timer;
    };

    // The empty OnClickOnBlur gives a tap beside the window nothing to do.
    EntranceRewardsWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::EntranceRewardsReoccurring,
                                  .Depth = GUIManagedWindowDepth::Background,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .OnClickOnBlur = [] {}}),
          m(std::move(services)) {}

 private:
    using State = std::shared_ptr<const ReoccurringEntranceRewardsData>;
    using Request = std::function<Task<>(CancellationToken)>;

    void OnOpening(EntranceRewardWindowView& view) override;
    void OnClosing(EntranceRewardWindowView& view) override;

    void Draw(const State& state);
    void DrawStrip();
    void DrawButtons();
    void DrawCounter();
    void DrawBoxes(bool isInstant);
    Task<> DrawBoxesAfterChestAsync(CancellationToken token);

    void OnDayPressed(int day);
    void OnBoxPressed(int day);
    void AskToRedeem(int day);
    void Redeem(int day);
    /// Does nothing while another one is on its way.
    void Receive(const EntranceReward& reward, Request request);
    Task<> ReceiveAsync(CommonRewardData reward, Request request, CancellationToken token);
    Task<> WatchAsync(int day);

    // Gifts of days are kept under ENTRANCE_30, boxes under the EntranceEnum of m_state. This and
    // the helpers below read m_state, so they need a calendar to have come.
    const EntranceReward& RewardOf(int day) const {
        return m.Rewards->GetEntranceReward(ENTRANCE_30, m_state->ScaleId, day);
    }
    CommonRewardData DataOf(const EntranceReward& reward) const {
        return m.Utils->GetCommonRewardDataFromEntranceReward(reward, LeaguesOf(*m_state));
    }
    int DaysAmount() const { return m.Rewards->GetRewardsCount(ENTRANCE_30, m_state->ScaleId); }
    bool IsAvailable(AdsType advert) const {
        return m.Adverts->GetAdsAvailableState(advert) == ads::AdsAvailableState::Available;
    }

    const Services m;
    // The calendar drawn last. It is null from the opening until the first calendar comes, and
    // Draw uses that to tell the first drawing from later ones.
    State m_state;
    // Not reset on opening: after the first drawing Draw lets the scale move, also when the window
    // is opened again.
    bool m_hasDrawnBoxes = false;
    /// The reward that is being taken is a chest. The boxes are drawn anew when the player has opened it.
    bool m_isChestComing = false;
    // Held by ReceiveAsync for the length of a request. WatchAsync respects it but does not set
    // it.
    bool m_isBusy = false;
    Period m_boxes;  // while they follow a chest; it ends after the window, which then draws them
};

void EntranceRewardsWindowUILayer::OnOpening(EntranceRewardWindowView& view) {
    // Tells the queue that this calendar has been seen, so that it does not open the window again.
    m.Shown->ReoccurringEntranceRewardsShown = true;
    SetLocalizedText(*view.WhatCounts, Ids::ONLY_GIFTS_TAKEN_ON_THEIR_DAY_COUNT);
    EntranceRewardContentView& strip = *view.ContentView;
    WhileOpen += strip.CommonRewardClicked.Subscribe([this](int day) { OnDayPressed(day); });
    WhileOpen += strip.RedeemButtonClicked.Subscribe([this](int day) { AskToRedeem(day); });
    // An advert may last longer than the window. WatchAsync takes no token and uses members after
    // the show, so the layer itself is passed along with the task.
    WhileOpen += strip.AdsButtonClicked.Subscribe(
        [this](int day) { TaskUtils::HVForgetWithCancelling(WatchAsync(day), shared_from_this()); });
    WhileOpen += view.ChestsScaleView->ScaleRewardClicked.Subscribe([this](int day) { OnBoxPressed(day); });

    // Must come before the subscription, or the first drawing would look like an update and the
    // strip would scroll instead of jump.
    m_state = nullptr;
    WhileOpen += m.Scales->ReoccurringEntranceRewardsData().Subscribe([this](const State& state) {
        if (state) Draw(state);
    });
    // The callback keeps a reference to the view, so the timer is bound to the token that ends
    // with the window.
    WhileOpen += m.Scales->NextUpdateTime().Subscribe([this, &view](DateTime end) {
        m.Timer->UpdateTimeCycle(
            end, [&view](const std::string& left) { view.TimerView->SetTime(left); }, WhileOpen.Token());
    });
    WhileOpen +=
        ads::FollowAdverts(m.Adverts, {AdsType::ENTRANCE_DAILY_REWARD, AdsType::ENTRANCE_DAILY_REWARD_BUYOUT},
                           [this] { DrawButtons(); });
    // Plays only if the subscription above has already delivered a calendar. Boxes that become
    // available later make no sound here.
    if (m_state && m_state->IsAnyChestScaleRewardAvailableToTake(m.Rewards->GetChestDays(*m_state)))
        PlaySound(SoundEventType::UIMetaDailyWindowAdditionalChest);
}

void EntranceRewardsWindowUILayer::OnClosing(EntranceRewardWindowView& view) {
    StopShine();
    // The wait for a chest ends with the window, so the boxes get their final look now. IsOn has
    // to be asked before End, or they would keep the look from before the chest.
    if (m_boxes.IsOn()) DrawBoxes(/*isInstant=*/true);
    m_boxes.End();
    view.ContentView->DeSpawnRewards(*m.Cards);
}

// Runs for each new calendar while the window is open.
void EntranceRewardsWindowUILayer::Draw(const State& state) {
    // The exchange stores the new calendar before anything is drawn, since the methods below read
    // m_state, and the old value tells whether this is the first drawing.
    const bool isOpening = !std::exchange(m_state, state);
    DrawStrip();
    DrawButtons();
    DrawCounter();
    WindowView().ContentView->ScrollToRewardByDay(state->CurrentDay, /*instantScroll=*/isOpening);
    // A wait left from an earlier chest would draw the boxes a second time, so it ends first.
    m_boxes.End();
    // The mark serves one drawing. ReceiveAsync sets it before the request, because the new
    // calendar arrives while that request is still being awaited.
    if (std::exchange(m_isChestComing, false)) {
        TaskUtils::HVForgetWithCancelling(DrawBoxesAfterChestAsync(m_boxes.BeginAnew()));
    } else {
        DrawBoxes(/*isInstant=*/!std::exchange(m_hasDrawnBoxes, true));
    }
}

void EntranceRewardsWindowUILayer::DrawStrip() {
    std::vector<EntranceRewardVisualizeData> days;
    // Days count from 0, so 30 rewards are the days 0 to 29.
    for (int day = 0; day < DaysAmount(); ++day) {
        days.push_back({.CommonRewardData = DataOf(RewardOf(day)),
                        .RewardDay = day,
                        .IsCurrentDay = day == m_state->CurrentDay,
                        .IsRewardReceived = m_state->IsRewardTaken(day)});
    }
    WindowView().ContentView->ConstructRewards(days, *m.Cards);
    // The shine lasts as long as today's gift waits, and each new calendar decides it afresh.
    m_state->IsRewardTaken(m_state->CurrentDay) ? StopShine() : PlaySound(SoundEventType::UIMetaRewardShine);
}

/// Gems are asked for only where no advert brings a missed day back.
void EntranceRewardsWindowUILayer::DrawButtons() {
    // News of adverts may come before the first calendar. Draw calls this again once there is one.
    if (!m_state) return;
    const bool hasAgain = IsAvailable(AdsType::ENTRANCE_DAILY_REWARD),
               hasMissed = IsAvailable(AdsType::ENTRANCE_DAILY_REWARD_BUYOUT);
    for (int day = 0; day < DaysAmount(); ++day) {
        // With day 5 as the current one and day 3 not taken, day 3 is missed: it gets the advert
        // button if a buyout advert is available, and the gem button if not. Day 5 gets WatchAgain
        // once it is taken and its own advert is available. Day 6 gets no button.
        const bool isTaken = m_state->IsRewardTaken(day), isMissed = day < m_state->CurrentDay && !isTaken;
        WindowView().ContentView->SetRewardButtons(
            day, {.Redeem = isMissed && !hasMissed,
                  .WatchForMissed = isMissed && hasMissed,
                  .WatchAgain = day == m_state->CurrentDay && isTaken && hasAgain});
    }
}

void EntranceRewardsWindowUILayer::DrawCounter() {
    int received = 0;
    for (int day = 0; day < DaysAmount(); ++day) received += m_state->IsRewardTaken(day);
    // The numbers are captured by value, so the function does not depend on this method's locals
    // when the text is built.
    SetLocalizedText(*WindowView().CounterText, [received, all = DaysAmount()] {
        return fmt::format(kCounter, Localized(Ids::OPENED), received, all);
    });
}

void EntranceRewardsWindowUILayer::DrawBoxes(bool isInstant) {
    // Whether a box can be taken is judged against the days of all boxes, so the list is collected
    // before the loop.
    const std::vector<int> days = m.Rewards->GetChestDays(*m_state);
    std::vector<EntranceRewardBox> boxes;
    for (const auto& [day, reward] :
         m.Rewards->GetChestsScaleRewardsAndDays(m_state->EntranceEnum, m_state->ScaleId)) {
        const bool isTaken = m_state->IsChestScaleRewardTaken(day);
        // A box that is neither taken nor available is still closed to the player; the two marks
        // are never both true.
        boxes.push_back({.Icon = DataOf(*reward).RewardItemData.Sprite,
                         .RewardDay = day,
                         .IsTaken = isTaken,
                         .IsAvailable = !isTaken && m_state->IsChestScaleRewardAvailableToTake(day, days)});
    }
    EntranceRewardScaleView& view = *WindowView().ChestsScaleView;
    view.ConstructRewards(boxes);
    view.ConstructScale(boxes, m_state->GetReceivedRewardsCount(), isInstant);
}

Task<> EntranceRewardsWindowUILayer::DrawBoxesAfterChestAsync(CancellationToken token) {
    constexpr Seconds kPause{0.25};
    const auto isOpeningChest = [this] { return Dispatcher()->IsLocationActive(LocationType::ChestOpen); };
    // Two waits are needed. The calendar may come before the chest window is up, and waiting only
    // for its absence would then pass at once. If no chest opens, this waits until the next
    // drawing or the closing of the window ends the period.
    co_await WaitUntil(isOpeningChest, token);
    co_await WaitWhile(isOpeningChest, token);
    co_await Delay(kPause, token);
    DrawBoxes(/*isInstant=*/false);
}

void EntranceRewardsWindowUILayer::OnDayPressed(int day) {
    if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
    // Only today's gift, while not taken, leads to a request. Past, future and taken days just
    // explain their reward.
    if (day != m_state->CurrentDay || m_state->IsRewardTaken(day))
        return m.Utils->ShowRewardHint(RewardOf(day), LeaguesOf(*m_state));
    // The sound belongs to the request and not to the tap, so a tap that Receive drops stays
    // silent.
    Receive(RewardOf(day), [this](CancellationToken token) {
        PlaySound(SoundEventType::UIMetaButtonPickUp);
        return m.Messages->TakeReoccurringDailyRewardAsync(token);
    });
}

void EntranceRewardsWindowUILayer::OnBoxPressed(int day) {
    if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
    // RewardOf would look among the gifts of days, so the box is fetched by the calendar's
    // EntranceEnum.
    const EntranceReward& box = m.Rewards->GetEntranceReward(m_state->EntranceEnum, m_state->ScaleId, day);
    if (m_state->IsChestScaleRewardTaken(day) ||
        !m_state->IsChestScaleRewardAvailableToTake(day, m.Rewards->GetChestDays(*m_state)))
        return m.Utils->ShowRewardHint(box, LeaguesOf(*m_state));
    // The day is copied, since the request runs after this method may have returned.
    Receive(box,
            [=, this](CancellationToken token) { return m.Messages->TakeBoxScaleRewardAsync(day, token); });
}

void EntranceRewardsWindowUILayer::AskToRedeem(int day) {
    if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
    // The question also tells how many gifts of this calendar have been bought back so far.
    const std::string redeemed =
        fmt::format("{} {}", Localized(Ids::REWARDS_REDEEMED), m_state->GetRedeemedRewardsCount());
    DialogButton accept = ActionDialogButton([this, day] { Redeem(day); });
    accept.BackgroundColor = ButtonColorEnum::Green;
    accept.Caption = fmt::format(kPrice, m_state->RedeemCost);
    m.Dialogs->Show({CancelDialogButton(), std::move(accept)}, GUIManagedWindowDepth::CommonWindow, {}, {},
                    fmt::format(kQuestion, Localized(Ids::REDEEM_REWARD_QUESTION), redeemed));
}

void EntranceRewardsWindowUILayer::Redeem(int day) {
    // The question is a dialog of its own and can be accepted after this window has closed.
    if (!IsShown()) return;
    // Checked on accepting, not on asking, so the gems and the price are those of that moment.
    // With a price of 50, 50 gems are enough and 49 bring the hint.
    if (m.Currencies->HardCurrency().Value() < m_state->RedeemCost)
        return m.Hints->ShowHint({.DescriptionText = Localized(Ids::NOT_ENOUGH_HARD_CURRENCY)});
    Receive(RewardOf(day), [=, this](CancellationToken token) {
        return m.Messages->RedeemReoccurringRewardAsync(day, token);
    });
}

void EntranceRewardsWindowUILayer::Receive(const EntranceReward& reward, Request request) {
    // The reward's data is built here and handed over by value, so the task does not hold on to
    // the reference. Closing the window cancels the token.
    if (!m_isBusy)
        TaskUtils::HVForgetWithCancelling(
            ReceiveAsync(DataOf(reward), std::move(request), WhileOpen.Token()));
}

Task<> EntranceRewardsWindowUILayer::ReceiveAsync(CommonRewardData reward, Request request,
                                                  CancellationToken token) {
    m_isBusy = true;
    const Subscription end([this] { m_isBusy = false; });
    // Has to be read before the reward is moved into the call below, and set before the request,
    // whose new calendar is drawn with it.
    m_isChestComing = reward.ProductItem->Type == ProductItemTypeEnum::CHEST;
    const bool isReceived = co_await m.Utils->ReceiveAsync(
        std::move(reward), [&] { return request(token); }, "Exception while taking a daily reward");
    // After a refusal no chest will open. A mark left behind would make the next drawing hold the
    // boxes back for it.
    if (!isReceived) m_isChestComing = false;
}

Task<> EntranceRewardsWindowUILayer::WatchAsync(int day) {
    // Today's advert repeats a gift, the other kind brings back a missed one. The day travels with
    // the advert in OptionalAdsId.
    auto advert = m.Adverts->GetAdsInfo(day == m_state->CurrentDay ? AdsType::ENTRANCE_DAILY_REWARD
                                                                   : AdsType::ENTRANCE_DAILY_REWARD_BUYOUT);
    if (!advert || m_isBusy) co_return;
    advert->OptionalAdsId = day;
    // Built before the show, because the calendar may change while the advert runs.
    const CommonRewardData reward = DataOf(RewardOf(day));
    if (!co_await m.Shows->ShowAsync(*advert, {})) co_return;
    // A closed window gets no drawing that would use up the mark, so it is set only while the
    // window is shown.
    if (IsShown() && reward.ProductItem->Type == ProductItemTypeEnum::CHEST) m_isChestComing = true;
    m.Utils->ShowReceivedRewardHint(reward);
}

// Adds the cheat buttons when the window's view is made and refreshes them whenever the monthly
// calendar changes.
class MonthlyCheats final : public CalendarCheats {
 public:
    MonthlyCheats(Needs needs, Scales scales, std::shared_ptr<ViewLoader<EntranceRewardWindowView>> window)
        : CalendarCheats(std::move(needs), std::move(scales)), m_window(std::move(window)) {}

 private:
    void SetupButtons() override {
        WhenMade<EntranceRewardWindowView>(m_window, [this](const UIElement& window) { AddButtons(window); });
        Subscriptions +=
            m_scales->ReoccurringEntranceRewardsData().Subscribe([this](const auto&) { UpdateButtons(); });
    }
    // Empty while the player has no monthly calendar, so there is nothing for the cheats to act
    // on.
    std::optional<EntranceEnum> Calendar() const override {
        return m_scales->ReoccurringEntranceRewardsData().Value() ? std::optional(ENTRANCE_30) : std::nullopt;
    }

    const std::shared_ptr<ViewLoader<EntranceRewardWindowView>> m_window;
};

}  // namespace

void UseMonthlyWindow(Container& scene) { BindWindow<EntranceRewardsWindowUILayer>(scene, "Daily/Month"); }
// Apart from UseMonthlyWindow, and not called by UseDailyRewards, so the window works without the
// cheats.
void UseMonthlyCheats(Container& scene) { scene.BindInterfacesTo<MonthlyCheats>(); }

}  // namespace zarn::daily
