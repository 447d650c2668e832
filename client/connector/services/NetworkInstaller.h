#pragma once
#include "client/net/transport/Network.h"
#include "platform/injection/Container.h"

namespace zarn::net::NetworkInstaller {

/// Binds a new connection, which sends a heartbeat after so many milliseconds of silence.
std::shared_ptr<Network> UseNetworking(Container& container, std::string name, int heartbeatTimeout);
/// Binds the connection that the last scene hands over.
void UseNetworking(Container& container, std::shared_ptr<Network> network);
/// Binds what features talk to the server with. The waiting window comes from the scene.
void UseNetworkingServices(Container& container);

}  // namespace zarn::net::NetworkInstaller
