#include "client/meta/clans/ClanCallsService.h"

#include "client/data/clans/ClanRules.h"
#include "client/data/people/AccountsRepositories.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/clans/Clan.h"

namespace zarn::clans {

void ClanCallsService::Initialize() {
    m_messages->Subscribe<ClanCallCountNotification>(
        [this](ClanCallCountNotification& news) {
            m_configuration->CurrentCallCount = news.ClanCallCount;
            HVSafeInvoke([&] { ClanCallsCountChanged.Raise(news.ClanCallCount); });
        },
        Cts.Token());
}

Task<List<Ref<ClanIncomingCall>>> ClanCallsService::RequestClanCallsAsync(CancellationToken token) {
    const auto answer = co_await m_requests->Ask(New<ClanIncomingCallsListRequest>(), std::move(token));
    co_return answer->Calls;
}

Task<Ref<ClanParticipant>> ClanCallsService::ApproveClanCallAsync(int accountId, CancellationToken token) {
    const auto request = New<ClanApproveIncomingCallRequest>();
    request->AccountId = accountId;
    const auto answer = co_await m_requests->Ask(request, std::move(token));
    m_accounts->ResetCache(accountId);  // its profile names no clan yet
    co_return answer->Participant;
}

Task<> ClanCallsService::DeclineClanCallAsync(int accountId, CancellationToken token) {
    const auto request = New<ClanDeclineIncomingCallRequest>();
    request->AccountId = accountId;
    co_await m_requests->Ask(request, std::move(token));
}

}  // namespace zarn::clans
