#pragma once
#include <map>

#include "client/data/pass/DueRequest.h"
#include "client/data/quests/QuestServices.h"
#include "core/tasks/Period.h"

namespace zarn {

/// The quests that earn points for the battle pass. There is a group of each kind: daily, weekly and of the
/// rotation, which is renewed with the daily one.
class BPQuestsRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Group = Ref<AccountQuestGroup>;
    using EndDates = std::map<QuestGroupEnum, DateTime>;

    BPQuestsRepository(std::shared_ptr<QuestsRepository> quests,
                       std::shared_ptr<RefreshQuestService> refresher)
        : m_quests(std::move(quests)), m_refresher(std::move(refresher)) {}
    void Initialize() override;

    /// Null where the player has none.
    Group GroupOf(QuestGroupEnum kind) const;
    /// When their time is over.
    IReadOnlyReactiveProperty<EndDates>& EndDatasByQuestGroupType() const { return m_endDates; }
    /// Whether a quest is done whose reward has not been taken.
    IReadOnlyReactiveProperty<bool>& HasRewards(QuestGroupEnum kind) const { return m_hasRewards[kind]; }
    IReadOnlyReactiveProperty<bool>& HasAvailableQuestsRewards() const { return m_hasAnyRewards; }

    /// A kind has other quests now.
    Event<QuestGroupEnum> QuestsGroupChanged;
    /// With the stored quest, and the kind of its group.
    Event<const AccountQuest&, QuestGroupEnum> QuestUpdated;

    /// To be called while the group's time is over, as often as one likes.
    void SendRefreshQuestRequest(QuestGroupEnum kind);

 private:
    void Follow();
    void OnGroup(const Group& group);
    void Update(const AccountQuest& news);
    void CheckRewards();
    Task<> Refresh(QuestGroupEnum kind, CancellationToken token);

    const std::shared_ptr<QuestsRepository> m_quests;
    const std::shared_ptr<RefreshQuestService> m_refresher;
    ReactiveProperty<EndDates> m_endDates;
    mutable std::map<QuestGroupEnum, ReactiveProperty<bool>> m_hasRewards;
    ReactiveProperty<bool> m_hasAnyRewards;
    Period m_following;
    DueRequest m_dailyAndRotation, m_weekly;
};

}  // namespace zarn
