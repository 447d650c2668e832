#pragma once
#include "client/connector/Connector.h"
#include "platform/values/Enum.h"

namespace zarn::net {

ENUM(TimeoutExpiredReason, HaveTime, NetworkIsDisconnected, SocketIsDisposed, SocketIsIdle,
     MessageWasNotReceivedTooLong)

/// Tells a state that waits for the server whether it still has time, and if not, why. Times are
/// milliseconds.
class AbstractCheckerWaitMessage {
 public:
    explicit AbstractCheckerWaitMessage(Network& network) : m_network(network) {}
    virtual ~AbstractCheckerWaitMessage() = default;

    /// To be asked once a frame.
    TimeoutExpiredReason Check() const;

 protected:
    virtual bool IsHaveTime(std::int64_t nowTime) const;
    virtual TimeoutExpiredReason CheckSocketIsIdle(std::int64_t nowTime) const;

    virtual std::int64_t GetStartWaitingTime() const = 0;
    virtual int GetReceiveTimeout() const = 0;
    virtual int GetReceiveTimeoutInactivity() const = 0;
    virtual int GetLongReceiveTimeout() const = 0;
    virtual std::int64_t GetTimeLastReceivedMessages() const = 0;

    Network& m_network;
};

/// For a state that has sent a request: the time runs from its start, whatever else comes in.
class CheckerWaitMessage : public AbstractCheckerWaitMessage {
 public:
    CheckerWaitMessage(AbstractClientNetworkConnector& connector, std::int64_t startWaitingTime,
                       int receiveTimeout, int receiveTimeoutInactivity, int longReceiveTimeout)
        : AbstractCheckerWaitMessage(connector.Network()),
          m_startWaitingTime(startWaitingTime),
          m_receiveTimeout(receiveTimeout),
          m_receiveTimeoutInactivity(receiveTimeoutInactivity),
          m_longReceiveTimeout(longReceiveTimeout) {}

    void SetStartWaitingTime(std::int64_t time) { m_startWaitingTime = time; }

 protected:
    std::int64_t GetStartWaitingTime() const override { return m_startWaitingTime; }
    int GetReceiveTimeout() const override { return m_receiveTimeout; }
    int GetReceiveTimeoutInactivity() const override { return m_receiveTimeoutInactivity; }
    int GetLongReceiveTimeout() const override { return m_longReceiveTimeout; }
    std::int64_t GetTimeLastReceivedMessages() const override { return m_startWaitingTime; }

 private:
    std::int64_t m_startWaitingTime;
    int m_receiveTimeout, m_receiveTimeoutInactivity, m_longReceiveTimeout;
};

/// For a scene that expects the server's steady traffic.
class NetworkConnectorCheckerWaitMessage : public AbstractCheckerWaitMessage {
 public:
    explicit NetworkConnectorCheckerWaitMessage(AbstractClientNetworkConnector& connector)
        : AbstractCheckerWaitMessage(connector.Network()), m_connector(connector) {}

 protected:
    std::int64_t GetStartWaitingTime() const override { return m_connector.LastActivityTime(); }
    int GetReceiveTimeout() const override { return m_connector.ReceiveMessageTimeout(); }
    int GetReceiveTimeoutInactivity() const override { return m_connector.ReceiveMessageTimeoutInactivity(); }
    int GetLongReceiveTimeout() const override { return m_connector.LongReceiveMessageTimeout(); }
    std::int64_t GetTimeLastReceivedMessages() const override { return m_network.TimeLastReceivedMessages(); }

    AbstractClientNetworkConnector& m_connector;
};

}  // namespace zarn::net
