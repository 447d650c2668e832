#pragma once
#include <string>
#include <vector>

#include "platform/values/Text.h"

namespace zarn {

struct CachedResourceInfo {
    void XmlParts(auto& xml) {
        xml.Attribute("crc", Crc);
        xml.Attribute("resourceFilename", ResourceFilename);
        xml.Attribute("cacheFilename", CacheFilename);
    }
    std::string ToString() const {
        return fmt::format("CachedResourceInfo{{crc={0}, resourceFilename={1}, cacheFilename={2}}}", Crc,
                           ResourceFilename, CacheFilename);
    }

    Text Crc;
    std::string ResourceFilename;  // by which it is found
    std::string CacheFilename;     // below the folder of the cache
};

/// The index of the files that the cache keeps from run to run.
struct CachedResources {
    static constexpr int CACHE_VERSION = 1;

    static constexpr const char* XmlName = "cachedResources";
    void XmlParts(auto& xml) {
        xml.Attribute("version", Version);
        xml.Items("resources", "resource", Resources);
    }

    int Version = CACHE_VERSION;
    std::vector<CachedResourceInfo> Resources;
};

}  // namespace zarn
