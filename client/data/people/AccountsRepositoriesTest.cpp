/*
 * Runs both caches against a test server whose handlers count the requests in m_asked. The tests
 * show when a request is sent and when the cache answers: for lists, unknown ids, answers out of
 * order, expired statuses and refusals. Handlers build their answers with AnswerTo, which repeats
 * the request number that the repositories wait for. RunToEnd drives a task to its result, while
 * RunFrame and RunUntil let time pass without one.
 */
#include "client/data/people/AccountsRepositories.h"

#include <gmock/gmock.h>

#include "client/connector/testing/TestSession.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/friends/AccountLookupMessages.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

using testing::ElementsAre;

// An id for which the handlers give no entry, so the repositories have to fill it in.
constexpr int kUnknown = 99;

// An answer without the number of its request would not be accepted by the one who waits for it.
template <class Request>
Ref<typename Request::Answer> AnswerTo(const Request& request) {
    const auto answer = New<typename Request::Answer>();
    answer->RequestId = request.RequestId;
    return answer;
}

Ref<Message> Describe(const GetPublicAccountsRequest& request) {
    const auto answer = AnswerTo(request);
    for (const int id : request.PublicAccountIds)
        answer->Accounts.Add(New<PublicAccount>(id))->Name = fmt::format("Player {}", id);
    return answer;
}

class AccountsRepositoriesTest : public testing::Test, protected net::TestSession {
 protected:
    // Initialized by hand, as no container does it here; the caches start empty for each test.
    AccountsRepositoriesTest() {
        m_accounts.Initialize();
        m_statuses.Initialize();
    }

    AccountsCacheRepository m_accounts{Messages};
    AccountsOnlineStatusesRepository m_statuses{Messages};
    std::atomic<int> m_asked = 0;
};

TEST_F(AccountsRepositoriesTest, AListIsOneRequest) {
    Server.Answer<GetPublicAccountsRequest>([this](GetPublicAccountsRequest& request) {
        ++m_asked;
        return Describe(request);
    });
    // Not awaited yet when the list is asked for, so id 2 is wanted twice at the same time and
    // must still go out in a single request.
    const auto one = m_accounts.GetAsync(2, {});
    const auto list = RunToEnd(m_accounts.GetManyAsync({1, 2}, {}));
    EXPECT_EQ(m_asked, 1);
    EXPECT_EQ(RunToEnd(one)->Name, "Player 2");
    ASSERT_EQ(list.Count(), 2);
    // The result is looked up by id, not by position: list[1] is account 1.
    EXPECT_EQ(list[1]->Name, "Player 1");

    RunToEnd(m_accounts.GetAsync(1, {}));
    EXPECT_EQ(m_asked, 1);
    // Account 1 came with the list, so the call above sent nothing. Once its entry is dropped, the
    // next call has to ask, and the count goes to 2.
    m_accounts.ResetCache(1);
    RunToEnd(m_accounts.GetAsync(1, {}));
    EXPECT_EQ(m_asked, 2);
}

TEST_F(AccountsRepositoriesTest, WhoHasDeletedHisAccountIsNotAskedForAgainAndAgain) {
    Server.Answer<GetPublicAccountsRequest>([this](GetPublicAccountsRequest& request) {
        ++m_asked;
        // Taken out of the request before Describe reads it, so the answer lacks this account as
        // if the server did not know it.
        request.PublicAccountIds.Remove(kUnknown);
        return Describe(request);
    });
    // The dummy from the first round serves the other two, which leaves the count at 1.
    for (int i = 0; i < 3; ++i) {
        const auto accounts = RunToEnd(m_accounts.GetManyAsync({1, kUnknown}, {}));
        ASSERT_EQ(accounts.Count(), 2);
        EXPECT_EQ(accounts[kUnknown]->Name, fmt::format("AccountDummy_{}", kUnknown));
    }
    EXPECT_EQ(m_asked, 1);
}

TEST_F(AccountsRepositoriesTest, AnswersThatComeInAnotherOrderReachTheirRequests) {
    Server.Answer<GetPublicAccountsRequest>(
        [this, first = Ref<GetPublicAccountsRequest>()](GetPublicAccountsRequest& request) mutable {
            // The first request is kept and gets an empty reference, so no answer yet. The second
            // one triggers both answers, its own ahead of the first.
            if (++m_asked == 1) {
                first = &request;
                return Ref<Message>();
            }
            Server.Send(Describe(request));
            return Describe(*first);
        });
    const auto first = m_accounts.GetAsync(1, {});
    // Waits until the first request has reached the server; otherwise both ids might go out
    // together and there would be no order to swap.
    ASSERT_TRUE(RunUntil([this] { return m_asked == 1; }));
    EXPECT_EQ(RunToEnd(m_accounts.GetAsync(2, {}))->Name, "Player 2");
    EXPECT_EQ(RunToEnd(first)->Name, "Player 1");
}

TEST_F(AccountsRepositoriesTest, WhoIsOnlineIsAskedAgainAfterTenSeconds) {
    Server.Answer<AccountsOnlineRequest>([this](AccountsOnlineRequest& request) {
        const auto answer = AnswerTo(request);
        // The first answer says ONLINE and later ones OFFLINE, so the status itself tells whether
        // it came from the cache.
        answer->OnlineFriendsAccounts = {
            {1, ++m_asked == 1 ? OnlineFriendsEnum::ONLINE : OnlineFriendsEnum::OFFLINE}};
        return answer;
    });
    const auto statuses = [this] {
        const auto answer = RunToEnd(m_statuses.GetManyAsync({1, kUnknown}, {}));
        return std::vector{answer[1], answer[kUnknown]};
    };
    EXPECT_THAT(statuses(), ElementsAre(OnlineFriendsEnum::ONLINE, OnlineFriendsEnum::NONE));
    // The test counts on 90 frames staying within the ten seconds and on 15 more going past them.
    // The read in between must not prolong the life of the entry.
    for (int i = 0; i < 90; ++i) RunFrame();
    EXPECT_THAT(statuses(), ElementsAre(OnlineFriendsEnum::ONLINE, OnlineFriendsEnum::NONE));
    EXPECT_EQ(m_asked, 1);
    for (int i = 0; i < 15; ++i) RunFrame();
    EXPECT_THAT(statuses(), ElementsAre(OnlineFriendsEnum::OFFLINE, OnlineFriendsEnum::NONE));
}

TEST_F(AccountsRepositoriesTest, ARefusalReachesWhoAskedAndTheNextRequestIsSentAnew) {
    Server.Answer<AccountsOnlineRequest>([this](AccountsOnlineRequest& request) {
        const auto answer = AnswerTo(request);
        answer->OnlineFriendsAccounts = {{1, OnlineFriendsEnum::ONLINE}};
        // Only the first answer is a refusal; the entry it carries must not be used.
        answer->Status = ++m_asked == 1 ? ConfirmationMessage::STATUS_EXCEPTION : 0;
        return answer;
    });
    EXPECT_THROW(RunToEnd(m_statuses.GetAsync(1, {})), HVAccountsOnlineException);
    // Succeeds because the failure was not kept in the cache: the same id is asked for again at
    // once, without waiting for the ten seconds.
    EXPECT_EQ(RunToEnd(m_statuses.GetAsync(1, {})), OnlineFriendsEnum::ONLINE);
    EXPECT_THAT(Connector->Log, testing::IsEmpty());
}

}  // namespace
}  // namespace zarn
