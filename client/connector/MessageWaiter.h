#pragma once
#include <optional>

#include "client/connector/CheckerWaitMessage.h"

namespace zarn::net {

/// What all waiters share, whatever class of message they wait for: see CSAbstractMessageWaiter.
class CSMessageWaiterBase : public AbstractConnectorState {
 public:
    std::string StateToString() const override { return WaitingSince(m_startWaitingTime); }

 protected:
    explicit CSMessageWaiterBase(const RecordType& messageClass) : m_messageClass(messageClass) {}

    /// After it the wait goes on only while something comes in.
    virtual int GetResponseTimeout() const;
    /// A waiter that only listens sends nothing.
    virtual void SendRequest() {}
    /// With a limit of 0 that of the connector holds.
    void SendRequestMessageAsync(Ref<Message> message, std::int64_t sendMessageTimeout = 0);

    virtual void ToCompleted();
    virtual void ToFailed(ConnectorStateErrors error);
    // The state is closed when these run.
    virtual void ToCompletedImpl() = 0;
    virtual void ToFailedImpl(ConnectorStateErrors error) = 0;

    /// The clock begins again; the request is not sent again.
    void ToRestartWaiting();
    /// For failures that a new connection may mend: restores the session once, and waits again.
    void RestoreSessionOrFail(ConnectorStateErrors error);

    int GetMessageType() const { return m_messageClass.Id; }
    std::string_view GetMessageName() const { return m_messageClass.Name; }

    void OnStart() override;
    void OnEnd() override { m_listening = {}; }
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override { m_eventType = eventType; }

 private:
    virtual ConnectorStateErrors Receive(Message& message) = 0;
    void OnMessageReceived(Message& message);
    ConnectorStateErrors SendingRequestStatus() const;
    void OnSendingFailed(ConnectorStateErrors status);
    void OnConnectionFailed();
    void WatchSending(TimeoutExpiredReason reason);
    void OnServerSilent(TimeoutExpiredReason reason);
    void CheckInternet(ConnectorStateErrors internetAvailableError,
                       ConnectorStateErrors internetRestoredError);

    const RecordType& m_messageClass;
    std::int64_t m_startWaitingTime = 0;
    std::int64_t m_sendMessageTimeout = 0;
    NetworkEventType m_eventType = NetworkEventType::None;
    Network::SendResult m_sending;  // none without a request
    std::string m_sendingMessageName,
        m_sendingMessageText;  // the request itself belongs to the sender's thread
    std::optional<CheckerWaitMessage> m_checkerWaitMessage;
    bool m_isWasSessionRestore = false;
    Subscription m_listening;
};

/// Sends a request, where it has one, and waits for a message of the class T. Before it reports a failure
/// that the player's own connection may have caused, it finds out whether the internet is there. It takes one
/// message a frame.
template <class T>
class CSAbstractMessageWaiter : public CSMessageWaiterBase {
 protected:
    CSAbstractMessageWaiter() : CSMessageWaiterBase(T::Record) {}

    /// Success accepts the message.
    virtual ConnectorStateErrors DoMessageReceived(T& message) = 0;

 private:
    ConnectorStateErrors Receive(Message& message) final {
        return DoMessageReceived(dynamic_cast<T&>(message));
    }
};

/// A waiter that reports to two callbacks.
template <class T>
class CSAbstractMessageWaiterEventer : public CSAbstractMessageWaiter<T> {
 public:
    CSAbstractMessageWaiterEventer(Completed onCompleted, RequestFailedDelegate onFailed)
        : m_onCompleted(std::move(onCompleted)), m_onFailed(std::move(onFailed)) {}

 protected:
    void ToCompletedImpl() override { m_onCompleted(); }
    void ToFailedImpl(ConnectorStateErrors error) override { m_onFailed(error); }

 private:
    Completed m_onCompleted;
    RequestFailedDelegate m_onFailed;
};

/// One that has the session restored before it fails for a fault of the connection.
template <class T>
class CSAbstractReliableMessageWaiter : public CSAbstractMessageWaiterEventer<T> {
 public:
    using CSAbstractMessageWaiterEventer<T>::CSAbstractMessageWaiterEventer;

 protected:
    void ToFailed(ConnectorStateErrors error) override { this->RestoreSessionOrFail(error); }
};

}  // namespace zarn::net
