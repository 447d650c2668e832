#pragma once
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/protocol/inbox/Letter.h"

namespace zarn {

class AccountDataSource;

/// What one main scene leaves to the next of the player's mail.
class PersistentInboxModel final : public IInitializable, public DisposableWithCts {
 public:
    explicit PersistentInboxModel(std::shared_ptr<AccountDataSource> account)
        : m_account(std::move(account)) {}
    void Initialize() override;

    ReactiveProperty<int> UnreadLetters;
    /// As the server has sent them, with what the player has done since.
    std::vector<Ref<LetterInfo>> LetterCache;
    /// Letters open by themselves only after the first logon of a run.
    bool InboxCheckStarted = false;

 private:
    const std::shared_ptr<AccountDataSource> m_account;
    int m_accountId = 0;
};

}  // namespace zarn
