/*
 * Builds the addresses of requests from a host and port, a configured server, or a ready address.
 * The form for a server picks the port by protocol and leaves the rest to the first.
 */
#include "core/net/ServerAddress.h"

#include "core/logging/HVLogger.h"

namespace zarn {

std::string HVHttpUtils::ConstructUrl(std::string_view host, int port, std::string_view endPoint,
                                      bool isSecure) {
    constexpr int kHttpsPort = 443, kHttpPort = 80;
    const bool isUsualPort = port == (isSecure ? kHttpsPort : kHttpPort);
    const std::string url = fmt::format("{}://{}{}/{}", isSecure ? "https" : "http", host,
                                        isUsualPort ? "" : fmt::format(":{}", port), endPoint);
    if (!isSecure) HVLogger::Warning("HVHttpUtils.ConstructUrl::Use unsecure protocol " + url);
    return url;
}

std::string HVHttpUtils::ConstructUrl(const ServerAddress& address, std::string_view endPoint,
                                      bool isSecure) {
    return ConstructUrl(address.HostOrIp, isSecure ? address.HttpsPort : address.HttpPort, endPoint,
                        isSecure);
}

std::string HVHttpUtils::ConstructUrl(std::string_view address, const Text& endPoint) {
    return endPoint ? fmt::format("{}/{}", address, endPoint) : std::string(address);
}

}  // namespace zarn
