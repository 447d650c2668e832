#pragma once
#include "client/meta/clans/ClanRequests.h"
#include "platform/injection/Lifecycle.h"
#include "shared/protocol/clans/ClanCalls.h"

namespace zarn {
class AccountsCacheRepository;
class PersistentClanConfigurationModel;
struct ClanParticipant;
}  // namespace zarn

namespace zarn::clans {

/// For the leader: who wants to join the player's clan. A refusal throws ServerNotConfirmedException.
class ClanCallsService final : public IInitializable, public DisposableWithCts {
 public:
    ClanCallsService(std::shared_ptr<ClanRequests> requests,
                     std::shared_ptr<net::IServerMessagesService> messages,
                     std::shared_ptr<AccountsCacheRepository> accounts,
                     std::shared_ptr<PersistentClanConfigurationModel> configuration)
        : m_requests(std::move(requests)),
          m_messages(std::move(messages)),
          m_accounts(std::move(accounts)),
          m_configuration(std::move(configuration)) {}
    /// From then on CurrentCallCount is what the server says.
    void Initialize() override;

    /// The server has told a new count of calls.
    Event<int> ClanCallsCountChanged;

    Task<List<Ref<ClanIncomingCall>>> RequestClanCallsAsync(CancellationToken token);
    /// Gives the new member.
    Task<Ref<ClanParticipant>> ApproveClanCallAsync(int accountId, CancellationToken token);
    Task<> DeclineClanCallAsync(int accountId, CancellationToken token);

 private:
    const std::shared_ptr<ClanRequests> m_requests;
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<AccountsCacheRepository> m_accounts;
    const std::shared_ptr<PersistentClanConfigurationModel> m_configuration;
};

}  // namespace zarn::clans
