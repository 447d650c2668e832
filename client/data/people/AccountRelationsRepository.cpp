/*
 * Holds which accounts are friends, asking, asked or ignored, and which incoming requests the
 * player has not seen yet. The logon fills the lists from the configuration without raising
 * events; later changes go through SetAccountRelation, which moves the account, keeps the unread
 * requests in step and raises the event. The ids of seen requests are written to the preferences,
 * so unread ones are found by comparing the incoming list with them. The incoming list therefore
 * has to be filled before LoadAndUpdate runs.
 */
#include "client/data/people/AccountRelationsRepository.h"

#include <fmt/ranges.h>

#include <ranges>

#include "client/app/sources/SessionDataSources.h"
#include "core/text/Numbers.h"

namespace zarn {

// Expects m_new and m_read to be empty, which OnDataReady ensures by clearing first. With "12,34"
// stored and 34 and 56 incoming, 56 becomes new, 34 stays read and 12 is dropped, as nobody asks
// under it any more.
void NewFriendRequestsRepository::LoadAndUpdate(const ReactiveCollection<int>& allIncomingRequests) {
    try {
        const std::string stored = m_prefs->GetKey(PrefKeysS::FriendsReadRequestsIds);
        Set<int> read{Present};
        // The whole text is parsed before either collection is filled, so a bad number leaves both
        // empty.
        for (const auto id : std::views::split(stored, ',')) read.Add(ParseInt(std::string_view(id)));
        for (const int id : allIncomingRequests) {
            if (!read.Contains(id)) m_new.Add(id);
        }
        for (const int id : read) {
            if (allIncomingRequests.Contains(id)) m_read.Add(id);
        }
    } catch (const Exception&) {
        HVLogger::Exception(std::current_exception());
        // With both collections empty this stores an empty list over the damaged text. The current
        // requests are not shown as new this time, but the next load finds none remembered and
        // shows them.
        ReadAll();
    }
}

void NewFriendRequestsRepository::ReadAll() {
    for (const int id : m_new) m_read.Add(id);
    m_new.Clear();
    Save();
}

void NewFriendRequestsRepository::AddNewUnreadRequest(int accountId) {
    if (m_new.Contains(accountId)) return;  // the logon has told of it, too
    m_new.Add(accountId);
    Save();
}

void NewFriendRequestsRepository::RemoveRequest(int accountId) {
    m_read.Remove(accountId);
    m_new.Remove(accountId);
    Save();
}

void NewFriendRequestsRepository::ClearData() {
    m_new.Clear();
    m_read.Clear();
}

// Only the seen ids are stored. An unseen id is missing from the text and so turns up as new again
// at the next logon.
void NewFriendRequestsRepository::Save() {
    m_prefs->SetKey(PrefKeysS::FriendsReadRequestsIds, fmt::format("{}", fmt::join(m_read, ",")));
    m_prefs->Save();
}

PersistentAccountRelationsRepository::PersistentAccountRelationsRepository(
    std::shared_ptr<NewFriendRequestsRepository> newRequests,
    std::shared_ptr<UserConfigurationDataSource> configuration)
    : IAsyncDataSource({.OnPostReset = [this] { ClearData(); }}),
      m_newRequests(std::move(newRequests)),
      m_configuration(std::move(configuration)) {}

void PersistentAccountRelationsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_configuration);
}

// May run at every logon, hence the clearing first. A relation that the configuration does not
// name leaves its list empty.
void PersistentAccountRelationsRepository::OnDataReady() {
    ClearData();
    const FriendsConfiguration& configuration = *m_configuration->FriendsConfiguration();
    m_friendsListLimit = configuration.FriendsListLimit;
    m_ignoreListLimit = configuration.IgnoreListLimit;
    for (const auto& [relation, list] : m_lists) {
        const Set<int>* const ids = configuration.RelationFriendLists.Find(relation);
        if (!ids) continue;
        for (const int id : *ids) list.Add(id);
    }
    m_newRequests->LoadAndUpdate(m_incoming);
    SetDataReady();
}

void PersistentAccountRelationsRepository::ClearData() {
    for (const auto& [relation, list] : m_lists) list.Clear();
    m_newRequests->ClearData();
}

// The order of m_lists decides: an account on both the friends and the ignore list is a friend.
FriendRelationEnum PersistentAccountRelationsRepository::GetAccountRelation(int accountId) const {
    for (const auto& [relation, list] : m_lists) {
        if (list.Contains(accountId)) return relation;
    }
    return FriendRelationEnum::NONE;
}

// The old relation and the membership in m_incoming are read before the lists change; after the
// removal both would be lost.
void PersistentAccountRelationsRepository::SetAccountRelation(FriendRelationEnum newRelation, int accountId) {
    const FriendRelationEnum old = GetAccountRelation(accountId);
    if (newRelation == FriendRelationEnum::INCOMING_REQUESTS) {
        m_newRequests->AddNewUnreadRequest(accountId);
    } else if (m_incoming.Contains(accountId)) {
        m_newRequests->RemoveRequest(accountId);
    }
    for (const auto& [relation, list] : m_lists) list.Remove(accountId);
    // NONE has no list, so with it the account ends up on none of them.
    for (const auto& [relation, list] : m_lists) {
        if (relation == newRelation) list.Add(accountId);
    }
    // Raised last, so handlers see the lists in their new state. It is raised even where the old
    // and new relation are equal.
    OnAccountRelationChanged.RaiseGuarded("A handler of a changed relation failed",
                                          {old, newRelation, accountId});
}

void PersistentAccountRelationsRepository::SetAccountsRelation(const Relations& accountRelations) {
    for (const auto& [relation, ids] : accountRelations) {
        for (const int id : ids) SetAccountRelation(relation, id);
    }
}

// As the lists are emptied first, an account's first event here gives NONE as its old relation.
void PersistentAccountRelationsRepository::ResetAccountsRelations(const Relations& accountRelations) {
    ClearData();
    SetAccountsRelation(accountRelations);
}

}  // namespace zarn
