#pragma once
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveCollection.h"
#include "shared/protocol/account/UserConfiguration.h"

namespace zarn {

class UserConfigurationDataSource;

struct AccountRelationChangeEvent {
    FriendRelationEnum OldValue{}, NewValue{};
    int AccountId = 0;

    friend bool operator==(const AccountRelationChangeEvent&, const AccountRelationChangeEvent&) = default;
};

/// Who has asked for the player's friendship since the player last looked. What was seen is remembered on the
/// device.
class NewFriendRequestsRepository {
 public:
    explicit NewFriendRequestsRepository(std::shared_ptr<ClientPrefs> prefs) : m_prefs(std::move(prefs)) {}

    /// For reading and observing only.
    ReactiveCollection<int>& NewIncomingRequestsIds() { return m_new; }
    /// The player looks at them.
    void ReadAll();

    // These are for the relations.

    void LoadAndUpdate(const ReactiveCollection<int>& allIncomingRequests);
    void AddNewUnreadRequest(int accountId);
    void RemoveRequest(int accountId);
    /// What is remembered stays.
    void ClearData();

 private:
    void Save();

    const std::shared_ptr<ClientPrefs> m_prefs;
    ReactiveCollection<int> m_new, m_read;
};

/// What other players are to this one: friends, asking or asked to be, or ignored.
class PersistentAccountRelationsRepository final : public IAsyncDataSource,
                                                   public IInitializable,
                                                   public DisposableWithCts {
 public:
    using Relations = Map<FriendRelationEnum, Set<int>>;

    PersistentAccountRelationsRepository(std::shared_ptr<NewFriendRequestsRepository> newRequests,
                                         std::shared_ptr<UserConfigurationDataSource> configuration);
    void Initialize() override;

    // The ids of accounts, for reading and observing only. The collections stay the same ones for good.

    ReactiveCollection<int>& AllFriendsIds() { return m_friends; }
    ReactiveCollection<int>& IncomingRequestsIds() { return m_incoming; }
    ReactiveCollection<int>& OutgoingRequestsIds() { return m_outgoing; }
    ReactiveCollection<int>& BlackListIds() { return m_ignored; }
    int FriendsListLimit() const { return m_friendsListLimit; }
    int IgnoreListLimit() const { return m_ignoreListLimit; }

    FriendRelationEnum GetAccountRelation(int accountId) const;
    /// Not told when the logon fills the lists.
    Event<AccountRelationChangeEvent> OnAccountRelationChanged;

    // The server has said so; whoever wants a change asks it (FriendsDataUpdater).

    void SetAccountRelation(FriendRelationEnum newRelation, int accountId);
    void SetAccountsRelation(const Relations& accountRelations);
    void ResetAccountsRelations(const Relations& accountRelations);

 private:
    struct RelationList {
        FriendRelationEnum Relation;
        ReactiveCollection<int>& Ids;
    };

    void OnDataReady();
    void ClearData();

    const std::shared_ptr<NewFriendRequestsRepository> m_newRequests;
    const std::shared_ptr<UserConfigurationDataSource> m_configuration;
    int m_friendsListLimit = 0, m_ignoreListLimit = 0;
    ReactiveCollection<int> m_friends, m_incoming, m_outgoing, m_ignored;
    /// An account that the server has put on several lists is what the first of them says.
    const RelationList m_lists[4] = {{FriendRelationEnum::FRIENDS, m_friends},
                                     {FriendRelationEnum::INCOMING_REQUESTS, m_incoming},
                                     {FriendRelationEnum::OUTGOING_REQUESTS, m_outgoing},
                                     {FriendRelationEnum::IGNORE, m_ignored}};
};

}  // namespace zarn
