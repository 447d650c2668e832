/*
 * Puts the network connection and the services that use it into a container. The overload that
 * takes a name builds a connection and passes it to the other one, so that new and inherited
 * connections are bound alike.
 */
#include "client/connector/services/NetworkInstaller.h"

#include "client/connector/services/PingHostsRepository.h"
#include "client/connector/services/ServerMessagesService.h"
#include "client/net/messages/IProtocolMockMessageHandler.h"

namespace zarn::net {

std::shared_ptr<Network> NetworkInstaller::UseNetworking(Container& container, std::string name,
                                                         int heartbeatTimeout) {
    NetworkSettings settings;
    settings.HeartbeatTimeout = heartbeatTimeout;
    MessageDispatcher::Hook hook;
    // The handler is optional and is looked up once, so it must be bound before this call. Without
    // one the hook stays empty; with one the hook shares its ownership.
    if (const auto mock = container.TryResolve<IProtocolMockMessageHandler>())
        hook = [mock](Message& message) { return mock->HandleMessage(message); };
    auto network = std::make_shared<Network>(std::move(name), settings, std::move(hook));
    UseNetworking(container, network);
    return network;
}

void NetworkInstaller::UseNetworking(Container& container, std::shared_ptr<Network> network) {
    // The dispatcher is a part of the connection and lives as long.
    container.Bind<MessageDispatcher>().FromInstance({network, &network->Dispatcher()});
    // Moved last, because the binding of the dispatcher above still needs the pointer.
    container.Bind<Network>().FromInstance(std::move(network));
}

void NetworkInstaller::UseNetworkingServices(Container& container) {
    container.BindInterfacesAndSelfTo<PingHostsRepository>();
    container.BindInterfacesAndSelfTo<ClientPingFactory>();
    container.BindInterfacesAndSelfTo<ServerMessagesService>();
}

}  // namespace zarn::net
