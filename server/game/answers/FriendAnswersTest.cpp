#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/game/Relations.h"
#include "server/game/Residents.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/friends/AccountLookupMessages.h"
#include "shared/protocol/friends/FriendMessages.h"
#include "shared/protocol/friends/NewFriendsUpdateEvent.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;
using enum FriendRelationEnum;
using enum FriendsRequestTypeEnum;
using Answer = FriendRelationsAnswer;
using testing::ElementsAre;
using Client = std::shared_ptr<DirectPlayer>;

class FriendAnswersTest : public testing::Test {
 protected:
    static int Ask(const Client& player, FriendsRequestTypeEnum what, int otherId) {
        const auto request = New<FriendRelationRequest>();
        request->AccountId = otherId;
        request->FriendsRequestType = what;
        return player->Ask(request)->Status;
    }
    /// What the client is told of one other account, behind the answer or unasked.
    static std::optional<FriendRelationEnum> News(const Client& player) {
        const auto news = player->Next<NewFriendsUpdateEvent>();
        return news ? std::optional(news->AccountMap.Data()->first) : std::nullopt;
    }
    /// What each is to the other.
    std::pair<FriendRelationEnum, FriendRelationEnum> Both() {
        return {RelationOf(m_server.Game, m_anna->AccountId, m_ben->AccountId),
                RelationOf(m_server.Game, m_ben->AccountId, m_anna->AccountId)};
    }
    static std::pair<FriendRelationEnum, FriendRelationEnum> Are(FriendRelationEnum annas,
                                                                 FriendRelationEnum bens) {
        return {annas, bens};
    }

    TestLog m_log;
    TestServer m_server;
    const Client m_anna = m_server.Enter(), m_ben = m_server.Enter();
    const int m_annasId = m_anna->AccountId, m_bensId = m_ben->AccountId;
};

TEST_F(FriendAnswersTest, AFriendshipBeginsAndEndsOnBothSides) {
    EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, m_bensId), 0);
    EXPECT_EQ(News(m_ben), INCOMING_REQUESTS);
    EXPECT_EQ(Both(), Are(OUTGOING_REQUESTS, INCOMING_REQUESTS));
    EXPECT_EQ(Ask(m_anna, ACCEPT_FRIENDS_REQUEST, m_bensId), Answer::STATUS_ERROR);
    EXPECT_EQ(Ask(m_ben, ACCEPT_FRIENDS_REQUEST, m_annasId), 0);
    EXPECT_EQ(News(m_anna), FRIENDS);
    EXPECT_EQ(Both(), Are(FRIENDS, FRIENDS));
    EXPECT_THAT(FriendsOf(m_server.Game, m_bensId)->RelationFriendLists[FRIENDS], ElementsAre(m_annasId));

    EXPECT_EQ(Ask(m_ben, REMOVE_FROM_FRIENDS, m_annasId), 0);
    EXPECT_EQ(News(m_anna), NONE);
    EXPECT_EQ(Ask(m_anna, REMOVE_FROM_FRIENDS, m_bensId), 0) << "both wanted it";
    EXPECT_EQ(Both(), Are(NONE, NONE));
    for (const int stranger : {m_bensId, 9999}) EXPECT_EQ(Ask(m_ben, ADD_TO_FRIENDS_LIST, stranger), 1);
}

TEST_F(FriendAnswersTest, WhoeverAsksTheOneWhoHasAskedBecomesAFriend) {
    Ask(m_anna, ADD_TO_FRIENDS_LIST, m_bensId);
    m_ben->Inbox.clear();
    EXPECT_EQ(Ask(m_ben, ADD_TO_FRIENDS_LIST, m_annasId), 0);
    EXPECT_EQ(News(m_ben), FRIENDS) << "its client believes that it has only asked";
    EXPECT_EQ(News(m_anna), FRIENDS);
    EXPECT_EQ(Both(), Are(FRIENDS, FRIENDS));
}

TEST_F(FriendAnswersTest, WhoIsIgnoredDoesNotLearnIt) {
    EXPECT_EQ(Ask(m_ben, ADD_TO_BLACK_LIST, m_annasId), 0);
    EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, m_bensId), Answer::STATUS_CONTAINS_IN_BLACK_LIST);
    EXPECT_EQ(News(m_ben), std::nullopt);
    EXPECT_EQ(Both(), Are(OUTGOING_REQUESTS, IGNORE));
    EXPECT_EQ(Ask(m_ben, REMOVE_FROM_BLACK_LIST, m_annasId), 0);
    EXPECT_EQ(News(m_ben), INCOMING_REQUESTS);

    Ask(m_ben, ACCEPT_FRIENDS_REQUEST, m_annasId);
    m_anna->Inbox.clear();
    Ask(m_ben, ADD_TO_BLACK_LIST, m_annasId);
    EXPECT_EQ(News(m_anna), NONE);
    EXPECT_EQ(Both(), Are(NONE, IGNORE));
}

TEST_F(FriendAnswersTest, ADayHasRoomForSoManyRequests) {
    int sent = 0, status = 0;
    std::vector<Client> others;
    while (status == 0 && sent < 100) {
        others.push_back(m_server.Enter());
        status = Ask(m_anna, ADD_TO_FRIENDS_LIST, others.back()->AccountId);
        if (status == 0) ++sent;
    }
    EXPECT_EQ(sent, 20);
    EXPECT_EQ(status, Answer::STATUS_COUNT_LIMIT_OUTGOING_REQUEST);
    m_server.Game.Calendar.MoveOn(24h);
    EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, others.back()->AccountId), 0);
}

TEST_F(FriendAnswersTest, ARequestToWhomeverHasNoRoomLeftDoesNotCount) {
    GameServer& game = m_server.Game;
    game.Step([&] {
        for (int i = 0; i < 50; ++i) {
            const int id = game.Accounts.Register().Id;
            ChangeRelation(game, id, m_bensId, ADD_TO_FRIENDS_LIST);
            ChangeRelation(game, m_bensId, id, ACCEPT_FRIENDS_REQUEST);
        }
    });
    for (int i = 0; i < 25; ++i)
        EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, m_bensId), Answer::STATUS_ACCEPT_ACCOUNT_LIST_FULL);
    EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, m_server.Enter()->AccountId), 0);
}

TEST_F(FriendAnswersTest, ResidentsAreFoundByNameAndAcceptRequests) {
    const auto found = m_anna->Ask(New<FindAccountsRequest>("SOLD"))->Accounts;
    ASSERT_EQ(found.Count(), 1);
    const int isolde = found[0];
    const auto request = New<GetPublicAccountsRequest>();
    request->RequestId = 5;
    request->PublicAccountIds = {isolde, 9999, isolde};
    const auto described = m_anna->Ask(request);
    EXPECT_EQ(described->RequestId, 5);
    ASSERT_EQ(described->Accounts.Count(), 1);
    EXPECT_EQ(described->Accounts[0]->Name, "Isolde");
    EXPECT_GT(described->Accounts[0]->AccountLightFactionInfo->Division->Number, 1);

    const auto online = New<AccountsOnlineRequest>();
    online->Accounts = {isolde, m_bensId, 9999};
    const auto statuses = m_anna->Ask(online)->OnlineFriendsAccounts;
    EXPECT_EQ(statuses[isolde], OnlineFriendsEnum::ONLINE);
    EXPECT_EQ(statuses[9999], OnlineFriendsEnum::OFFLINE);

    EXPECT_EQ(Ask(m_anna, ADD_TO_FRIENDS_LIST, isolde), 0);
    m_server.Game.Advance();
    EXPECT_EQ(News(m_anna), std::nullopt);
    m_server.Game.Calendar.MoveOn(10s);
    m_server.Game.Advance();
    EXPECT_EQ(News(m_anna), FRIENDS);
    EXPECT_EQ(m_anna->Ask(New<FindAccountsRequest>(""))->Accounts.Count(), 0);
}

}  // namespace
}  // namespace zarn::server
