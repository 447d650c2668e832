/*
 * Checks the updater against a test server: what a confirmed request stores, what a refusal stores
 * and shows, and how the server's notifications change the repository. The fixture initializes the
 * updater before each test body, so its subscriptions are in place when news is sent. Operations
 * are run to their end before the checks, while news is awaited with RunUntil. Dialogs are
 * compared as lines in the connector's log.
 */
#include "client/meta/friends/FriendsDataUpdater.h"

#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/connector/testing/TestSession.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/device/Preferences.h"
#include "platform/testing/TestFolder.h"
#include "shared/protocol/account/PublicAccount.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/friends/NewFriendsUpdateEvent.h"

namespace zarn::friends {
namespace {

using enum FriendRelationEnum;
using Answer = FriendRelationsAnswer;
using Ids = LocalizationStringIds;

// These two build the lines expected in the connector's log. For a header whose value is 12, this
// one gives "dialog 12", and Error with the number 3 gives "error 12 FRIENDS 3".
std::string Message(Ids header) { return fmt::format("dialog {}", static_cast<int>(header)); }
std::string Error(Ids header, int number) {
    return fmt::format("error {} FRIENDS {}", static_cast<int>(header), number);
}

class FriendsDataUpdaterTest : public testing::Test, protected net::TestSession {
 protected:
    FriendsDataUpdaterTest() { m_updater.Initialize(); }

    // Called once for each case, so the newest answer has to replace the one before. The status is
    // captured by value because the handler is used after this call has returned.
    void Refuse(int status) {
        Server.Answer<FriendRelationRequest>(
            [status](FriendRelationRequest&) { return New<Answer>(status); });
    }

    // The order of the members matters: the preferences need the folder's path, and the updater at
    // the end needs the relations.
    const TestFolder m_folder;
    Preferences m_preferences{m_folder.Path / "preferences"};
    const std::shared_ptr<PersistentAccountRelationsRepository> m_relations =
        std::make_shared<PersistentAccountRelationsRepository>(
            std::make_shared<NewFriendRequestsRepository>(std::make_shared<ClientPrefs>()),
            std::make_shared<UserConfigurationDataSource>());
    // The connector is passed as the dialog service, which is why the dialogs can be read from its
    // log.
    FriendsDataUpdater m_updater{{m_relations, Messages, Connector}};
    const Ref<PublicAccount> m_other = New<PublicAccount>(7);
};

TEST_F(FriendsDataUpdaterTest, WhatTheServerConfirmsIsTheNewRelation) {
    using enum FriendsRequestTypeEnum;
    // The handler writes this and the test reads it; being atomic, it stays valid even if the two
    // run on different threads.
    std::atomic<int> asked = -1;
    Server.Answer<FriendRelationRequest>([&asked](FriendRelationRequest& request) {
        asked = static_cast<int>(request.FriendsRequestType);
        // Status 0 confirms. A request about any account but 7 gets an error, so a wrong id shows
        // up as a wrong relation below.
        return New<Answer>(request.AccountId == 7 ? 0 : int{Answer::STATUS_ERROR});
    });
    using Change = Task<> (FriendsDataUpdater::*)(Ref<PublicAccount>, CancellationToken);
    // Pointers to members let one loop drive operations of the same signature.
    // RemoveFromFriendListAsync, which waits for a question first, is not among them.
    const struct {
        Change Operation;
        FriendsRequestTypeEnum Request;
        FriendRelationEnum Result;
    } cases[] = {{&FriendsDataUpdater::AddFriendAsync, ADD_TO_FRIENDS_LIST, OUTGOING_REQUESTS},
                 {&FriendsDataUpdater::AcceptFriendsRequestAsync, ACCEPT_FRIENDS_REQUEST, FRIENDS},
                 {&FriendsDataUpdater::DeclineFriendsRequestAsync, REJECT_FRIENDS_REQUEST, NONE},
                 {&FriendsDataUpdater::AddToBlackListAsync, ADD_TO_BLACK_LIST, IGNORE},
                 {&FriendsDataUpdater::RemoveFromBlackListAsync, REMOVE_FROM_BLACK_LIST, NONE}};
    // The cases share one repository, and each starts from the result of the one before. Both that
    // end in NONE follow a different relation, FRIENDS and IGNORE, so they prove a real change;
    // another order could lose that.
    for (const auto& one : cases) {
        RunToEnd((m_updater.*one.Operation)(m_other, {}));
        EXPECT_EQ(asked, static_cast<int>(one.Request));
        EXPECT_EQ(m_relations->GetAccountRelation(7), one.Result) << one.Request;
    }
}

TEST_F(FriendsDataUpdaterTest, ARefusalIsExplainedExceptWhereItWouldGiveAwayThatOneIsIgnored) {
    // An empty list of dialogs means that the player must be told nothing. The last status has no
    // entry of its own in the updater and therefore brings the general error with number 3.
    const struct {
        int Status;
        FriendRelationEnum Relation;
        std::vector<std::string> Dialogs;
    } cases[] = {{Answer::STATUS_CONTAINS_IN_BLACK_LIST, OUTGOING_REQUESTS, {}},
                 {Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL,
                  NONE,
                  {Message(Ids::CANT_SEND_FRIEND_INVITATION_TO_THIS_PLAYER)}},
                 {Answer::STATUS_FRIENDS_LIST_FULL, FRIENDS, {Message(Ids::YOUR_FRIENDS_LIST_IS_FULL)}},
                 {Answer::STATUS_PLAYER_NOT_FOUND_IN_FRIENDS_LIST,
                  FRIENDS,
                  {Error(Ids::FAILED_TO_REMOVE_FRIEND_FROM_LIST, 1)}},
                 {Answer::STATUS_ADD_FRIENDS_REJECT,
                  FRIENDS,
                  {Error(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, 3)}}};
    for (const auto& one : cases) {
        // Starting from FRIENDS makes all outcomes distinct: untouched stays FRIENDS, a full list
        // at the other side gives NONE, and the hidden refusal gives OUTGOING_REQUESTS.
        m_relations->SetAccountRelation(FRIENDS, 7);
        // Without this, the dialogs of earlier cases would be compared too.
        Connector->Log.clear();
        Refuse(one.Status);
        RunToEnd(m_updater.AddFriendAsync(m_other, {}));
        EXPECT_EQ(m_relations->GetAccountRelation(7), one.Relation) << one.Status;
        EXPECT_EQ(Connector->Log, one.Dialogs);
    }
}

TEST_F(FriendsDataUpdaterTest, TheServersNewsChangeTheRelations) {
    m_relations->SetAccountRelation(FRIENDS, 1);
    Server.Send(New<NewFriendsUpdateEvent>(Map<FriendRelationEnum, int>{{INCOMING_REQUESTS, 7}, {NONE, 1}}));
    // Both pairs are applied by one call of the handler, so it is enough to wait for account 7
    // before looking at account 1.
    ASSERT_TRUE(RunUntil([this] { return m_relations->GetAccountRelation(7) == INCOMING_REQUESTS; }));
    EXPECT_EQ(m_relations->GetAccountRelation(1), NONE);

    const auto all = New<FriendsConfiguration>();
    all->RelationFriendLists = {{IGNORE, {3}}};
    Server.Send(New<AllFriendsInfoNotification>(all));
    ASSERT_TRUE(RunUntil([this] { return m_relations->GetAccountRelation(3) == IGNORE; }));
    // Account 7 is not in the full list, so its earlier request must be gone and not merged with
    // the new state.
    EXPECT_EQ(m_relations->GetAccountRelation(7), NONE);
}

}  // namespace
}  // namespace zarn::friends
