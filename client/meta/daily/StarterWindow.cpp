/*
 * Shows the calendar of a new player's first days in rows of seven and lets today's gift be taken.
 * The layer follows the calendar's state while the window is open and draws everything anew for
 * each state: first the weeks, then a pooled card for each day. A tap on today's untaken card
 * starts a cancellable take, and a tap on another card shows a hint. The cards go back to the pool
 * when the window closes. A separate class adds tester buttons to the same window and follows the
 * same state.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/lists/UICollectionScroller.h"
#include "client/meta/daily/DailyCheats.h"
#include "client/meta/daily/DayHeaderView.h"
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
#include "platform/ui/controls/ScrollView.h"

namespace zarn::daily {
namespace {

constexpr int kDaysInWeek = 7;

/// A day of the first calendar.
class EntranceRewardsStartRewardView final : public UIElement {
 public:
    Part<DayHeaderView> Header{this, "Header"};
    Part<RectTransform> RewardRoot{this, "Reward"};
};
const TemplateClass<EntranceRewardsStartRewardView> kEntranceRewardsStartRewardView;

/// Its last day is larger. Template "Daily/Week".
class EntranceRewardsWeekView final : public UIElement {
 public:
    // Days are found by their order among the children, hidden ones included, so the order in the
    // template is the order of the days. The argument is the place within the week, 0 to 6, and a
    // place that is not there throws.
    const EntranceRewardsStartRewardView& Day(int day) const {
        return *Object().GetComponentsInChildren<EntranceRewardsStartRewardView>(Inactive::Include).at(day);
    }
};
const TemplateClass<EntranceRewardsWeekView> kEntranceRewardsWeekView;

class EntranceRewardsStartWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> HeaderText{this, "Title"};

    // Rows are counted in whole weeks: 7 days make one and 14 make two, and scrolling is enabled
    // only from two on. Just the size of the vector matters here, not its values.
    void PrepareWindow(int daysAmount, int currentDay) {
        const std::vector<int> weeks(daysAmount / kDaysInWeek);
        // This has to come before GetRewardView below, which reads the weeks that it puts into
        // m_weeks.
        FillRow("Daily/Week", weeks, m_weeks, m_scrollRect->Content(), [](int, EntranceRewardsWeekView&) {});
        m_scrollRect->SetEnabled(weeks.size() > 1);
        UICollectionScroller::ScrollTo(*m_scrollRect, RectOf(GetRewardView(currentDay)),
                                       {.Axis = UICollectionScroller::Axis::Horizontal});
    }
    const EntranceRewardsStartRewardView& GetRewardView(int day) const {
        // Day 9 is in week 9 / 7 = 1, at place 9 % 7 = 2.
        return m_weeks.at(day / kDaysInWeek)->Day(day % kDaysInWeek);
    }

 private:
    Part<ScrollView> m_scrollRect{this, "FirstWeek"};
    NotCopied<std::vector<Live<EntranceRewardsWeekView>>> m_weeks;
};
const TemplateClass<EntranceRewardsStartWindowView> kEntranceRewardsStartWindowView;

/// The gifts of a new player's first days. Today's is taken by a tap.
class EntranceRewardsStartWindowUILayer final : public ViewWindowLayer<EntranceRewardsStartWindowView> {
 public:
    struct Services {
        std::shared_ptr<PersistentEntranceRewardsShownModel> Shown;
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<EntranceRewardsRepository> Rewards;
        std::shared_ptr<EntranceRewardsMessagesHandler> Messages;
        std::shared_ptr<EntranceRewardUtils> Utils;
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
    };

    EntranceRewardsStartWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::EntranceRewards,
                                  .Depth = GUIManagedWindowDepth::Background,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .OnClickOnBlur = [] {}}),
          m(std::move(services)) {}

 private:
    using State = StarterEntranceRewardsData;

    void OnOpening(EntranceRewardsStartWindowView& view) override {
        // Noted on opening, whether or not there is a state to draw yet.
        m.Shown->StarterEntranceRewardsShown = true;
        // WhileOpen holds the subscription, so the captured view is used only while the window is
        // open.
        WhileOpen += m.Scales->StarterEntranceRewardsData().Subscribe([this, &view](const auto& state) {
            if (state) Draw(view, *state);
        });
    }
    void OnClosing(EntranceRewardsStartWindowView&) override {
        StopShine();
        m.Cards->DeSpawnRewards(m_cards);
    }

    void Draw(EntranceRewardsStartWindowView& view, const State& state) {
        SetLocalizedText(*view.HeaderText, LocalizationStringIds::ENTRANCE_REWARD_START_HEADER,
                         state.DaysAmount());
        view.PrepareWindow(state.DaysAmount(), state.CurrentDay);
        // The old cards leave before new ones are spawned in the same places; otherwise each new
        // state would lay another set over the last.
        m.Cards->DeSpawnRewards(m_cards);
        for (int day = 0; day < state.DaysAmount(); ++day) {
            // Each day is guarded by itself, so a reward that cannot be shown does not stop the
            // other days from being drawn.
            try {
                DrawDay(view.GetRewardView(day), state, day);
            } catch (const std::exception&) {
                HVLogger::Exception("Exception while constructing daily rewards, 7/14 days",
                                    std::current_exception());
            }
        }
    }

    void DrawDay(const EntranceRewardsStartRewardView& place, const State& state, int day) {
        const EntranceReward& reward = m.Rewards->GetEntranceReward(state.EntranceEnum, state.ScaleId, day);
        const rewards::LeagueIds leagues = LeaguesOf(state);
        const rewards::CommonRewardData data =
            m.Utils->GetCommonRewardDataFromEntranceReward(reward, leagues);
        // Days count from 0, so in two weeks the large ones are 6 and 13.
        const bool isTaken = state.IsRewardTaken(day), isLarge = day % kDaysInWeek == kDaysInWeek - 1;
        // An earlier day that was not taken is not available either: it has neither glow nor
        // shade, and a tap on it shows the hint.
        const bool isAvailable = day == state.CurrentDay && !isTaken;

        auto& card = m.Cards->SpawnRewardScaledByParent(*place.RewardRoot, data.ProductItem,
                                                        rewards::CommonRewardSource::Other, kCardOfDay,
                                                        &data.RewardItemData, isLarge ? 1 : 0);
        m_cards.emplace_back(&card);
        card.SetPulsatingGlow(isAvailable);
        card.SetShadeActive(isTaken, /*withIcon=*/true);
        place.Header->Show(day, day == state.CurrentDay);
        if (isAvailable) PlaySound(SoundEventType::UIMetaRewardShine);
        // The card comes from a pool and may still hold the handler of its last use, which would
        // run beside the new one.
        card.OnSinglePressEvent().Clear();
        // The handler keeps its own canTake, so after an accepted tap the next ones show the hint
        // and start no second take. The next Draw adds a new handler with a fresh value.
        card.OnSinglePressEvent().Add(this, [=, this, &reward, &card, canTake = isAvailable]() mutable {
            if (!canTake) return m.Utils->ShowRewardHint(reward, leagues);
            // Asked before canTake is cleared, so a blocked tap leaves the gift ready for another
            // try.
            if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
            canTake = false;
            card.SetPulsatingGlow(false);
            card.SetShadeActive(true, true);
            card.SetIsGray(true);
            // It tells what the player will have, and that may have changed since the window was drawn.
            TaskUtils::HVForgetWithCancelling(TakeAsync(
                m.Utils->GetCommonRewardDataFromEntranceReward(reward, leagues), m_take.BeginAnew()));
        });
    }

    Task<> TakeAsync(rewards::CommonRewardData reward, CancellationToken token) {
        // Runs StopShine when the coroutine ends, also when it ends by an exception.
        const Subscription end(&StopShine);
        PlaySound(SoundEventType::UIMetaButtonPickUp);
        // The lambda refers to token, which stays in the coroutine's frame until the awaited call
        // is done.
        co_await m.Utils->ReceiveAsync(
            std::move(reward), [&] { return m.Messages->TakeStarterDailyRewardAsync(token); },
            "Exception while taking daily reward, 7/14 days");
    }

    const Services m;
    std::vector<Live<rewards::UIMainCommonRewardView>> m_cards;
    // Lies within WhileOpen; BeginAnew gives each take the token it runs under.
    Period m_take{WhileOpen};
};

class StarterCheats final : public CalendarCheats {
 public:
    using Window = std::shared_ptr<ViewLoader<EntranceRewardsStartWindowView>>;

    StarterCheats(Needs needs, Scales scales, Window window)
        : CalendarCheats(std::move(needs), std::move(scales)), m_window(std::move(window)) {}

 private:
    void SetupButtons() override {
        // The buttons need the window's view, so they are added when it is made and not when the
        // cheats start.
        WhenMade<EntranceRewardsStartWindowView>(m_window,
                                                 [this](const UIElement& window) { AddButtons(window); });
        // The calendar can change while the buttons are there, so each state updates them.
        Subscriptions +=
            m_scales->StarterEntranceRewardsData().Subscribe([this](const auto&) { UpdateButtons(); });
    }
    // Empty while there is no state, since the calendar is known only from it.
    std::optional<EntranceEnum> Calendar() const override {
        const auto& state = m_scales->StarterEntranceRewardsData().Value();
        return state ? std::optional(state->EntranceEnum) : std::nullopt;
    }

    const Window m_window;
};

}  // namespace

void UseStarterWindow(Container& scene) {
    BindWindow<EntranceRewardsStartWindowUILayer>(scene, "Daily/FirstWeek");
}
void UseStarterCheats(Container& scene) { scene.BindInterfacesTo<StarterCheats>(); }

}  // namespace zarn::daily
