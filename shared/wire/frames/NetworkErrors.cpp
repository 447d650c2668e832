/*
 * Translates errno values into NetworkSocketErrors and sorts those codes into trouble with the
 * connection or with the socket. Both functions are plain switches without state. A failed system
 * call goes through FromSystemError first, and GetNetworkEventType can then judge the result:
 * ECONNREFUSED becomes ConnectionRefused, 10061, and from there ConnectionError.
 */
#include "shared/wire/frames/NetworkErrors.h"

#include <cerrno>

namespace zarn::net {

NetworkEventType GetNetworkEventType(NetworkSocketErrors code) {
    switch (code) {
        // The codes in capitals overlap in meaning with the later ones, such as 111 and 10061 for
        // a refused connection, so both sets are listed and give the same answer.
        case NetworkSocketErrors::SOCKET_ERROR_UNREACHABLE:
        case NetworkSocketErrors::SOCKET_ERROR_ABORTED:
        case NetworkSocketErrors::SOCKET_ERROR_TIMED_OUT:
        case NetworkSocketErrors::SOCKET_ERROR_CONNECTION_REFUSED:
        case NetworkSocketErrors::SOCKET_ERROR_HOST_NOT_FOUND:
        case NetworkSocketErrors::AddressNotAvailable:
        case NetworkSocketErrors::NetworkDown:
        case NetworkSocketErrors::NetworkUnreachable:
        case NetworkSocketErrors::NetworkReset:
        case NetworkSocketErrors::ConnectionAborted:
        case NetworkSocketErrors::ConnectionReset:
        case NetworkSocketErrors::NotConnected:
        case NetworkSocketErrors::Shutdown:
        case NetworkSocketErrors::TimedOut:
        case NetworkSocketErrors::ConnectionRefused:
        case NetworkSocketErrors::HostDown:
        case NetworkSocketErrors::HostUnreachable:
        case NetworkSocketErrors::SystemNotReady:
        case NetworkSocketErrors::NotInitialized:
        case NetworkSocketErrors::Disconnecting:
        case NetworkSocketErrors::HostNotFound:
            return NetworkEventType::ConnectionError;
        default:
            // Whatever is not listed lands here, Success and InProgress included, so the answer
            // means something only for a real failure.
            return NetworkEventType::SocketError;
    }
}

NetworkSocketErrors FromSystemError(int systemError) {
    switch (systemError) {
        case EADDRNOTAVAIL:
            return NetworkSocketErrors::AddressNotAvailable;
        case ENETDOWN:
            return NetworkSocketErrors::NetworkDown;
        case ENETUNREACH:
            return NetworkSocketErrors::NetworkUnreachable;
        case ENETRESET:
            return NetworkSocketErrors::NetworkReset;
        case ECONNABORTED:
            return NetworkSocketErrors::ConnectionAborted;
        case ECONNRESET:
            return NetworkSocketErrors::ConnectionReset;
        case ENOTCONN:
            return NetworkSocketErrors::NotConnected;
        case EPIPE:
        case ESHUTDOWN:
            return NetworkSocketErrors::Shutdown;
        case ETIMEDOUT:
            return NetworkSocketErrors::TimedOut;
        case ECONNREFUSED:
            return NetworkSocketErrors::ConnectionRefused;
        case EHOSTDOWN:
            return NetworkSocketErrors::HostDown;
        case EHOSTUNREACH:
            return NetworkSocketErrors::HostUnreachable;
        default:
            // The errno value itself is lost here: EACCES, for one, comes out as
            // SOCKET_ERROR_EXCEPTION, which GetNetworkEventType then counts as a SocketError.
            return NetworkSocketErrors::SOCKET_ERROR_EXCEPTION;
    }
}

}  // namespace zarn::net
