#pragma once
#include <functional>
#include <map>

#include "client/app/assetcatalog/ResourceLoadingLogger.h"
#include "platform/assets/AssetHandle.h"

namespace zarn {

struct UpdateOperationResult {
    bool IsSuccess = false;
    std::vector<std::exception_ptr> Exceptions = {};
};

/// Whether the content of a Custom category may be used.
using ResourceDownloadCondition = std::function<bool()>;

/// The conditions that settings can name.
class AvailableContentConditionFactory {
 public:
    void Add(std::string name, ResourceDownloadCondition condition) {
        m_conditions[name] = std::move(condition);
    }
    /// Null, and logged, for an unknown name.
    ResourceDownloadCondition Create(const std::string& categoryConditionName) const;

 private:
    std::map<std::string, ResourceDownloadCondition> m_conditions;
};

/// What all categories work with.
struct ResourceCategoryServices {
    ResourceCategoryServices(std::shared_ptr<AssetCatalogRemoteCatalogLoader> catalogLoader,
                             std::shared_ptr<AssetCatalogCdnLinkOverrider> linkOverrider,
                             std::shared_ptr<ResourceLoadingLogger> loadingLogger,
                             std::shared_ptr<AvailableContentConditionFactory> conditions)
        : CatalogLoader(std::move(catalogLoader)),
          LinkOverrider(std::move(linkOverrider)),
          LoadingLogger(std::move(loadingLogger)),
          Conditions(std::move(conditions)) {}

    const std::shared_ptr<AssetCatalogRemoteCatalogLoader> CatalogLoader;
    const std::shared_ptr<AssetCatalogCdnLinkOverrider> LinkOverrider;
    const std::shared_ptr<ResourceLoadingLogger> LoadingLogger;
    const std::shared_ptr<AvailableContentConditionFactory> Conditions;
};

/// One group of downloadable content: its catalog, and the assets that have its name as their label.
class ResourcesCategory {
 public:
    /// The settings must have the category.
    ResourcesCategory(std::shared_ptr<ResourceCategoryServices> services,
                      const ResourceDispatcherCrpSettings& settings, CategoryId category);

    const CategoryId Category;

    bool IsContentAvailable() const;
    /// Whether it is downloaded without being asked for.
    bool IsCachingContentAvailable() const;

    /// Fails where they lack the category, or name an unknown condition for it.
    UpdateOperationResult UpdateSettings(const ResourceDispatcherCrpSettings& settings);
    Task<UpdateOperationResult> UpdateCatalog(CancellationToken token);

    // These throw InvalidOperationException for keys that no catalog has.

    static bool CheckForUpdates(const ResourceKeys& keys) { return GetUpdateEstimatedSize(keys) > 0; }
    std::int64_t GetDownloadResourceSize() const { return GetUpdateEstimatedSize({Category}); }
    Task<UpdateOperationResult> UpdateResources(CancellationToken token);

    /// Of the download that runs; all zero without one.
    DownloadStatus GetUpdateCacheDownloadStatus() const;

 private:
    static std::int64_t GetUpdateEstimatedSize(const ResourceKeys& keys);
    Task<bool> UpdateContentCatalogAsync(CancellationToken token);
    bool CheckCondition() const;
    /// Of the failure that is being handled.
    void LogException(std::string_view message, std::string_view assetKey) const;

    const std::shared_ptr<ResourceCategoryServices> m_services;
    ResourceCategorySettings m_settings;
    std::vector<std::string> m_cdnUrls;
    bool m_logInvalidBehaviorAttempts = false;
    ResourceDownloadCondition m_availableContentCondition;
    AnyAssetHandle m_cacheUpdatingOperation;
};

namespace LoadingResourceUtils {

/// "12.5"; at least "0.1".
std::string SizeFormatInMb(std::uint64_t sizeInBytes);

}  // namespace LoadingResourceUtils
}  // namespace zarn
