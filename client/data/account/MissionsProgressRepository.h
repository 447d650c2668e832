#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

class AccountDataSource;

/// The stars that the player has in each mission that is open to them: 0 until it is won.
class PersistentMissionsProgressRepository final : public IAsyncDataSource,
                                                   public IInitializable,
                                                   public DisposableWithCts {
 public:
    using Mission = Ref<MissionDescription>;

    explicit PersistentMissionsProgressRepository(std::shared_ptr<AccountDataSource> account)
        : m_account(std::move(account)) {}
    void Initialize() override;

    /// For reading and observing only.
    ReactiveDictionary<Mission, int>& MissionsProgress() { return m_missionsProgress; }
    std::optional<int> GetMissionProgress(const Mission& mission) const;
    bool IsMissionUnlocked(const Mission& mission) const { return m_missionsProgress.Contains(mission); }

    /// The last result counts; of a mission of survival, the best.
    void SetMissionProgress(const Mission& mission, int starAmount);
    void SetMissionsAvailable(const List<Mission>& missions);

 private:
    void OnAccountReady();

    const std::shared_ptr<AccountDataSource> m_account;
    ReactiveDictionary<Mission, int> m_missionsProgress;
};

}  // namespace zarn
