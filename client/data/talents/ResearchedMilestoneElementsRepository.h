#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"

namespace zarn {

class AccountDataSource;
struct AccountTalents;

/// The cells of the tree of talents that the player has researched.
class ResearchedMilestoneElementsRepository final : public IAsyncDataSource,
                                                    public IInitializable,
                                                    public DisposableWithCts {
 public:
    explicit ResearchedMilestoneElementsRepository(std::shared_ptr<AccountDataSource> account)
        : m_account(std::move(account)) {}
    void Initialize() override;

    const Set<int>& ResearchedMilestoneElementsIds() const { return m_ids; }
    bool IsMilestoneElementResearched(int milestoneElementId) const;
    void SetMilestoneElementResearched(int milestoneElementId);
    /// The server's word; none changes nothing.
    void ResetData(const AccountTalents* accountTalents);

    Event<> Changed;

 private:
    const std::shared_ptr<AccountDataSource> m_account;
    Set<int> m_ids{Present};
};

}  // namespace zarn
