/*
 * Holds the process's one configuration in a file-local pointer: set once, read through an
 * accessor that throws while it is empty, and released by Clear. The catalog hosts are kept in the
 * server list, not here.
 */
#include "client/app/config/ClientConfiguration.h"

#include "core/net/ServerConfig.h"

namespace zarn {
namespace {

std::shared_ptr<ClientConfiguration> instance;

}  // namespace

const std::shared_ptr<ClientConfiguration>& ClientConfiguration::SharedInstance() {
    if (!instance) throw NullReferenceException("ClientConfiguration instance is null!");
    return instance;
}

void ClientConfiguration::InitializeClientConfiguration(std::shared_ptr<ClientConfiguration> configuration) {
    // To put another configuration in place, Clear has to come first.
    if (!instance) instance = std::move(configuration);
}

void ClientConfiguration::Clear() { instance = nullptr; }

std::vector<std::string> ClientConfiguration::CdnLinks() const {
    return ServerConfig ? ServerConfig->AssetCatalogCdnLinks : std::vector<std::string>();
}

void ClientConfiguration::SetCdnLinks(std::vector<std::string> links) {
    if (ServerConfig) ServerConfig->AssetCatalogCdnLinks = std::move(links);
}

}  // namespace zarn
