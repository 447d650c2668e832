/*
 * Works through a list of server addresses until a session is established at one of them.
 * TryAddress starts a CSEstablishConnection for a single entry, and the failure of that state
 * comes back to OnConnectionFailed, which either moves on to the next index or ends the whole
 * attempt through Report. Success goes through OnConnected, which hands the address at m_index to
 * the caller.
 */
#include "client/logon/steps/ListBasedConnection.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "core/parameters/ParamNames.h"

namespace zarn::net {

using enum ConnectorStateErrors;

CSListBasedEstablishConnection::CSListBasedEstablishConnection(
    std::vector<NetworkAddress> addresses, CryptographyInfo cryptographyInfo,
    std::shared_ptr<IClientEventsService> clientEventsService,
    std::function<void(const NetworkAddress&)> onCompleted, RequestFailedDelegate onFailed)
    : m_addresses(std::move(addresses)),
      m_cryptographyInfo(std::move(cryptographyInfo)),
      m_clientEventsService(std::move(clientEventsService)),
      m_onCompleted(std::move(onCompleted)),
      m_onFailed(std::move(onFailed)) {
    // Done before the first index is used, so m_index and the total in StateToString count only
    // addresses with a host.
    std::erase_if(m_addresses, [](const NetworkAddress& address) { return address.Host.IsEmpty(); });
}

void CSListBasedEstablishConnection::TryAddress(std::size_t index, ConnectorStateErrors lastError) {
    // Also the way out for an empty list: OnStart passes index 0 and Failed, 0 >= 0 holds, and the
    // caller gets Failed without an attempt. With two addresses, index 2 ends the search with the
    // error of the second.
    if (index >= m_addresses.size()) {
        HVLogger::Error("CSListBasedEstablishConnection All connect iterations failed! Error=",
                        {{CEParamNameS::Error, lastError}});
        return Report(lastError);
    }
    m_index = index;
    // A server that has refused may still hold the line.
    NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::Immediately);
    Add<CSEstablishConnection>(
        CSEstablishConnection::Settings{
            .Address = m_addresses[index],
            .ConnectionAttemptCount = ClientConfigurationStatic::CONNECT_TO_PRIVATE_SERVER_ATTEMPT_COUNT,
            .CryptographyInfo = m_cryptographyInfo,
            .IsExpectedSocketException = true},
        m_clientEventsService, WhileRunning(&CSListBasedEstablishConnection::OnConnected),
        WhileRunning(&CSListBasedEstablishConnection::OnConnectionFailed));
}

void CSListBasedEstablishConnection::OnConnected() {
    Close();
    m_onCompleted(m_addresses[m_index]);
}

void CSListBasedEstablishConnection::OnConnectionFailed(ConnectorStateErrors error, NetworkSocketErrors) {
    // The first group gives the next address its turn and takes the error along as lastError. The
    // others, an unlisted error included, end the search even if addresses remain.
    switch (error) {
        case Failed:
        case SocketError:
        case ConnectionBroken:
        case EstablishConnectionTimeoutExpired:
        case ConnectionNotEstablished:
        case RequestHasNotBeenSent:
        case ExpectedServerMessageWasNotReceived:
        case Denied:
            return TryAddress(m_index + 1, error);
        case SerializationError:
        case BadServerAnswer:
        case PlayerServiceShutdown:
            break;
        default:
            HVLogger::Error("Illegal error", {{CEParamNameS::Error, error}});
    }
    LogFailure(error);
    Report(error);
}

void CSListBasedEstablishConnection::OnNetworkEvent(NetworkEventType eventType) {
    HVLogger::Error("Illegal eventType=", {{CEParamNameS::EventType, eventType}});
}

void CSListBasedEstablishConnection::Report(ConnectorStateErrors error) {
    Close();
    m_onFailed(error);
}

}  // namespace zarn::net
