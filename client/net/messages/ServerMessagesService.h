/*
 * Declares the service through which client code sends messages to the server and waits for
 * answers. Sending and receiving come in a mandatory and a not mandatory form, which the private
 * methods tell apart by Kind. Only the mandatory calls take Options, from which BlockUI makes its
 * block. The connector is reached through a holder, since it belongs to a scene and may not be
 * there yet.
 */
#pragma once
#include "client/net/connector/Connector.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/services/ConnectionMonitor.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Container.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn::net {

class ServerMessagesService : public IServerMessagesService, public DisposableWithCts {
 public:
    using Interfaces = Types<IServerMessagesService>;

    // Takes a share in each of the three, so they live at least as long as the service does.
    ServerMessagesService(std::shared_ptr<ActiveNetworkConnector> connector,
                          std::shared_ptr<IConnectionMonitorService> connectionMonitor,
                          std::shared_ptr<IBlockUIService> blockUI)
        : m_connector(std::move(connector)),
          m_connectionMonitor(std::move(connectionMonitor)),
          m_blockUI(std::move(blockUI)) {}
    ~ServerMessagesService() override;

    Task<> SendAsync(Ref<Message> message, CancellationToken token, Options options) override;
    Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken token) override;

 protected:
    // Being protected, the receiving calls are reached through the base class and not on this
    // type.
    Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds timeout,
                               Options options) override;
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                           Milliseconds timeout) override;
    Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter filter, CancellationToken token,
                                      Milliseconds timeout, Options options) override;
    Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter filter,
                                                  CancellationToken token, Milliseconds timeout) override;
    void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                 CancellationToken token) override;

 private:
    // Attempt and Delivery are declared by name only, so their members can change without touching
    // whoever includes this header.
    class Attempt;
    class Delivery;
    enum class Kind { Mandatory, NotMandatory };

    /// Waits until the scene has a connector.
    Task<> EnsureInitialized(CancellationToken token);
    // Not a task, so it cannot wait for a connector itself; EnsureInitialized has to be finished
    // before.
    void InternalSend(const Ref<Message>& message, Kind kind);
    /// A timeout of 0 is none.
    Task<Ref<Message>> InternalReceive(MessageFilter filter, CancellationToken token, Milliseconds timeout);
    Task<Ref<Message>> InternalSendAndReceive(Ref<Message> message, MessageFilter filter,
                                              CancellationToken token, Milliseconds timeout, Kind kind);
    Subscription BlockUI(Options options);
    /// Tells the player about the failure that is being handled, and throws a cancellation in its place.
    [[noreturn]] void HandleMandatoryMessageException(const RecordType& messageType);

    // Asks the holder at each call instead of keeping the connector, so a replaced one is noticed
    // at the next call. The returned pointer keeps the object alive while the caller uses it.
    std::shared_ptr<AbstractClientNetworkConnector> Connector() const { return m_connector->Value(); }

    std::shared_ptr<ActiveNetworkConnector> m_connector;
    std::shared_ptr<IConnectionMonitorService> m_connectionMonitor;
    std::shared_ptr<IBlockUIService> m_blockUI;
};

}  // namespace zarn::net
