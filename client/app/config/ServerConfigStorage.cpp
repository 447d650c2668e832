/*
 * Keeps lists of servers between runs and hands the current one to the rest of the client. Each
 * kind of record is written as XML under a preference key of its own, which its load, store and
 * delete functions share. The current list is held by the ClientConfiguration singleton; the
 * repository only passes it through and announces when it is there.
 */
#include "client/app/config/ServerConfigStorage.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientPrefsUtils.h"

namespace zarn {

std::string MagicWindowServerDescription::ToString() const {
    // Doubled braces print as single ones.
    return fmt::format("MagicWindowServerDescription{{name={0}, url={1}, serverConfig={2}}}", Name, Url,
                       ToText(ServerConfig));
}

net::NetworkAddress ServerAddressUtils::ToNetworkAddress(const ServerAddress& address, bool isSecure) {
    // The flag chooses only the port; the host is the same either way.
    return {address.HostOrIp, isSecure ? address.HttpsPort : address.HttpPort};
}

std::optional<ServerConfigWithMetaData> ServerConfigHelper::LoadLastLoadedServerConfigs() {
    return ClientPrefsUtils::DeserializeFromPrefKeyXml<ServerConfigWithMetaData>(
        PrefKeysS::LastLoadedServerConfig);
}

void ServerConfigHelper::StoreLastLoadedServerConfigs(const ServerConfigWithMetaData& config) {
    ClientPrefsUtils::SerializeToPrefKeyXml(PrefKeysS::LastLoadedServerConfig, config);
}

std::optional<ServerConfig> ServerConfigHelper::LoadLastSuccessServerConfig() {
    return ClientPrefsUtils::DeserializeFromPrefKeyXml<ServerConfig>(PrefKeysS::LastSuccessServerConfig);
}

void ServerConfigHelper::StoreLastSuccessServerConfig(const ServerConfig& config) {
    ClientPrefsUtils::SerializeToPrefKeyXml(PrefKeysS::LastSuccessServerConfig, config);
}

void ServerConfigHelper::DeleteLastSuccessServerConfig() {
    ClientPrefsUtils::DeletePrefKey(PrefKeysS::LastSuccessServerConfig);
}

std::optional<MagicWindowServerDescription> ServerConfigHelper::LoadMagicWindowServerDescription() {
    return ClientPrefsUtils::DeserializeFromPrefKeyXml<MagicWindowServerDescription>(
        PrefKeysS::MagicWindowServerDescription);
}

void ServerConfigHelper::StoreMagicWindowServerDescription(const MagicWindowServerDescription& description) {
    ClientPrefsUtils::SerializeToPrefKeyXml(PrefKeysS::MagicWindowServerDescription, description);
}

void ServerConfigHelper::DeleteMagicWindowServerDescription() {
    ClientPrefsUtils::DeletePrefKey(PrefKeysS::MagicWindowServerDescription);
}

void ClientServerAddressConfiguration::RaiseMagicWindowSettingsChanged() {
    HVSafeInvoke([] { MagicWindowSettingsChanged.Raise(); });
}

std::shared_ptr<ServerConfig> PersistentServerConfigRepository::ServerConfig() const {
    // The pointer is shared with the configuration. SetData replaces it instead of editing the
    // list, so a caller that still holds the earlier pointer keeps the earlier list.
    return ClientConfiguration::Instance().ServerConfig;
}

void PersistentServerConfigRepository::SetData(zarn::ServerConfig config) {
    // Stored before readiness is announced, so that subscribers find the new list. The type needs
    // its zarn:: because the plain name means the method here.
    ClientConfiguration::Instance().ServerConfig = std::make_shared<zarn::ServerConfig>(std::move(config));
    SetDataReady();
}

}  // namespace zarn
