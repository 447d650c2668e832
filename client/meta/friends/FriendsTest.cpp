/*
 * Checks that the client's relations and the game server's agree after each change, whichever side
 * made it. The updater's requests travel through test messages for the session's player, while the
 * other player acts through Ask directly. ExpectRelation compares both sides and then refills the
 * client's sources from the server, so a state that would not survive a new logon fails as well.
 * Run moves time on until a task is done.
 */
#include <gmock/gmock.h>

#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/testing/TestDialogs.h"
#include "client/meta/friends/FriendsDataUpdater.h"
#include "client/meta/testing/TestSessionScreen.h"
#include "client/net/testing/TestMessages.h"
#include "server/game/Relations.h"
#include "shared/protocol/friends/FriendMessages.h"

namespace zarn::friends {
namespace {

using namespace std::chrono_literals;
using enum FriendRelationEnum;

/// The client's relations and those of the server.
class FriendsTest : public SessionGuiTest {
 protected:
    FriendsTest() {
        Session.Missions->Maps.Clear();  // their pictures would be loaded
        LogOn();
        m_updater.Initialize();
    }
    // The destructor's body runs before any member is destroyed, so the updater is disposed while
    // its repository and messages still exist.
    ~FriendsTest() override { m_updater.Dispose(); }

    /// What the other is to the player, on both sides of the line; also after a new logon.
    void ExpectRelation(int otherId, FriendRelationEnum relation) {
        EXPECT_EQ(m_relations->GetAccountRelation(otherId), relation);
        EXPECT_EQ(server::RelationOf(m_game, m_ownId, otherId), relation);
        // The profile is rebuilt from the server's records, so the last check no longer depends on
        // what the updater had stored locally.
        Session.Profile->FriendsConfiguration = server::FriendsOf(m_game, m_ownId);
        Session.FillSources(App.Services);
        EXPECT_EQ(m_relations->GetAccountRelation(otherId), relation);
    }
    template <class T>
    T Run(const Task<T>& task) {
        // Waits at most ten times 0.1, then gives up, so a task that never ends fails the test
        // instead of hanging it.
        for (int i = 0; i < 10 && !task.IsDone(); ++i) Wait(0.1);
        if (!task.IsDone()) throw TimeoutException();
        return task.Result();
    }
    static int Ask(server::DirectPlayer& player, FriendsRequestTypeEnum what, int otherId) {
        const auto request = New<FriendRelationRequest>();
        request->AccountId = otherId;
        request->FriendsRequestType = what;
        // Emptied before each request, so the inbox does not keep what earlier steps delivered.
        player.Inbox.clear();
        return player.Ask(request)->Status;
    }

    server::GameServer& m_game = Session.MainServer.Game;
    const int m_ownId = Session.Player->AccountId;
    const std::shared_ptr<net::TestMessages> m_messages = std::make_shared<net::TestMessages>(Session.Player);
    const std::shared_ptr<TestDialogs> m_dialogs = std::make_shared<TestDialogs>();
    const std::shared_ptr<PersistentAccountRelationsRepository> m_relations =
        App.Services.Resolve<PersistentAccountRelationsRepository>();
    // Has to stay below the three pointers it is built from, because members are initialized in
    // the order of their declaration.
    FriendsDataUpdater m_updater{{m_relations, m_messages, m_dialogs}};
};

TEST_F(FriendsTest, WhoPlaysAloneFindsAFriend) {
    AccountsFindRepository search(m_messages);
    // The search is in lower case and the name found is "Isolde", so case must not matter.
    Run(search.FindAccountsAsync("isolde", {}));
    // Fatal, because the next line reads the first element.
    ASSERT_EQ(search.FoundIds().Count(), 1);
    const int isolde = search.FoundIds()[0];
    AccountsCacheRepository accounts(m_messages);
    accounts.Initialize();
    const Ref<PublicAccount> account = Run(accounts.GetAsync(isolde, {}));
    EXPECT_EQ(account->Name, "Isolde");

    Run(m_updater.AddFriendAsync(account, {}));
    ExpectRelation(isolde, OUTGOING_REQUESTS);
    // Nobody sends an acceptance here: the server answers for Isolde once its calendar has moved
    // on and the game has advanced.
    m_game.Calendar.MoveOn(10s);
    m_game.Advance();
    ExpectRelation(isolde, FRIENDS);
    Run(m_updater.RemoveFromFriendListAsync(account, {}));
    // Exactly one dialog in the whole test, the question before the removal; adding her showed
    // none.
    EXPECT_THAT(m_dialogs->Log, testing::ElementsAre(testing::HasSubstr("Isolde")));
    ExpectRelation(isolde, NONE);
}

TEST_F(FriendsTest, BothSidesAgreeWhateverHappens) {
    using enum FriendsRequestTypeEnum;
    const auto other = Session.MainServer.Enter();
    const int otherId = other->AccountId;
    const auto account = New<PublicAccount>(otherId);

    Ask(*other, ADD_TO_FRIENDS_LIST, m_ownId);
    ExpectRelation(otherId, INCOMING_REQUESTS);
    // Two crossing invitations make a friendship. ChangeRelation by itself stores
    // OUTGOING_REQUESTS, so FRIENDS also needs the server's word.
    Run(m_updater.AddFriendAsync(account, {}));  // instead of accepting
    ExpectRelation(otherId, FRIENDS);
    Ask(*other, ADD_TO_BLACK_LIST, m_ownId);
    // Being ignored by the other looks like having no relation at all.
    ExpectRelation(otherId, NONE);
    Run(m_updater.AddFriendAsync(account, {}));
    ExpectRelation(otherId, OUTGOING_REQUESTS);  // as if nothing was wrong
    // The other player lifts the ban and then turns the invitation down, after which neither side
    // may keep a trace of it.
    Ask(*other, REMOVE_FROM_BLACK_LIST, m_ownId);
    Ask(*other, REJECT_FRIENDS_REQUEST, m_ownId);
    ExpectRelation(otherId, NONE);
    Run(m_updater.AddToBlackListAsync(account, {}));
    ExpectRelation(otherId, IGNORE);
    // An invitation from an ignored player must not show, but the server remembers it.
    Ask(*other, ADD_TO_FRIENDS_LIST, m_ownId);
    ExpectRelation(otherId, IGNORE);
    Run(m_updater.RemoveFromBlackListAsync(account, {}));
    // Lifting the ban brings the remembered invitation to light. The updater's own result would be
    // NONE, so this too depends on the server's view.
    ExpectRelation(otherId, INCOMING_REQUESTS);
    // Not even the refused invitation to the player who ignored this one may have opened a dialog.
    EXPECT_THAT(m_dialogs->Log, testing::IsEmpty());
}

}  // namespace
}  // namespace zarn::friends
