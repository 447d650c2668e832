/*
 * Declares the connector state that brings up one connection to the address in its settings, with
 * the credentials and the failure callback that go with it. The state starts in ConnectionSend,
 * keeps its own count of attempts, and is driven by overrides for start, update, network events
 * and application events. Two callbacks given at construction carry the outcome: one for success,
 * and one that takes a connector error together with a socket error.
 */
#pragma once
#include <optional>

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/Connector.h"

namespace zarn {
class IClientEventsService;
}

namespace zarn::net {

/// What the login service gave out for one session.
struct CryptographyInfo {
    std::string SessionId;
    std::vector<std::uint8_t> SessionKey;
};

using ConnectionFailedDelegate = std::function<void(ConnectorStateErrors, NetworkSocketErrors)>;

/// Connects to a server. With credentials it goes on: handshake, greeting and welcome, and the cipher.
class CSEstablishConnection : public AbstractConnectorState {
 public:
    // ReconnectionWait stands first in the list, but a new object begins in ConnectionSend, as the
    // initializer of m_state says.
    NESTED_ENUM(States, ReconnectionWait, ConnectionSend, ConnectionWait, SerializeFeaturesWait,
                GreetingAndWelcome, CryptographyInitialization)

    struct Settings {
        NetworkAddress Address;
        /// After every failed attempt, and not only when the connection breaks.
        bool NeedCheckInternet = true;
        int ConnectionAttemptCount = ClientConfigurationStatic::ESTABLISH_CONNECTION_ATTEMPT_COUNT;
        // Empty means that there are no credentials. The type needs its net:: because this member
        // takes over the same name inside Settings.
        std::optional<net::CryptographyInfo> CryptographyInfo = {};
        /// Only for the log.
        bool IsExpectedSocketException = false;
    };

    CSEstablishConnection(Settings settings, std::shared_ptr<IClientEventsService> clientEventsService,
                          Completed connectionCompleted, ConnectionFailedDelegate connectionFailed)
        : m_settings(std::move(settings)),
          m_clientEventsService(std::move(clientEventsService)),
          m_connectionCompleted(std::move(connectionCompleted)),
          m_connectionFailed(std::move(connectionFailed)) {}

    std::string StateToString() const override { return EnumText(m_state); }

 private:
    static constexpr auto kNoSocketError = NetworkSocketErrors::SOCKET_ERROR_FAILED;
    static constexpr auto kInternalFailure = NetworkSocketErrors::SOCKET_ERROR_EXCEPTION;

    // The result is dropped here, as nothing follows the check that would have to be skipped.
    void OnStart() override { FailIfInactiveTooLong(); }
    void OnEnd() override;
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

    bool FailIfInactiveTooLong();
    void BeginAttempt();
    void WatchAttempt();
    void AbortAttempt();
    void ToConnectionCompleted();
    void SendConnectEvent() const;
    Completed GoTo(States state);
    void OnExchangeFailed(ConnectorStateErrors error);
    void OnCipherFailed(ConnectorStateErrors error);

    void CheckInternet(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode, bool forcibly);
    void ToRetry();
    void ToIterationFailed(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode);
    void ToCompleted();
    void ToFailed(ConnectorStateErrors error, NetworkSocketErrors socketErrorCode);

    // Const, like the three members below it: a retry works with the same address, limits and
    // callbacks as the first attempt, and what changes on the way is held in the fields further
    // down.
    const Settings m_settings;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const Completed m_connectionCompleted;
    const ConnectionFailedDelegate m_connectionFailed;

    States m_state = States::ConnectionSend;
    std::int64_t m_startWaitingTime = 0;
    int m_numberConnectionAttempts = 0;
    Network::ConnectResult m_connectionAsyncResult;
    bool m_wasAppPaused = false;  // during this attempt
};

}  // namespace zarn::net
