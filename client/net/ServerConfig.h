#pragma once
#include "core/analytics/ServerAddress.h"
#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn::net {

/// Where the servers of the game are.
struct ServerConfig {
    bool IsSecure = false;
    std::vector<ServerRegion> Regions;
    std::vector<std::string> AddressablesCdnLinks;
};

/// Reads the list of servers, an XML document, from the web or from the texts that come with the application.
namespace GsXmlLoader {

ENUM(UrlType, Mixed, Filenames, Urls)

bool IsHttpOrHttps(std::string_view uriString);
UrlType GetUrlType(std::string_view url);

/// `url` is a web address or the name of a built-in text.
Task<ServerConfig> LoadServerConfigAsync(std::string url, CancellationToken token = {});
/// Every login of a region stands there once for each domain.
ServerConfig ReadServerConfig(const std::string& xml);

}  // namespace GsXmlLoader
}  // namespace zarn::net
