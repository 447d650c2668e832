#pragma once
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Container.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::net {

/// What the login learned of the battle hosts; it is kept while the application runs.
struct PersistentPingHostsModel {
    static constexpr std::chrono::milliseconds PingTimeout{ClientConfigurationStatic::PING_HOST_TIMEOUT};

    List<Text> BattleHosts;
    Ref<PingHost> LoginPing;
    bool IsLastPingWasSuccess = false;

    void Reset() { *this = {}; }
};

/// A ping on its way; it begins when it is made.
class IClientPing {
 public:
    virtual ~IClientPing() = default;
    virtual bool IsDone() const = 0;
    virtual int TimeInMs() const = 0;
};
class IClientPingFactory {
 public:
    virtual ~IClientPingFactory() = default;
    virtual std::unique_ptr<IClientPing> CreatePingImpl(const std::string& host) = 0;
};

/// Pings with the device's own means.
class ClientPingFactory : public IClientPingFactory {
 public:
    using Interfaces = Types<IClientPingFactory>;
    std::unique_ptr<IClientPing> CreatePingImpl(const std::string& host) override;
};

class IPingHostsRepository {
 public:
    virtual ~IPingHostsRepository() = default;
    /// Measures how far away the battle hosts are and tells the main server, unless that has been done. Says
    /// whether any of them answered.
    virtual Task<bool> CheckPingsAsync() = 0;
};

class PingHostsRepository : public IPingHostsRepository, public DisposableWithCts {
 public:
    using Interfaces = Types<IPingHostsRepository>;
    static constexpr int DEFAULT_UNAVAILABLE_SERVER_PING = -1;

    PingHostsRepository(std::shared_ptr<IServerMessagesService> messages,
                        std::shared_ptr<PersistentPingHostsModel> pingHostsModel,
                        std::shared_ptr<IClientPingFactory> clientPingFactory)
        : m_messages(std::move(messages)),
          m_model(std::move(pingHostsModel)),
          m_pings(std::move(clientPingFactory)) {}

    Task<bool> CheckPingsAsync() override;

 private:
    Task<bool> PingAll(CancellationToken token);
    Task<std::vector<Ref<PingHost>>> TryPingHostsAsync(CancellationToken token);
    Task<Ref<PingHost>> PingHostAsync(std::string host, CancellationToken token);

    std::shared_ptr<IServerMessagesService> m_messages;
    std::shared_ptr<PersistentPingHostsModel> m_model;
    std::shared_ptr<IClientPingFactory> m_pings;
};

}  // namespace zarn::net
