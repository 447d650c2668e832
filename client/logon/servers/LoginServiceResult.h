#pragma once
#include <map>
#include <optional>

#include "client/net/messages/ConnectorStateErrors.h"
#include "core/net/ServerAddress.h"
#include "shared/wire/frames/NetworkAddress.h"

namespace zarn {
enum class WWWResourceDownloadingResult : int;
}

namespace zarn::net {

/// Why the login service refuses.
ENUM(LoginError, HAS_NO_REGISTERED_PLAYER_SERVICES = 2, HAS_NO_FREE_PLAYER_SERVICE_FOR_VERSION_AND_DATASET,
     LOGIN_SERVICE_CANT_ALLOW_PLAYER_SERVICE_SESSION, INCORRECT_DATASET, CLIENT_VERSION_TOO_OLD = 7,
     CLIENT_BUILD_BANNED, NO_INSTANCES_WITH_SPECIFIED_STAGE, PREVENTION, UNKNOWN = 100)

/// Where a newer client is to be had, by the kind of store.
using UpdateLinks = std::map<std::string, Text, std::less<>>;

/// The login service that answered first.
struct PingLoginServersResult {
    ServerRegion Region;
    ServerAddress LoginAddress;
    int Ping = -1;  // milliseconds
};

/// What that service said. The addresses and the credentials are there only with Success.
struct LoginServiceResult : PingLoginServersResult {
    ConnectorStateErrors Error = ConnectorStateErrors::Success;
    NetworkAddress PrivateServerAddress = {}, PrivateIpv6ServerAddress = {};  // the second may have no host
    std::string SessionId = "";
    std::vector<std::uint8_t> SessionKey = {};
    std::optional<UpdateLinks> ParametersForUpdateClient = {};

    /// Without the credentials.
    std::string ToString() const;
};

namespace LoginServiceResponseProcessor {

struct Download {
    std::string Url;
    WWWResourceDownloadingResult Result;
    std::string Error, Body;
};

/// A body that can be read decides, whatever the status of the download was.
LoginServiceResult ProcessResponse(const Download& download, const PingLoginServersResult& service);

}  // namespace LoginServiceResponseProcessor
}  // namespace zarn::net
