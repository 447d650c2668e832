#include "client/app/resources/ResourcesManifest.h"

#include "core/xml/XmlUtils.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {
namespace {

std::string LoadText(std::string_view name, const std::string& what) {
    HVLogger::Debug("Load " + what + "...");
    const auto text = BuiltInResources::Current().Load<const std::string>(name);
    if (!text) throw AssetBundleLoadException(what + " was not found");
    return *text;
}

}  // namespace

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

ResourcesManifest AssetBundleUtils::LoadBuiltinResourcesManifest() {
    return XmlUtils::DeserializeFromString<ResourcesManifest>(
        LoadText("ResourcesManifest", "Built-in resources manifest"));
}

ResourcesManifest AssetBundleUtils::LoadFullBuiltinResourcesManifest() {
    return XmlUtils::DeserializeFromString<ResourcesManifest>(
        LoadText("BuildInResourcesManifest", "Full built-in resources manifest"));
}

std::string AssetBundleUtils::LoadBuiltinManifestHash() {
    return LoadText("BuildInResourcesManifestHash", "Built-in manifest hash");
}

}  // namespace zarn
