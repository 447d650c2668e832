#pragma once
#include "client/data/pass/DueRequest.h"
#include "client/data/quests/QuestServices.h"
#include "core/tasks/Period.h"

namespace zarn {

/// The season of the battle pass: a prize scale whose first half is the free track, and whose second half the
/// gold one. Step i of both belongs to level i + 1. It is set ready only for a season that is complete.
class BattlePassRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Step = Ref<AccountPrizeStep>;
    using Steps = List<Step>;

    BattlePassRepository(std::shared_ptr<QuestsRepository> quests,
                         std::shared_ptr<RefreshQuestService> refresher)
        : m_quests(std::move(quests)), m_refresher(std::move(refresher)) {}
    void Initialize() override;

    /// Null until it is ready.
    IReadOnlyReactiveProperty<Ref<AccountPrizeScale>>& BattlePassScale() const { return m_scale; }
    IReadOnlyReactiveProperty<DateTime>& BattlePassScaleEndDate() const { return m_endDate; }
    /// For testers, who have had the server end it earlier.
    void OverrideCurrentEndTime(DateTime end) { m_endDate = end; }
    /// Whether the player owns the gold track.
    IReadOnlyReactiveProperty<bool>& IsGoldBattlePassScale() const { return m_isGold; }
    void OpenGoldTrack();
    /// To be called while the season is over, as often as one likes.
    void SendRefreshQuestRequest();

    const Steps& PrizeSteps() const;
    /// How many can be collected: those that are reached, of the gold track only once the player owns it.
    IReadOnlyReactiveProperty<int>& AvailableRewardsCount() const { return m_availableRewardsCount; }
    Steps GetAllAvailablePrizeSteps() const;
    /// With the stored step, which has changed already.
    Event<const Step&> SinglePrizeStepChanged;

 private:
    void Follow();
    void SetScale(const Ref<AccountPrizeScale>& scale);
    void TakeRewardsFromServer(const Steps& steps) const;
    void UpdateStep(const AccountPrizeStep& news);
    void CountRewards();
    bool IsAvailable(const AccountPrizeStep& step) const;

    const std::shared_ptr<QuestsRepository> m_quests;
    const std::shared_ptr<RefreshQuestService> m_refresher;
    ReactiveProperty<Ref<AccountPrizeScale>> m_scale;
    ReactiveProperty<DateTime> m_endDate;
    ReactiveProperty<bool> m_isGold;
    ReactiveProperty<int> m_availableRewardsCount;
    Period m_following;
    DueRequest m_nextSeason;
};

/// The battle pass and its quests, for the main scene.
void UseBattlePassData(Container& scene);

}  // namespace zarn
