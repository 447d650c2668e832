#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/rewards/EntranceRewards.h"

// The player's calendars of daily rewards. Days count from 0.

namespace zarn {

class AccountDataSource;

class EntranceRewardInvalidDayException : public HVException {
 public:
    TYPE_NAME("EntranceRewardInvalidDayException")
    explicit EntranceRewardInvalidDayException(int day);

    const int Day;
};

/// The calendar of a new player. It is good until the server sends the next state; so is the one below.
class StarterEntranceRewardsData {
 public:
    /// Throws ArgumentOutOfRangeException for a calendar of another kind.
    explicit StarterEntranceRewardsData(const AccountEntrance14& state);

    const int CurrentDay;
    const bool RewardTaken;
    // Rewards depend on them.
    const int LeagueIdLight, LeagueIdDark;
    const zarn::EntranceEnum EntranceEnum;
    const int ScaleId;

    int DaysAmount() const { return EntranceEnum == EntranceEnum::ENTRANCE_14 ? 14 : 7; }
    /// Days before today count as taken. Throws EntranceRewardInvalidDayException for a day beyond the ends.
    bool IsRewardTaken(int day) const;
};

/// The calendar of each month, and its boxes. The functions throw EntranceRewardInvalidDayException for a day
/// below 0.
class ReoccurringEntranceRewardsData {
 public:
    explicit ReoccurringEntranceRewardsData(const AccountEntrance30& state);

    const int CurrentDay;
    const int LeagueIdLight, LeagueIdDark;
    /// What a missed day costs, in gems.
    const int RedeemCost;
    /// Of the boxes; the days are always ENTRANCE_30.
    const zarn::EntranceEnum EntranceEnum;
    const int ScaleId;

    /// On its day, or bought later.
    bool IsRewardTaken(int day) const;
    bool IsRewardAlreadyBoughtOut(int day) const;
    bool IsChestScaleRewardTaken(int day) const;
    int GetRedeemedRewardsCount() const;
    /// Without those that were bought, which do not count for the boxes.
    int GetReceivedRewardsCount() const;

    /// A box can be taken after so many rewards, and after the boxes that stand before it in the list.
    bool IsChestScaleRewardAvailableToTake(int rewardDay, const std::vector<int>& chestDays) const;
    /// Whether there is one that has not been taken.
    bool IsAnyChestScaleRewardAvailableToTake(const std::vector<int>& chestDays) const;

 private:
    const int m_rewardsTaken, m_rewardsBought, m_chestsTaken;  // a bit for each day
};

/// Both calendars, as the server last described them. Subscribers hear of each description, also when it is
/// equal to the last one.
class PersistentEntranceRewardsScalesRepository final : public IAsyncDataSource,
                                                        public IInitializable,
                                                        public DisposableWithCts {
 public:
    using Starter = std::shared_ptr<const StarterEntranceRewardsData>;
    using Reoccurring = std::shared_ptr<const ReoccurringEntranceRewardsData>;

    explicit PersistentEntranceRewardsScalesRepository(std::shared_ptr<AccountDataSource> account)
        : m_account(std::move(account)) {}
    void Initialize() override;

    // Null while the player has no such calendar.

    IReadOnlyReactiveProperty<Starter>& StarterEntranceRewardsData() const { return m_starter; }
    IReadOnlyReactiveProperty<Reoccurring>& ReoccurringEntranceRewardsData() const { return m_reoccurring; }
    /// When the next day begins. The start of time where nobody knows.
    IReadOnlyReactiveProperty<DateTime>& NextUpdateTime() const { return m_nextUpdateTime; }

    void OnEntranceRewardsChanged(const AccountEntrance& state);

 private:
    const std::shared_ptr<AccountDataSource> m_account;
    ReactiveProperty<Starter> m_starter;
    ReactiveProperty<Reoccurring> m_reoccurring;
    ReactiveProperty<DateTime> m_nextUpdateTime;
};

/// Which calendars the player has seen since the start of the game: each opens by itself once.
struct PersistentEntranceRewardsShownModel {
    bool StarterEntranceRewardsShown = false, ReoccurringEntranceRewardsShown = false;
};

}  // namespace zarn
