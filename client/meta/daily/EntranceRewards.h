#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/daily/EntranceRewardsScales.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class MetaDictionaryDataSource;
}  // namespace zarn

namespace zarn::net {
class IServerMessagesService;
}  // namespace zarn::net

namespace zarn::daily {

/// The rules have no such calendar.
class EntranceRewardInvalidEntranceTypeException : public HVException {
 public:
    TYPE_NAME("EntranceRewardInvalidEntranceTypeException")
    EntranceRewardInvalidEntranceTypeException(zarn::EntranceEnum entranceEnum, int scaleId);

    const zarn::EntranceEnum EntranceEnum;
    const int ScaleId;
};

/// What each day of each calendar brings. The functions throw until it is ready, and for what the rules lack.
class EntranceRewardsRepository final : public IAsyncDataSource,
                                        public IInitializable,
                                        public DisposableWithCts {
 public:
    using RewardsByDay = Map<int, Ref<EntranceReward>>;

    explicit EntranceRewardsRepository(std::shared_ptr<MetaDictionaryDataSource> rules)
        : m_rules(std::move(rules)) {}
    void Initialize() override;

    const EntranceReward& GetEntranceReward(EntranceEnum calendar, int scaleId, int day) const;
    int GetRewardsCount(EntranceEnum calendar, int scaleId) const;
    /// The boxes by the numbers of rewards that open them, in their order.
    const RewardsByDay& GetChestsScaleRewardsAndDays(EntranceEnum boxes, int scaleId) const;
    std::vector<int> GetChestDays(const ReoccurringEntranceRewardsData& month) const;

 private:
    const RewardsByDay& RewardsOf(EntranceEnum calendar, int scaleId) const;

    const std::shared_ptr<MetaDictionaryDataSource> m_rules;
    std::map<std::pair<EntranceEnum, int>, RewardsByDay> m_rewards;
};

HV_EXCEPTION(EntranceRewardScaleDoesNotExistException, HVException,
             "EntranceRewardScaleDoesNotExistException");
HV_EXCEPTION(EntranceRewardAlreadyTakenException, HVException, "EntranceRewardAlreadyTakenException");
HV_EXCEPTION(EntranceRewardAlreadyBoughtOutException, HVException, "EntranceRewardAlreadyBoughtOutException");

/// Asks the server for rewards. Each function ends when the reward is the player's and the calendars show it;
/// it throws where there is nothing to take, or the server refuses.
class EntranceRewardsMessagesHandler {
 public:
    EntranceRewardsMessagesHandler(std::shared_ptr<net::IServerMessagesService> messages,
                                   std::shared_ptr<PersistentEntranceRewardsScalesRepository> scales)
        : m_messages(std::move(messages)), m_scales(std::move(scales)) {}

    Task<> TakeStarterDailyRewardAsync(CancellationToken token);
    Task<> TakeReoccurringDailyRewardAsync(CancellationToken token);
    /// Of a missed day.
    Task<> RedeemReoccurringRewardAsync(int day, CancellationToken token);
    Task<> TakeBoxScaleRewardAsync(int day, CancellationToken token);

 private:
    template <class Request>
    Task<> AskAsync(Ref<Request> request, CancellationToken token);

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentEntranceRewardsScalesRepository> m_scales;
};

}  // namespace zarn::daily
