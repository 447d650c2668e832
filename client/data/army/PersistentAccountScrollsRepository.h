#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveDictionary.h"

namespace zarn {

class AccountDataSource;
struct SetAccountScrolls;
struct SetAccountScrollXp;

/// How many scrolls of each type the player has, and how much they have been used.
class PersistentAccountScrollsRepository : public IAsyncDataSource,
                                           public IInitializable,
                                           public DisposableWithCts {
 public:
    explicit PersistentAccountScrollsRepository(std::shared_ptr<AccountDataSource> account);

    void Initialize() override;

    // By the ids of the types; for reading and observing only.

    ReactiveDictionary<int, int>& ScrollsCount() { return m_scrollsCount; }
    ReactiveDictionary<int, int>& ScrollsExperience() { return m_scrollsExperience; }

    /// Types that are not named keep their counts.
    void OnSetAccountScrolls(const SetAccountScrolls& message);
    void OnSetScrollsXp(const SetAccountScrollXp& message);

 private:
    void OnDataReady();

    const std::shared_ptr<AccountDataSource> m_account;
    ReactiveDictionary<int, int> m_scrollsCount, m_scrollsExperience;
};

}  // namespace zarn
