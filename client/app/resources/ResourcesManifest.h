// Ready, but the game does not use it yet.
#pragma once
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

#include "core/app/ApplicationUtils.h"
#include "core/logging/HVException.h"
#include "platform/values/Containers.h"

namespace zarn {

class DataFields;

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

struct ExternalAssetsPlatformSettings {
    RuntimePlatform Platform{};
    bool Enabled = true;
    std::vector<std::string> BuiltInAssetNames;
    void DataParts(DataFields& data);
};

/// A settings asset: which files each platform carries along.
struct ExternalAssetsSettings {
    std::vector<ExternalAssetsPlatformSettings> Platforms;
    void DataParts(DataFields& data);
};

/// What is missing throws AssetBundleLoadException.
namespace AssetBundleUtils {

inline constexpr std::string_view ASSET_BUNDLE_MANIFEST_NAME = "AssetBundleManifest",
                                  ASSET_BUNDLE_PATHNAME = "assetBundles",
                                  RESOURCES_MANIFEST_FILEPATH = "Assets/Zarn/Resources";
inline constexpr std::string_view RESOURCES_MANIFEST_FILENAME_WITHOUT_EXT = "ResourcesManifest",
                                  RESOURCES_MANIFEST_FILENAME = "ResourcesManifest.xml";
inline constexpr std::string_view RESOURCES_MANIFEST_HASH_FILENAME_WITHOUT_EXT = "ResourcesManifestHash",
                                  RESOURCES_MANIFEST_HASH_FILENAME = "ResourcesManifestHash.txt";
inline constexpr std::string_view BUILT_IN_RESOURCES_MANIFEST_FILENAME_WITHOUT_EXT =
                                      "BuildInResourcesManifest",
                                  BUILT_IN_RESOURCES_MANIFEST_FILENAME = "BuildInResourcesManifest.xml";
inline constexpr std::string_view BUILT_IN_RESOURCES_MANIFEST_HASH_FILENAME_WITHOUT_EXT =
                                      "BuildInResourcesManifestHash",
                                  BUILT_IN_RESOURCES_MANIFEST_HASH_FILENAME =
                                      "BuildInResourcesManifestHash.txt";

constexpr bool IsExternalAssetsEnabled() { return false; }

/// These two are read once and then kept.
const ResourcesManifest& LoadBuiltinResourcesManifest();
const ResourcesManifest& LoadFullBuiltinResourcesManifest();
std::string LoadBuiltinManifestHash();
inline std::optional<ResourcesManifest> RemoteManifest;

/// Of the rest of the stream, in lower-case hexadecimal digits.
std::string ComputeHashSha256(std::istream& stream);

}  // namespace AssetBundleUtils
}  // namespace zarn
