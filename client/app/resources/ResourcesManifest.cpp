/*
 * Reads the manifests and the manifest hash from the built-in resources and offers lookups in
 * them. Everything built in passes through LoadText, which turns a missing resource into an
 * exception. The two manifests are parsed at their first use and kept, while the hash is loaded
 * anew with each call.
 */
#include "client/app/resources/ResourcesManifest.h"

#include <istream>
#include <iterator>

#include "core/xml/XmlUtils.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"
#include "platform/values/Digest.h"

namespace zarn {
namespace {

std::string LoadText(std::string_view name, const std::string& what) {
    HVLogger::Debug("Load " + what + "...");
    const auto text = BuiltInResources::Current().Load<const std::string>(name);
    // The label serves both the log line and the exception, so a failure tells which resource was
    // wanted.
    if (!text) throw AssetBundleLoadException(what + " was not found");
    return *text;
}

}  // namespace

// The first exact match wins, with case counting. The pointer leads into Resources and is valid
// only until that list changes.
const ResourceManifest* ResourcesManifest::GetResource(std::string_view filename) const {
    for (const ResourceManifest& resource : Resources) {
        if (resource.Filename == filename) return &resource;
    }
    return nullptr;
}

std::string ResourcesManifest::ToString() const {
    std::string text;
    for (const ResourceManifest& resource : Resources) text += "{ Filename: " + resource.Filename + "}";
    return text;
}

void ExternalAssetsPlatformSettings::DataParts(DataFields& data) {
    data("Platform", Platform);
    data("Enabled", Enabled);
    data("BuiltInAssetNames", BuiltInAssetNames);
}

void ExternalAssetsSettings::DataParts(DataFields& data) { data("Platforms", Platforms); }

const ResourcesManifest& AssetBundleUtils::LoadBuiltinResourcesManifest() {
    // Initialisation happens once even with several threads; if loading throws, the next call
    // tries again.
    static const auto manifest = XmlUtils::DeserializeFromString<ResourcesManifest>(
        LoadText(RESOURCES_MANIFEST_FILENAME_WITHOUT_EXT, "Built-in resources manifest"));
    return manifest;
}

const ResourcesManifest& AssetBundleUtils::LoadFullBuiltinResourcesManifest() {
    static const auto manifest = XmlUtils::DeserializeFromString<ResourcesManifest>(
        LoadText(BUILT_IN_RESOURCES_MANIFEST_FILENAME_WITHOUT_EXT, "Full built-in resources manifest"));
    return manifest;
}

std::string AssetBundleUtils::LoadBuiltinManifestHash() {
    return LoadText(BUILT_IN_RESOURCES_MANIFEST_HASH_FILENAME_WITHOUT_EXT, "Built-in manifest hash");
}

std::string AssetBundleUtils::ComputeHashSha256(std::istream& stream) {
    // Takes the remaining bytes into memory before hashing, so a large stream costs its full size.
    return Sha256(std::string(std::istreambuf_iterator<char>(stream), {}));
}

}  // namespace zarn
