/*
 * Holds the server settings as plain values and names their XML parts in one template, which works
 * with whatever object offers matching Element and Items calls.
 */
#pragma once
#include <string>
#include <vector>

#include "core/net/ServerAddress.h"

namespace zarn {

/// Where the servers of the game are.
struct ServerConfig {
    static constexpr const char* XmlName = "ServerConfig";
    void XmlParts(auto& xml) {
        xml.Element("IsSecure", IsSecure);
        xml.Items("Regions", "ServerRegion", Regions);
        xml.Items("AssetCatalogCdnLinks", "string", AssetCatalogCdnLinks);
    }
    std::string ToString() const;

    bool IsSecure = false;
    std::vector<ServerRegion> Regions;
    std::vector<std::string> AssetCatalogCdnLinks;

    // Lists compare item by item, so a different order makes two configs unequal.
    friend bool operator==(const ServerConfig&, const ServerConfig&) = default;
};

}  // namespace zarn
