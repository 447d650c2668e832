#include "server/game/Relations.h"

#include "server/content/Balance.h"
#include "server/game/GameServer.h"
#include "server/game/Residents.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/friends/NewFriendsUpdateEvent.h"

namespace zarn::server {
namespace {

using enum FriendRelationEnum;
using Answer = FriendRelationsAnswer;

struct KeptRelation {
    FriendRelationEnum Relation{};
    DateTime Since;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptRelation, Relation, Since)

/// What others are to an account, by their ids.
struct KeptRelations {
    static constexpr std::string_view kShelf = "relations";

    std::map<int, KeptRelation> Others;
    DateTime Day;  // on which it has sent that many requests
    int Requests = 0;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptRelations, Others, Day, Requests)

/// Of one account to another.
class Relation {
 public:
    Relation(GameServer& server, int accountId, int otherId)
        : m_server(server), m_accountId(accountId), m_otherId(otherId) {}

    FriendRelationEnum Get() const { return RelationOf(m_server, m_accountId, m_otherId); }
    void Set(FriendRelationEnum relation) const {
        auto& others = m_server.Kept.Edit<KeptRelations>(m_accountId).Others;
        if (relation == NONE) {
            others.erase(m_otherId);
        } else {
            others[m_otherId] = {relation, m_server.Calendar.Now()};
        }
    }
    /// For a client that does not know it by itself.
    void SetAndTell(FriendRelationEnum relation) const {
        Set(relation);
        m_server.Tell(m_accountId,
                      New<NewFriendsUpdateEvent>(Map<FriendRelationEnum, int>{{relation, m_otherId}}));
    }
    /// Never that of a resident, whom everybody may ask.
    bool IsListFull(FriendRelationEnum relation) const {
        if (m_server.Accounts.IsResident(m_accountId)) return false;
        const int limit = relation == IGNORE ? Rules().MostIgnored : Rules().MostFriends;
        const auto* const kept = m_server.Kept.Find<KeptRelations>(m_accountId);
        return kept && std::ranges::count(kept->Others, relation,
                                          [](const auto& other) { return other.second.Relation; }) >= limit;
    }
    /// Says whether the account may send one more request today, and counts it.
    bool CountRequest() const {
        auto& kept = m_server.Kept.Edit<KeptRelations>(m_accountId);
        const DateTime today = m_server.Calendar.Today();
        if (std::exchange(kept.Day, today) != today) kept.Requests = 0;
        return kept.Requests++ < Rules().RequestsADay;
    }

 private:
    const Balance::FriendRules& Rules() const { return m_server.Rules.Balance().Friends; }

    GameServer& m_server;
    const int m_accountId, m_otherId;
};

/// The other player's request becomes a friendship, or comes to nothing where either has too many friends.
int Befriend(const Relation& own, const Relation& others) {
    if (own.IsListFull(FRIENDS)) return Answer::STATUS_FRIENDS_LIST_FULL;
    const bool isPossible = !others.IsListFull(FRIENDS);
    own.Set(isPossible ? FRIENDS : NONE);
    others.SetAndTell(isPossible ? FRIENDS : NONE);
    return isPossible ? int{Answer::STATUS_CONFIRMED} : Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL;
}

int AskForFriendship(const Relation& own, const Relation& others) {
    const FriendRelationEnum before = own.Get();
    if (before == OUTGOING_REQUESTS) return Answer::STATUS_CONFIRMED;
    if (before == FRIENDS || before == IGNORE) return Answer::STATUS_ADD_FRIENDS_REJECT;
    if (before == INCOMING_REQUESTS) {
        const int status = Befriend(own, others);
        // Its client believes that it has only asked.
        if (status == Answer::STATUS_CONFIRMED) own.SetAndTell(FRIENDS);
        return status;
    }
    if (own.IsListFull(FRIENDS)) return Answer::STATUS_FRIENDS_LIST_FULL;
    if (others.IsListFull(FRIENDS)) return Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL;
    if (!own.CountRequest()) return Answer::STATUS_COUNT_LIMIT_OUTGOING_REQUEST;
    own.Set(OUTGOING_REQUESTS);
    if (others.Get() == IGNORE) return Answer::STATUS_CONTAINS_IN_BLACK_LIST;
    others.SetAndTell(INCOMING_REQUESTS);
    return Answer::STATUS_CONFIRMED;
}

int Part(const Relation& own, const Relation& others, FriendRelationEnum from, int otherwise) {
    if (own.Get() == NONE) return Answer::STATUS_CONFIRMED;  // the other player was faster
    if (own.Get() != from) return otherwise;
    own.Set(NONE);
    others.SetAndTell(NONE);
    return Answer::STATUS_CONFIRMED;
}

/// Who is ignored does not learn it: a request of theirs stays as it is.
int Ignore(const Relation& own, const Relation& others) {
    if (own.Get() == IGNORE) return Answer::STATUS_CONFIRMED;
    if (own.IsListFull(IGNORE)) return Answer::STATUS_BLACK_LIST_FULL;
    own.Set(IGNORE);
    if (others.Get() == FRIENDS || others.Get() == INCOMING_REQUESTS) others.SetAndTell(NONE);
    return Answer::STATUS_CONFIRMED;
}

int StopIgnoring(const Relation& own, const Relation& others) {
    if (own.Get() != IGNORE) return Answer::STATUS_PLAYER_NOT_FOUND_IN_BLACK_LIST;
    own.Set(NONE);
    if (others.Get() == OUTGOING_REQUESTS) own.SetAndTell(INCOMING_REQUESTS);
    return Answer::STATUS_CONFIRMED;
}

}  // namespace

FriendRelationEnum RelationOf(GameServer& server, int accountId, int otherId) {
    const auto* const kept = server.Kept.Find<KeptRelations>(accountId);
    if (!kept) return NONE;
    const auto found = kept->Others.find(otherId);
    return found == kept->Others.end() ? NONE : found->second.Relation;
}

Ref<FriendsConfiguration> FriendsOf(GameServer& server, int accountId) {
    const auto friends = New<FriendsConfiguration>();
    friends->FriendsListLimit = server.Rules.Balance().Friends.MostFriends;
    friends->IgnoreListLimit = server.Rules.Balance().Friends.MostIgnored;
    for (const auto relation : {FRIENDS, OUTGOING_REQUESTS, INCOMING_REQUESTS, IGNORE})
        friends->RelationFriendLists.Add(relation, Set<int>(Present));
    if (const auto* const kept = server.Kept.Find<KeptRelations>(accountId)) {
        for (const auto& [id, other] : kept->Others) friends->RelationFriendLists[other.Relation].Add(id);
    }
    return friends;
}

int ChangeRelation(GameServer& server, int accountId, int otherId, FriendsRequestTypeEnum request) {
    if (accountId == otherId || !server.Accounts.Exists(otherId)) return Answer::STATUS_ERROR;
    const Relation own(server, accountId, otherId), others(server, otherId, accountId);
    switch (request) {
        case FriendsRequestTypeEnum::ADD_TO_FRIENDS_LIST:
            return AskForFriendship(own, others);
        case FriendsRequestTypeEnum::ACCEPT_FRIENDS_REQUEST:
            return own.Get() == INCOMING_REQUESTS ? Befriend(own, others) : int{Answer::STATUS_ERROR};
        case FriendsRequestTypeEnum::REJECT_FRIENDS_REQUEST:
            return Part(own, others, INCOMING_REQUESTS, Answer::STATUS_ERROR);
        case FriendsRequestTypeEnum::REMOVE_FROM_FRIENDS:
            return Part(own, others, FRIENDS, Answer::STATUS_PLAYER_NOT_FOUND_IN_FRIENDS_LIST);
        case FriendsRequestTypeEnum::ADD_TO_BLACK_LIST:
            return Ignore(own, others);
        case FriendsRequestTypeEnum::REMOVE_FROM_BLACK_LIST:
            return StopIgnoring(own, others);
    }
    return Answer::STATUS_ERROR;
}

void ForgetRelations(GameServer& server, int accountId) {
    for (const int otherId : server.Kept.All<KeptRelations>()) {
        if (RelationOf(server, otherId, accountId) != NONE)
            Relation(server, otherId, accountId).SetAndTell(NONE);
    }
    server.Kept.Remove<KeptRelations>(accountId);
}

void AnswerForResidents(GameServer& server) {
    for (const int resident : Residents(server)) {
        const auto* const kept = server.Kept.Find<KeptRelations>(resident);
        if (!kept) continue;
        for (const auto& [id, other] : std::map(kept->Others)) {
            if (other.Relation == INCOMING_REQUESTS &&
                server.Calendar.Now() - other.Since > server.Rules.Residents().TimeToThink)
                Befriend({server, resident, id}, {server, id, resident});
        }
    }
}

}  // namespace zarn::server
