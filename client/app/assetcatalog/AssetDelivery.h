#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "platform/device/AssetPacks.h"

namespace zarn {

class DataFields;

/// How a bundle reaches the device.
FLAGS(DeliveryMode, DoNotInclude = 0, BuiltIn = 2, AndroidInstallTime = 4, AndroidFastFollow = 8,
      AndroidOnDemand = 16, IOSOnDemand = 32, Remote = 64, StoreAssetPack = 28, Delivered = 60)

/// The settings asset that lists the bundles, by their names without an ending.
struct AssetDeliveryConfig {
    static constexpr const char* NAME = "AssetPacks";

    struct Asset {
        std::string Name;
        std::vector<DeliveryMode> Modes;
        void DataParts(DataFields& data);
    };
    std::vector<Asset> Packs;
    void DataParts(DataFields& data);

    /// An empty one, and an error in the log, where the application has none.
    static AssetDeliveryConfig GetConfig();
    DeliveryMode GetAssetDeliveryMode(std::string_view assetName) const;
    bool ExistsAsset(std::string_view assetName) const;
    /// As the store wants it: "Big Map-2" is "big_map_2".
    static std::string FormatBundleName(std::string_view name);
};

/// Finds the file of a bundle that a catalog marks as delivered: in the application's package, where its
/// address begins with "jar:", or in a pack of the store.
class UniversalBundleProvider {
 public:
    using Progress = std::function<void(float)>;

    UniversalBundleProvider(std::filesystem::path package, AssetPacks store)
        : m_package(std::move(package)), m_store(std::move(store)) {}

    /// The path of the file. A failure is logged and thrown.
    Task<std::string> Provide(std::string address, Progress onProgress, CancellationToken token);

 private:
    Task<std::filesystem::path> FromStore(const std::string& assetName, Progress onProgress,
                                          CancellationToken token);
    DeliveryMode GetDeliveryMode(std::string_view assetName);

    const std::filesystem::path m_package;
    const AssetPacks m_store;
    std::optional<AssetDeliveryConfig> m_config;
};

}  // namespace zarn
