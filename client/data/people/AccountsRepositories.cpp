/*
 * Fetches public accounts, online statuses and search results from the server. The first two are
 * caches with a time to live: the base class calls Download with a set of ids, and Download
 * returns an entry for each of them, made up where the server gave none. Their requests carry a
 * running number, by which Ask picks the matching answer. The search keeps no cache; it replaces
 * its list of found ids after a confirmed answer.
 */
#include "client/data/people/AccountsRepositories.h"

#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/text/StringUtils.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

constexpr Seconds kLifeOfAccounts = 5min, kLifeOfOnlineStatuses = 10s;
constexpr const char* kOthersAnswered = "Server sent invalid accounts set";

/// Several requests may be under way: each takes the answer that repeats its number.
template <class Reject, class Request, class Answer = Request::Answer>
Task<Ref<Answer>> Ask(net::IServerMessagesService& messages, Ref<Request> request, CancellationToken token) {
    // The number is captured by value, so the test of an answer does not need the request itself.
    // Answers with another number are left to those who wait for them.
    const auto answer = co_await messages.SendNotMandatoryAndReceiveAsync<Answer>(
        request, token,
        [number = request->RequestId](const Answer& answer) { return answer.RequestId == number; });
    // Turns a refusal into an exception of type Reject, which passes through Download to the
    // cache.
    MessageHelper::ThrowIfNotConfirmed<Reject>(*answer);
    co_return answer;
}

// The division and the faction info share one League object, so both agree. Each call builds new
// objects, so the two factions of a dummy do not share theirs.
Ref<AccountFactionInfo> Unranked() {
    const Ref<Division> division = New<Division>();
    division->League = New<League>();
    return New<AccountFactionInfo>(0, division->League, division);
}

}  // namespace

AccountsCacheRepository::AccountsCacheRepository(std::shared_ptr<net::IServerMessagesService> messages)
    : HVEntitiesCacheWithTimeToLive(
          [this](Set<int> ids, CancellationToken token) {
              // The base is built before m_messages, so the lambda holds just the pointer to this
              // and reads the member when a download runs.
              return Download(std::move(ids), std::move(token));
          },
          kLifeOfAccounts, kLifeOfAccounts, nullptr, &CreateAccountDummy),
      IAsyncDataSource({.OnPostReset = [this] { CleanUp(); }}),
      m_messages(std::move(messages)) {}

// Nothing is loaded in advance, so the repository is ready at once; accounts are fetched when
// asked for.
void AccountsCacheRepository::Initialize() {
    HVEntitiesCacheWithTimeToLive::Initialize();
    SetDataReady();
}

// The ids are taken by value because they are needed again after the wait, when the caller's set
// may be gone.
auto AccountsCacheRepository::Download(Set<int> ids, CancellationToken token) -> Task<Entities> {
    const auto request = New<GetPublicAccountsRequest>();
    request->RequestId = m_lastRequestId++;
    request->PublicAccountIds.Clear();
    for (const int id : ids) request->PublicAccountIds.Add(id);
    const auto answer = co_await Ask<HVGetPublicAccountsException>(*m_messages, request, token);

    Entities accounts{Present};
    Set<int> answered{Present};
    for (const Ref<PublicAccount>& account : answer->Accounts) {
        accounts.Add(account->Id, account);
        answered.Add(account->Id);
    }
    // The set of answered ids holds what the server sent and no dummies, so a gap still shows in
    // this comparison.
    HVEntitiesCacheUtils::CompareIds(ids, answered, kOthersAnswered);
    // The chat asks twice a second for all whom it has met: who has deleted his account has to wait, too.
    for (const int id : ids) {
        // If 1 and 99 were asked for and only 1 came back, 99 gets a dummy, and the result has an
        // entry for both.
        if (!answered.Contains(id)) accounts.Add(id, CreateAccountDummy(id));
    }
    co_return accounts;
}

// The id is part of the name, such as AccountDummy_99, which keeps dummies apart on the screen and
// in logs.
Ref<PublicAccount> AccountsCacheRepository::CreateAccountDummy(int id) {
    const auto account = New<PublicAccount>(id);
    account->Name = fmt::format("AccountDummy_{}", id);
    account->AccountLightFactionInfo = Unranked();
    account->AccountDarkFactionInfo = Unranked();
    // Both factions get an empty list, so a lookup by faction finds an entry without statistics.
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK})
        account->ModeStatisticsByFaction.Add(faction, List<Ref<ModeStatistic>>(Present));
    return account;
}

AccountsOnlineStatusesRepository::AccountsOnlineStatusesRepository(
    std::shared_ptr<net::IServerMessagesService> messages)
    : HVEntitiesCacheWithTimeToLive(
          [this](Set<int> ids, CancellationToken token) {
              return Download(std::move(ids), std::move(token));
          },
          kLifeOfOnlineStatuses, kLifeOfOnlineStatuses),
      IAsyncDataSource({.OnPostReset = [this] { CleanUp(); }}),
      m_messages(std::move(messages)) {}

void AccountsOnlineStatusesRepository::Initialize() {
    HVEntitiesCacheWithTimeToLive::Initialize();
    SetDataReady();
}

// Works like the download of accounts, with a count of request numbers of its own; the type of the
// answer keeps the two apart.
auto AccountsOnlineStatusesRepository::Download(Set<int> ids, CancellationToken token) -> Task<Entities> {
    const auto request = New<AccountsOnlineRequest>();
    request->RequestId = m_lastRequestId++;
    request->Accounts = ids;
    const auto answer = co_await Ask<HVAccountsOnlineException>(*m_messages, request, token);

    Entities statuses{Present};
    Set<int> answered{Present};
    for (const auto& [id, status] : answer->OnlineFriendsAccounts) {
        statuses.Add(id, status);
        answered.Add(id);
    }
    HVEntitiesCacheUtils::CompareIds(ids, answered, kOthersAnswered);
    // Lists ask twice a second: whom the server leaves out has to wait like the others.
    for (const int id : ids) {
        // NONE differs from OFFLINE: it marks an account of which the server said nothing.
        if (!answered.Contains(id)) statuses.Add(id, OnlineFriendsEnum::NONE);
    }
    co_return statuses;
}

Task<> AccountsFindRepository::FindAccountsAsync(std::string filter, CancellationToken token) {
    // The trimmed text serves for this test alone; the filter is sent as it was typed.
    if (Trim(filter).empty()) co_return m_foundIds.Clear();
    const auto answer = co_await m_messages->Ask(New<FindAccountsRequest>(filter), std::move(token));
    // Throws before the list is cleared, which is why a refused search keeps the earlier results.
    MessageHelper::ThrowIfNotConfirmed<HVFindAccountsException>(*answer);
    if (!answer->Accounts) HVLogger::Error("Found friends list is null!");
    // Cleared after the wait, so observers do not see an empty list while the search is under way.
    m_foundIds.Clear();
    for (const int id : answer->Accounts) m_foundIds.Add(id);
}

}  // namespace zarn
