/*
 * Copies what other repositories know of the player into the one from which notifications are
 * planned. Flags and dates are mostly followed by subscription, so they change along with their
 * source. The arena's availability and the times of the next team battles are worked out afresh
 * when their sources report. Sales, tutorial and battle pass keep their subscriptions in periods
 * of their own, which are begun anew each time their data becomes ready.
 */
#include "client/data/pass/BPQuestsRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/arena/ArenaScaleRepository.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"
#include "client/meta/pushes/Installer.h"
#include "client/meta/shop/DailySalesRepository.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "client/phone/notifications/PushNotificationsRepository.h"
#include "core/tasks/Period.h"
#include "core/time/TimeUtils.h"

namespace zarn::pushes {
namespace {

/// Keeps what is known of the player up to date for the planning of notifications.
class MainPersistentPushNotificationsRepositoryProvider final : public IInitializable,
                                                                public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<PersistentPushNotificationsRepository> Pushes;
        std::shared_ptr<shop::DailySalesRepository> Sales;
        std::shared_ptr<arena::ArenaCurrentFactionScaleRepository> Arena;
        std::shared_ptr<BPQuestsRepository> Quests;
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<lobby::MatchingNotifyRepository> Reminders;
        std::shared_ptr<lobby::MatchingIntervalsRepository> Intervals;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<tutorial::TutorialProgressRepository> Tutorial;
    };

    explicit MainPersistentPushNotificationsRepositoryProvider(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady(
            [this] {
                // The period has to begin before Follow adds to it, as the new subscription
                // belongs to the new period.
                m_sales.BeginAnew({Cts.Token()});
                Follow(m_sales, m.Sales->HasAvailableFreeRewards(), m.Pushes->HasAvailableFreeRewards);
            },
            Cts.Token(), m.Sales);
        SubscribeToAllDataReady(
            [this] {
                m_tutorial.BeginAnew({Cts.Token()});
                Follow(m_tutorial, m.Tutorial->IsCoreTutorialCompleted(), m.Pushes->IsCoreTutorialCompleted);
            },
            Cts.Token(), m.Tutorial);
        // The pass and its quests are awaited together, because FollowPass reads both in one go.
        SubscribeToAllDataReady([this] { FollowPass(); }, Cts.Token(), m.Pass, m.Quests);
        SubscribeToAllDataReady([this] { UpdateArenaAvailableState(); }, Cts.Token(), m.Packs);
        // This one waits for no readiness and lives as long as the provider; until a scale is set,
        // the default date stands for none.
        Follow(Subscriptions, m.Arena->CurrentFactionScaleEndDate(), m.Pushes->ArenaScaleEndTime);
        SubscribeToAllDataReady([this] { UpdateMatchingDateTimes(); }, Cts.Token(), m.Reminders, m.Intervals);
        // A reminder added or removed changes the count, and with it whether a battle's time may
        // be told.
        Subscriptions += m.Reminders->ScheduledMatchingNotifyDatas.ObserveCountChanged().Subscribe(
            [this](int) { UpdateMatchingDateTimes(); });
    }

 private:
    using Pushes = PersistentPushNotificationsRepository;

    // Counts and flags go the same way: 3 rewards give true, 0 gives false. The fact is held by
    // reference, so its repository must outlive the subscription.
    static void Follow(auto& until, const auto& source, Pushes::Fact& fact) {
        until += source.Subscribe([&fact](auto value) { fact = static_cast<bool>(value); });
    }
    static void Follow(auto& until, IReadOnlyReactiveProperty<DateTime>& source, Pushes::Date& date) {
        until += source.Subscribe([&date](DateTime value) {
            // A default DateTime means that no date is set. It becomes an empty date, as
            // converting it would yield a moment that looks real.
            date = value == DateTime() ? Pushes::Date() : TimeUtils::HVToLocalTime(value);
        });
    }

    void FollowPass() {
        m_pass.BeginAnew({Cts.Token()});
        auto& pushes = *m.Pushes;
        Follow(m_pass, m.Pass->AvailableRewardsCount(), pushes.HasAvailableBattlePassRewards);
        Follow(m_pass, m.Quests->HasRewards(QuestGroupEnum::DAILY), pushes.HasAvailableDailyQuestsRewards);
        Follow(m_pass, m.Quests->HasRewards(QuestGroupEnum::WEEKLY), pushes.HasAvailableWeeklyQuestsRewards);
        Follow(m_pass, m.Quests->HasRewards(QuestGroupEnum::ROTATION),
               pushes.HasAvailableDailyRotationQuests);
        Follow(m_pass, m.Pass->BattlePassScaleEndDate(), pushes.BattlePassScaleEndTime);
        // The start is a field of the scale and no property of its own, so Follow cannot take it
        // and it is read from each new scale.
        m_pass += m.Pass->BattlePassScale().Subscribe([this](const Ref<AccountPrizeScale>& scale) {
            m.Pushes->BattlePassScaleStartTime = TimeUtils::HVToLocalTime(scale->StartDate);
        });
        m_pass += m.Quests->EndDatasByQuestGroupType().Subscribe([this](const auto& ends) {
            // Of the groups' ends only the daily one counts here. Where it is absent, the time
            // stays as it was.
            if (const auto daily = ends.find(QuestGroupEnum::DAILY); daily != ends.end())
                m.Pushes->BattlePassUpdateQuestsEndTime = TimeUtils::HVToLocalTime(daily->second);
        });
    }

    void UpdateArenaAvailableState() const {
        const auto& packs = m.Packs->FeaturePacks();
        // Either pack is enough: with ArenaLight alone the arena is available.
        m.Pushes->IsArenaAvailable = packs.Contains(FeaturePackEffectEnum::ArenaDark) ||
                                     packs.Contains(FeaturePackEffectEnum::ArenaLight);
    }

    // Both times are worked out anew whichever source has changed, so the callers need not say
    // which mode it was.
    void UpdateMatchingDateTimes() const {
        m.Pushes->Matching2x2DateTime = DateOf(MissionPlayersConfigEnum::C2x2);
        m.Pushes->Matching3x3DateTime = DateOf(MissionPlayersConfigEnum::C3x3);
    }
    /// Only where the player wants to be told.
    Pushes::Date DateOf(MissionPlayersConfigEnum players) const {
        const ModeInfo mode{MultiplayerMissionTypeEnum::PVP, players};
        const auto* interval = m.Intervals->MatchingIntervals().Find(mode);
        // An empty date means nothing to announce: either the mode has no interval, or no reminder
        // is scheduled for it. With a reminder for 2x2 alone, the 3x3 date is empty even if its
        // interval is known.
        if (!interval || !m.Reminders->IsModeScheduled(mode)) return {};
        // The next time may itself be missing; transform then passes the emptiness on and converts
        // nothing.
        return (*interval)->NextMatchingDateTime().Value().transform(&TimeUtils::HVToLocalTime);
    }

    const Needs m;
    // Declared after the needs and so destroyed before them: these subscriptions write into the
    // repository that the needs keep alive.
    Period m_pass, m_sales, m_tutorial;  // of the present session
};

}  // namespace

void UsePushNotifications(Container& scene) {
    UsePushPermissions(scene);
    scene.BindInterfacesTo<MainPersistentPushNotificationsRepositoryProvider>();
}

}  // namespace zarn::pushes
