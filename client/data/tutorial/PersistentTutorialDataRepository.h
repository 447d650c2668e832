#pragma once
#include "client/data/tutorial/TutorialChains.h"

namespace zarn {

class AccountDataSource;

/// A chain, and how far the player is on it.
struct ClientTutorialChain {
    TutorialChainPtr TutorialChainData;
    int LastCompletedTaskIndex = -1;
    zarn::TutorialChainState TutorialChainState{};

    /// Null behind the last one.
    TutorialTaskPtr CurrentTask() const {
        const std::size_t next = LastCompletedTaskIndex + 1;
        return next < TutorialChainData->TutorialTasks.size() ? TutorialChainData->TutorialTasks[next]
                                                              : nullptr;
    }
};

/// The player's way through all chains. It follows the account at every logon, and outlives battles.
class PersistentTutorialDataRepository final : public IAsyncDataSource,
                                               public IInitializable,
                                               public DisposableWithCts {
 public:
    PersistentTutorialDataRepository(std::shared_ptr<AccountDataSource> account,
                                     std::shared_ptr<TutorialClientDataSource> chains)
        : m_account(std::move(account)), m_chains(std::move(chains)) {}
    void Initialize() override;

    /// One for each id.
    const std::vector<std::shared_ptr<ClientTutorialChain>>& AllChains() const { return m_allChains; }

    /// By their states. Once read, they are in the way, and the hand still points. A logon forgets them.
    std::set<std::shared_ptr<const TutorialState>> HintsPutAway;

 private:
    void Build();

    const std::shared_ptr<AccountDataSource> m_account;
    const std::shared_ptr<TutorialClientDataSource> m_chains;
    std::vector<std::shared_ptr<ClientTutorialChain>> m_allChains;
};

}  // namespace zarn
