#pragma once
#include <optional>
#include <string>

#include "core/logging/HVException.h"
#include "platform/values/Containers.h"

namespace zarn {

HV_EXCEPTION(AssetBundleLoadException, HVException, "AssetBundleLoadException");

struct ResourceManifest {
    void XmlParts(auto& xml) {
        xml.Attribute("filename", Filename);
        xml.Attribute("filesize", Filesize);
        xml.Attribute("crc", CRC);
        xml.Items("dependencies", "dependency", Dependencies);
    }

    std::string Filename;
    std::optional<int> Filesize;
    Text CRC;
    List<std::string> Dependencies;
};

/// A list of the files that come with the application.
struct ResourcesManifest {
    static constexpr const char* XmlName = "resourcesManifest";
    void XmlParts(auto& xml) { xml.Items("resources", "resource", Resources); }

    /// Null where there is none.
    const ResourceManifest* GetResource(std::string_view filename) const;
    std::string ToString() const;

    List<ResourceManifest> Resources;
};

/// What is missing throws AssetBundleLoadException.
namespace AssetBundleUtils {

ResourcesManifest LoadBuiltinResourcesManifest();
ResourcesManifest LoadFullBuiltinResourcesManifest();
std::string LoadBuiltinManifestHash();

}  // namespace AssetBundleUtils
}  // namespace zarn
