#include "platform/assets/AssetCatalog.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

using nlohmann::json;

std::string AddressOf(const std::string& file, const std::string& catalog) {
    if (file.empty() || AssetLocation::IsWebAddress(file)) return file;
    if (file.find("..") != file.npos || file.starts_with('/')) {
        throw FormatException("A file of an asset catalog stands outside its folder: " + file);
    }
    return catalog.substr(0, catalog.rfind('/') + 1) + file;
}

AssetLocation LocationOf(const json& entry, const std::string& catalog) {
    AssetLocation location{
        .Key = entry.at("key"),
        .Labels = entry.value("labels", std::vector<std::string>()),
        .Resource = entry.value("resource", ""),
        .Address = AddressOf(entry.value("file", ""), catalog),
        .Size = std::max<std::int64_t>(entry.value("size", std::int64_t(0)), 0),
        .Hash = entry.value("hash", ""),
        .IsDelivered = entry.contains("delivered"),
    };
    if (location.IsDelivered) location.Address = entry.at("delivered");
    if (location.Resource.empty() == location.Address.empty()) {
        throw FormatException("An asset is either a file or a resource: " + location.Key);
    }
    return location;
}

}  // namespace

bool AssetLocation::Answers(std::string_view keyOrLabel) const {
    return Key == keyOrLabel || std::ranges::find(Labels, keyOrLabel) != Labels.end();
}

AssetCatalog AssetCatalog::Parse(std::string address, std::string_view index) {
    AssetCatalog catalog{std::move(address), {}};
    try {
        const json root = json::parse(index);
        for (const json& entry : root.at("assets")) {
            catalog.Assets.push_back(LocationOf(entry, catalog.Address));
        }
    } catch (const json::exception& failure) {
        throw FormatException("The asset catalog " + catalog.Address + " is broken: " + failure.what());
    }
    return catalog;
}

}  // namespace zarn
