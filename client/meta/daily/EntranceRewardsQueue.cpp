/*
 * Puts the calendars into the queue of things shown to the player, and opens them when their turn
 * comes. The updater waits for the player to be ready to act and stages one item when a calendar
 * exists. The handler answers that item by opening the starter window and then the monthly one,
 * each only if today's reward is not taken. Both share the Shown model, whose flags keep a
 * calendar from opening by itself twice.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/data/SmallModels.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/daily/EntranceRewards.h"
#include "client/meta/daily/Installer.h"
#include "client/meta/queue/QueueHandlers.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::daily {
namespace {

/// Has the calendars shown once after the start of the game, as soon as the player has any.
class EntranceRewardsReactiveQueueUpdater final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<PersistentEntranceRewardsShownModel> Shown;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
    };

    explicit EntranceRewardsReactiveQueueUpdater(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        // One flag is enough to stage nothing more. The monthly window sets its own flag on
        // opening, so opening it by hand counts too.
        if (m.Shown->StarterEntranceRewardsShown || m.Shown->ReoccurringEntranceRewardsShown) return;
        SubscribeToAllDataReady(
            [this] {
                // Changes of the monthly calendar alone set off the check, though TryStage accepts
                // either calendar.
                m_changes =
                    m.Scales->ReoccurringEntranceRewardsData().Subscribe([this](const auto&) { TryStage(); });
            },
            Cts.Token(), m.ReadyToAct);
    }

 private:
    // The callback holds a bare pointer to this object, so it must not outlive it.
    void DisposeInternal() override { m_changes.Dispose(); }

    void TryStage() {
        const bool hasCalendar = m.Scales->StarterEntranceRewardsData().Value() ||
                                 m.Scales->ReoccurringEntranceRewardsData().Value();
        // The order matters: the flag is set only when there is a calendar. Were it set first, an
        // early call without calendars would use up the single staging.
        if (!hasCalendar || std::exchange(m_isStaged, true)) return;
        m.Queue->Stage(queue::ReactiveQueueItemType::EntranceRewards);
    }

    const Needs m;
    Subscription m_changes;
    bool m_isStaged = false;
};

/// Opens the calendars in which today's reward waits. The queue goes on meanwhile.
class EntranceRewardsReactiveQueueHandler final : public queue::IReactiveQueueItemHandler {
 public:
    struct Needs {
        std::shared_ptr<PersistentEntranceRewardsScalesRepository> Scales;
        std::shared_ptr<PersistentEntranceRewardsShownModel> Shown;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<PersistentClientFeatureToggleRepository> Features;
    };

    explicit EntranceRewardsReactiveQueueHandler(Needs needs)
        : IReactiveQueueItemHandler(queue::ReactiveQueueItemType::EntranceRewards), m(std::move(needs)) {}

    Task<> HandleItemAsync(const queue::ReactiveQueueItem&, CancellationToken token) override {
        // The task is not awaited, which lets the queue go on while windows are open. A second
        // item that comes meanwhile is dropped, since the first one already goes through both
        // calendars.
        if (!m.Features->IsFeatureEnabled(ClientFeatureToggleTypes::FastUIMode) && !m_isHandling)
            TaskUtils::HVForgetWithCancelling(ShowAsync(std::move(token)));
        co_return;
    }

 private:
    Task<> ShowAsync(CancellationToken token) {
        m_isHandling = true;
        // Clears the flag however the task ends, also by cancelling or an exception.
        const Subscription end([this] { m_isHandling = false; });
        // The second call starts when the first window has closed, and reads the monthly calendar
        // only then, so it sees what changed in between.
        co_await ShowAsync(LocationType::EntranceRewards, m.Scales->StarterEntranceRewardsData().Value(),
                           m.Shown->StarterEntranceRewardsShown, token);
        co_await ShowAsync(LocationType::EntranceRewardsReoccurring,
                           m.Scales->ReoccurringEntranceRewardsData().Value(),
                           m.Shown->ReoccurringEntranceRewardsShown, token);
    }

    template <class Calendar>
    Task<> ShowAsync(LocationType place, std::shared_ptr<const Calendar> calendar, bool& isShown,
                     CancellationToken token) const {
        // The flag is set last. A calendar that is absent or already taken today stays unmarked
        // and can still be opened by a later item.
        if (!calendar || calendar->IsRewardTaken(calendar->CurrentDay) || std::exchange(isShown, true))
            co_return;
        co_await m.Screens->GoToAndWaitForCloseAsync({place}, std::move(token));
    }

    const Needs m;
    bool m_isHandling = false;
};

}  // namespace

void UseEntranceRewardsQueue(Container& scene) {
    scene.BindInterfacesTo<EntranceRewardsReactiveQueueUpdater>();
    scene.BindInterfacesTo<EntranceRewardsReactiveQueueHandler>();
}

}  // namespace zarn::daily
