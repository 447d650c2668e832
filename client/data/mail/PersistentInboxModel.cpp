#include "client/data/mail/PersistentInboxModel.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/account/Account.h"

namespace zarn {

void PersistentInboxModel::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            const int accountId = m_account->Account()->Id;
            if (std::exchange(m_accountId, accountId) == accountId) return;
            LetterCache.clear();
            UnreadLetters = 0;
            InboxCheckStarted = false;
        },
        Cts.Token(), m_account);
}

}  // namespace zarn
