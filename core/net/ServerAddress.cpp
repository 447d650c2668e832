#include "core/net/ServerAddress.h"

#include "core/logging/HVLogger.h"

namespace zarn {

std::string HVHttpUtils::ConstructUrl(const ServerAddress& address, std::string_view endPoint,
                                      bool isSecure) {
    if (isSecure) return fmt::format("https://{}:{}/{}", address.HostOrIp, address.HttpsPort, endPoint);
    std::string url = fmt::format("http://{}:{}/{}", address.HostOrIp, address.HttpPort, endPoint);
    HVLogger::Warning("HVHttpUtils.ConstructUrl::Use unsecure protocol " + url);
    return url;
}

}  // namespace zarn
