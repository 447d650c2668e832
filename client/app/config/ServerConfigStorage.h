#pragma once
#include <optional>
#include <string>

#include "client/app/sources/AsyncDataSource.h"
#include "core/net/ServerConfig.h"
#include "platform/reactive/Event.h"
#include "shared/wire/frames/NetworkAddress.h"

namespace zarn {

/// A list of servers that was downloaded, with what tells whether the host still has the same one.
struct ServerConfigWithMetaData {
    static constexpr const char* XmlName = "ServerConfigWithMetaData";
    void XmlParts(auto& xml) {
        xml.Element("ServerConfig", ServerConfig);
        xml.Element("ETag", ETag);
        xml.Element("LastModifiedData", LastModifiedData);
    }

    zarn::ServerConfig ServerConfig;
    Text ETag, LastModifiedData;
};

/// The servers that a tester has chosen: either where their list is, or the list itself.
struct MagicWindowServerDescription {
    static constexpr const char* XmlName = "serverDescription";
    void XmlParts(auto& xml) {
        xml.Element("name", Name);
        xml.Element("url", Url);
        xml.Element("server", ServerConfig);
    }
    std::string ToString() const;

    Text Name;
    Text Url;  // or the name of a built-in list
    std::optional<zarn::ServerConfig> ServerConfig;
};

namespace ServerAddressUtils {

net::NetworkAddress ToNetworkAddress(const ServerAddress& address, bool isSecure);

}  // namespace ServerAddressUtils

/// Lists of servers that are kept between runs. One that is damaged is logged and counts as missing.
namespace ServerConfigHelper {

std::optional<ServerConfigWithMetaData> LoadLastLoadedServerConfigs();
void StoreLastLoadedServerConfigs(const ServerConfigWithMetaData& config);

/// With which a login last succeeded.
std::optional<ServerConfig> LoadLastSuccessServerConfig();
void StoreLastSuccessServerConfig(const ServerConfig& config);
void DeleteLastSuccessServerConfig();

std::optional<MagicWindowServerDescription> LoadMagicWindowServerDescription();
void StoreMagicWindowServerDescription(const MagicWindowServerDescription& description);
void DeleteMagicWindowServerDescription();

}  // namespace ServerConfigHelper

/// A tester's choice for this run only.
struct ClientServerAddressConfiguration {
    static inline std::optional<zarn::MagicWindowServerDescription> MagicWindowServerDescription;
    static inline Event<> MagicWindowSettingsChanged;

    /// A subscriber that fails is logged.
    static void RaiseMagicWindowSettingsChanged();
};

/// Says when the configuration has its list of servers.
class PersistentServerConfigRepository : public IAsyncDataSource {
 public:
    std::shared_ptr<zarn::ServerConfig> ServerConfig() const;
    void SetData(zarn::ServerConfig config);
};

}  // namespace zarn
