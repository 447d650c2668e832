#pragma once
#include <string>
#include <vector>

#include "platform/values/Text.h"

namespace zarn {

/// A login or event server as the configuration of the servers names it.
struct ServerAddress {
    std::string Domain;  // may be empty
    std::string PrefixOrIp;
    std::string HostOrIp;
    int HttpsPort = 0, HttpPort = 0;

    ServerAddress() = default;
    ServerAddress(std::string domain, std::string prefixOrIp, int httpsPort, int httpPort)
        : Domain(std::move(domain)),
          PrefixOrIp(std::move(prefixOrIp)),
          HostOrIp(Domain.empty() ? PrefixOrIp : PrefixOrIp + "." + Domain),
          HttpsPort(httpsPort),
          HttpPort(httpPort) {}

    void XmlParts(auto& xml) {
        xml.Element("Domain", Domain);
        xml.Element("PrefixOrIp", PrefixOrIp);
        xml.Element("HostOrIp", HostOrIp);
        xml.Element("HttpsPort", HttpsPort);
        xml.Element("HttpPort", HttpPort);
    }
    std::string ToString() const {
        return fmt::format("ServerAddress{{HostOrIp: {}, HttpsPort: {}, HttpPort: {}}}", HostOrIp, HttpsPort,
                           HttpPort);
    }
    friend bool operator==(const ServerAddress& one, const ServerAddress& other) {
        return one.Domain == other.Domain && one.PrefixOrIp == other.PrefixOrIp &&
               one.HttpsPort == other.HttpsPort && one.HttpPort == other.HttpPort;
    }
};

struct ServerAddressWithSecure {
    static constexpr const char* XmlName = "ServerAddressWithSecure";
    void XmlParts(auto& xml) {
        xml.Element("Address", Address);
        xml.Element("IsSecure", IsSecure);
    }

    ServerAddress Address;
    bool IsSecure = false;

    friend bool operator==(const ServerAddressWithSecure&, const ServerAddressWithSecure&) = default;
};

/// The servers of one part of the world.
struct ServerRegion {
    void XmlParts(auto& xml) {
        xml.Element("Name", Name);
        xml.Items("Logins", "ServerAddress", Logins);
        xml.Items("Events", "ServerAddress", Events);
    }
    std::string ToString() const;

    std::string Name;
    std::vector<ServerAddress> Logins, Events;

    friend bool operator==(const ServerRegion&, const ServerRegion&) = default;
};

namespace HVHttpUtils {

/// "https://host:port/endPoint"; an unencrypted address is a warning in the log.
std::string ConstructUrl(std::string_view host, int port, std::string_view endPoint, bool isSecure);
std::string ConstructUrl(const ServerAddress& address, std::string_view endPoint, bool isSecure);
/// "address/endPoint"; the address alone where the end point is absent.
std::string ConstructUrl(std::string_view address, const Text& endPoint);

}  // namespace HVHttpUtils
}  // namespace zarn
