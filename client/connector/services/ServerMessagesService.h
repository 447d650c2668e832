#pragma once
#include <map>

#include "client/connector/Connector.h"
#include "client/connector/services/ConnectionMonitor.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "core/tasks/Turns.h"
#include "platform/injection/Container.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn::net {

/// Requests for one class of answers follow on each other, unless a predicate tells whose answer it is: the
/// server repeats no number. One that is cancelled before its turn is not sent.
class ServerMessagesService : public IServerMessagesService, public DisposableWithCts {
 public:
    using Interfaces = Types<IServerMessagesService>;

    ServerMessagesService(std::shared_ptr<ActiveNetworkConnector> connector,
                          std::shared_ptr<IConnectionMonitorService> connectionMonitor,
                          std::shared_ptr<IBlockUIService> blockUI);
    ~ServerMessagesService() override;

    Task<> SendAsync(Ref<Message> message, CancellationToken token, Options options) override;
    Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken token) override;

 protected:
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
    class Attempt;
    class Delivery;
    enum class Kind { Mandatory, NotMandatory };

    /// Waits until the scene has a connector.
    Task<> EnsureInitialized(CancellationToken token);
    void InternalSend(const Ref<Message>& message, Kind kind);
    /// A timeout of 0 is none.
    Task<Ref<Message>> InternalReceive(MessageFilter filter, CancellationToken token, Milliseconds timeout);
    /// Sends the request when it is its turn.
    Task<Ref<Message>> Exchange(Ref<Message> message, MessageFilter filter, CancellationToken token,
                                Milliseconds timeout, Kind kind);
    /// Holds the turn of a request that nobody waits for any more until its answer has come.
    Task<> LetAnswerPass(MessageFilter filter, Milliseconds timeout, Subscription turn);
    Task<Ref<Message>> InternalSendAndReceive(Ref<Message> message, MessageFilter filter,
                                              CancellationToken token, Milliseconds timeout, Kind kind);
    Subscription BlockUI(Options options);
    /// Tells the player about the failure that is being handled, and throws a cancellation in its place.
    [[noreturn]] void HandleMandatoryMessageException(const RecordType& messageType);

    std::shared_ptr<AbstractClientNetworkConnector> Connector() const { return m_connector->Value(); }
    void OnSessionEvent(SessionEventType sessionEvent);

    std::shared_ptr<ActiveNetworkConnector> m_connector;
    std::shared_ptr<IConnectionMonitorService> m_connectionMonitor;
    std::shared_ptr<IBlockUIService> m_blockUI;
    std::map<const RecordType*, Turns> m_turns;  // by the class of the answers
    Period m_connection;                         // for as long as the connector stays the same
};

}  // namespace zarn::net
