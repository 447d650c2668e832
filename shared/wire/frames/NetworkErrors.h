#pragma once
#include "core/logging/HVException.h"
#include "platform/values/Enum.h"

namespace zarn::net {

ENUM(NetworkConnectionStatus, Connected, TcpClientDisconnected, SocketIsNull, ConnectionBroken)
ENUM(NetworkEventType, None, ConnectionError, SocketError, SerializationError)

/// Why a connection failed: codes that are the same on every platform, and a few of our own.
ENUM(NetworkSocketErrors, Success = 0, SOCKET_ERROR_FAILED = -999, SOCKET_ERROR_DISCONNECTED = -998,
     SOCKET_ERROR_DISPOSED = -997, SOCKET_ERROR_EXCEPTION = -995, SOCKET_ERROR_UNREACHABLE = 101,
     SOCKET_ERROR_ABORTED = 103, SOCKET_ERROR_TIMED_OUT = 110, SOCKET_ERROR_CONNECTION_REFUSED = 111,
     SOCKET_ERROR_HOST_NOT_FOUND = 113, InProgress = 10036, AddressNotAvailable = 10049, NetworkDown = 10050,
     NetworkUnreachable = 10051, NetworkReset = 10052, ConnectionAborted = 10053, ConnectionReset = 10054,
     NotConnected = 10057, Shutdown = 10058, TimedOut = 10060, ConnectionRefused = 10061, HostDown = 10064,
     HostUnreachable = 10065, SystemNotReady = 10091, NotInitialized = 10093, Disconnecting = 10101,
     HostNotFound = 11001)

/// Whether the way to the server is broken, or the socket itself.
NetworkEventType GetNetworkEventType(NetworkSocketErrors code);
NetworkSocketErrors FromSystemError(int systemError);

HV_EXCEPTION(NetworkException, HVException, "Holmvik.Common.Network.NetworkException");
/// The stream is corrupt.
HV_EXCEPTION(NetworkSerializationException, NetworkException,
             "Holmvik.Common.Network.NetworkSerializationException");

/// The operating system refused a socket operation.
class SocketException : public Exception {
 public:
    SocketException(const std::string& action, NetworkSocketErrors code)
        : Exception(fmt::format("{}: {}", action, code)), Code(code) {}
    const NetworkSocketErrors Code;
};

/// Whoever waited for the socket was told to stop.
EXCEPTION(TerminatedException, Exception);

}  // namespace zarn::net
