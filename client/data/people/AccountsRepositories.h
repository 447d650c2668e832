#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/HVEntitiesCache.h"
#include "platform/reactive/ReactiveCollection.h"
#include "shared/protocol/account/PublicAccount.h"

// Whoever shows another player asks here, by the account's id: `GetAsync`, or `GetManyAsync` for a list. Both
// belong to the main scene. A refused or lost request reaches all who wait for it, without a dialog.

namespace zarn {

enum class OnlineFriendsEnum : int;
namespace net {
class IServerMessagesService;
}

/// What every player may see of an account: names, ratings, faces. It is good for five minutes.
class AccountsCacheRepository final : public HVEntitiesCacheWithTimeToLive<Ref<PublicAccount>>,
                                      public IAsyncDataSource {
 public:
    explicit AccountsCacheRepository(std::shared_ptr<net::IServerMessagesService> messages);

    void Initialize() override;

    /// Stands in for an account that the server does not know.
    static Ref<PublicAccount> CreateAccountDummy(int id);

 private:
    Task<Entities> Download(Set<int> ids, CancellationToken token);

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    int m_lastRequestId = 0;
};

/// Who is online. It is good for ten seconds, however often it is asked.
class AccountsOnlineStatusesRepository final : public HVEntitiesCacheWithTimeToLive<OnlineFriendsEnum>,
                                               public IAsyncDataSource {
 public:
    explicit AccountsOnlineStatusesRepository(std::shared_ptr<net::IServerMessagesService> messages);

    void Initialize() override;

 private:
    Task<Entities> Download(Set<int> ids, CancellationToken token);

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    int m_lastRequestId = 0;
};

/// The players found by name. Whoever searches has one of their own.
class AccountsFindRepository {
 public:
    explicit AccountsFindRepository(std::shared_ptr<net::IServerMessagesService> messages)
        : m_messages(std::move(messages)) {}

    /// For reading and observing only. What was found before stays where a search fails.
    ReactiveCollection<int>& FoundIds() { return m_foundIds; }
    /// Nothing is asked for a blank text; that finds nobody.
    Task<> FindAccountsAsync(std::string filter, CancellationToken token);

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    ReactiveCollection<int> m_foundIds;
};

}  // namespace zarn
