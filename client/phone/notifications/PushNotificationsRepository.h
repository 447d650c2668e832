#pragma once
#include <optional>

#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/AsyncDataSource.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// What the scenes know of the player, for the planning of notifications. Nothing is known until somebody
/// says so in this run. Dates are local times.
class PersistentPushNotificationsRepository : public IAsyncDataSource, public IInitializable {
 public:
    using Fact = std::optional<bool>;
    using Date = std::optional<DateTime>;

    explicit PersistentPushNotificationsRepository(std::shared_ptr<ClientPrefs> prefs)
        : IAsyncDataSource({.Resettable = false, .EnabledByDefault = true}), m_prefs(std::move(prefs)) {}
    void Initialize() override;

    Fact IsCoreTutorialCompleted;
    Fact HasAvailableFreeRewards, HasAvailableBattlePassRewards;
    Fact HasAvailableDailyQuestsRewards, HasAvailableWeeklyQuestsRewards, HasAvailableDailyRotationQuests;
    std::optional<int> BattlePassCompletedQuests;
    Date Matching2x2DateTime, Matching3x3DateTime;  // where the player wants to be told
    Fact IsArenaAvailable, ArenaPlayedToday;
    Date ArenaScaleEndTime;
    Date BattlePassUpdateQuestsEndTime, BattlePassScaleStartTime, BattlePassScaleEndTime;
    Date LastPlayerActivityTime;

    /// Whether the player was here on the day of the start or the one before.
    Fact IsPlayerActive() const { return m_isPlayerActive; }
    /// For the next run.
    void StoreActivity(DateTime time) const;

 private:
    const std::shared_ptr<ClientPrefs> m_prefs;
    Fact m_isPlayerActive;
};

/// The midnight that the day began with.
constexpr DateTime DayOf(DateTime time) { return time - TimeSpan(time.Ticks) % std::chrono::days(1); }

}  // namespace zarn
