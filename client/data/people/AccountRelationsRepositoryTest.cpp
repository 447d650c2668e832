/*
 * Checks the relations and the unread requests through a whole test app, with logons that carry a
 * chosen configuration. One test follows an account from list to list and the events told on the
 * way; the other follows what is remembered in the preferences over several logons. The steps
 * within a test build on each other, so their order matters.
 */
#include "client/data/people/AccountRelationsRepository.h"

#include <gmock/gmock.h>

#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AccountRelationsRepositoryTest : public testing::Test {
 protected:
    using enum FriendRelationEnum;

    void LogOn(PersistentAccountRelationsRepository::Relations relations) {
        m_app.Profile->FriendsConfiguration->RelationFriendLists = std::move(relations);
        m_app.LogOn();
    }
    std::string Remembered() const { return m_app.Services.Resolve<ClientPrefs>()->GetKey(kKey); }

    static constexpr PrefKeysS kKey = PrefKeysS::FriendsReadRequestsIds;
    TestLog m_log;
    TestAppWithData m_app;
    // Bound once and used across several logons, which works because the collections are emptied
    // and refilled, not replaced.
    PersistentAccountRelationsRepository& m_relations = m_app.Get<PersistentAccountRelationsRepository>();
    ReactiveCollection<int>& m_new = m_app.Get<NewFriendRequestsRepository>().NewIncomingRequestsIds();
};

TEST_F(AccountRelationsRepositoryTest, AnAccountStandsInOneListAndEveryChangeIsTold) {
    m_app.Profile->FriendsConfiguration->FriendsListLimit = 50;
    // Account 1 is on two lists; FRIENDS comes first in m_lists and wins.
    LogOn({{FRIENDS, {1}}, {IGNORE, {2, 1}}});  // the server names no others
    EXPECT_EQ(m_relations.FriendsListLimit(), 50);
    EXPECT_EQ(m_relations.GetAccountRelation(1), FRIENDS);
    EXPECT_EQ(m_relations.GetAccountRelation(3), NONE);

    std::vector<AccountRelationChangeEvent> told;
    // Subscribed ahead of the listener, so the test shows that a throwing handler does not keep
    // the event from the next one.
    const Subscription failing = m_relations.OnAccountRelationChanged.Subscribe(
        [](const AccountRelationChangeEvent&) { throw Exception("a handler's own trouble"); });
    const Subscription listening = m_relations.OnAccountRelationChanged.Subscribe(
        [&](const AccountRelationChangeEvent& change) { told.push_back(change); });
    m_relations.SetAccountRelation(INCOMING_REQUESTS, 3);
    // Account 3 moves from the requests to the friends, and NONE takes 1 off both its lists. The
    // expected events rely on the map giving FRIENDS before NONE.
    m_relations.SetAccountsRelation({{FRIENDS, {3}}, {NONE, {1}}});
    EXPECT_THAT(told, ElementsAre(AccountRelationChangeEvent{NONE, INCOMING_REQUESTS, 3},
                                  AccountRelationChangeEvent{INCOMING_REQUESTS, FRIENDS, 3},
                                  AccountRelationChangeEvent{FRIENDS, NONE, 1}));
    EXPECT_THAT(m_relations.AllFriendsIds().Items(), ElementsAre(3));
    EXPECT_THAT(m_relations.IncomingRequestsIds().Items(), IsEmpty());
    EXPECT_THAT(m_relations.BlackListIds().Items(), ElementsAre(2));
}

TEST_F(AccountRelationsRepositoryTest, RequestsAreNewUntilThePlayerHasSeenThem) {
    m_app.Get<ClientPrefs>().SetKey(kKey, "12,34");
    LogOn({{INCOMING_REQUESTS, {34, 56}}});
    EXPECT_THAT(m_new.Items(), ElementsAre(56));
    m_app.Get<NewFriendRequestsRepository>().ReadAll();
    EXPECT_THAT(m_new.Items(), IsEmpty());
    // 12 is gone because it was no longer incoming; 56 follows 34 as it was read later.
    EXPECT_EQ(Remembered(), "34,56");

    // 77 is unread and so stays out of the stored text, while 34 leaves it on becoming a friend.
    // That leaves "56".
    m_relations.SetAccountRelation(INCOMING_REQUESTS, 77);
    m_relations.SetAccountRelation(FRIENDS, 34);
    EXPECT_EQ(Remembered(), "56");
    LogOn({{INCOMING_REQUESTS, {56, 77}}});
    EXPECT_THAT(m_new.Items(), ElementsAre(77));

    // What is damaged is forgotten.
    m_app.Get<ClientPrefs>().SetKey(kKey, "56,,77");
    // The empty piece between the commas cannot be parsed. Nothing is shown as new, yet the
    // relations still become ready.
    m_app.LogOn();
    EXPECT_THAT(m_new.Items(), IsEmpty());
    EXPECT_TRUE(m_relations.IsReady());
    // The failed load has stored an empty list, so now both requests count as unseen.
    m_app.LogOn();
    EXPECT_THAT(m_new.Items(), ElementsAre(56, 77));
}

}  // namespace
}  // namespace zarn
