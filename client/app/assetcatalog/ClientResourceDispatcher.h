#pragma once
#include "client/app/assetcatalog/GetAssetOperations.h"
#include "client/app/assetcatalog/ResourcesCategory.h"

namespace zarn {

struct CheckUpdatesResult {
    bool HasUpdate = false;
    std::exception_ptr Exception = nullptr;

    bool HasError() const { return Exception != nullptr; }
};

struct DownloadProgress {
    /// Throws ArgumentException where more is downloaded than there is.
    DownloadProgress(std::uint64_t downloadedBytes, std::uint64_t totalBytes);

    std::uint64_t DownloadedBytes, TotalBytes;
};

/// The way to content that is published in categories. It works on catalogs and downloads for one caller at a
/// time: the next one, or new settings, cancel what runs. Failures come back in the results. Main thread
/// only.
class ClientResourceDispatcher : public IDisposable {
 public:
    using Progress = std::function<void(DownloadProgress)>;

    /// It begins with the default settings.
    ClientResourceDispatcher(std::shared_ptr<ResourceCategoryServices> categoryServices,
                             std::shared_ptr<GetAssetOperationsDispatcher> getAssetOperations);
    ~ClientResourceDispatcher() override { Dispose(); }

    /// Categories that the settings no longer list stay as they are.
    UpdateOperationResult UpdateSettings(const ResourceDispatcherCrpSettings& settings);

    bool Exist(const CategoryId& categoryId) const { return Find(categoryId) != nullptr; }
    bool IsContentAvailable(const CategoryId& categoryId) const;
    bool IsBusy() const { return m_holder != nullptr; }

    /// Whether there is something to download for these keys, or else for the whole category.
    CheckUpdatesResult CheckForUpdates(const CategoryId& categoryId, const ResourceKeys& resourceKeys);
    CheckUpdatesResult CheckForUpdates(const CategoryId& categoryId) {
        return CheckForUpdates(categoryId, {categoryId});
    }

    Task<UpdateOperationResult> UpdateCatalogs(CancellationToken token);
    /// Downloads the categories that need not be asked for. The progress may be null.
    Task<UpdateOperationResult> UpdateAllCache(Progress progress, CancellationToken token);
    Task<UpdateOperationResult> UpdateCache(CategoryId categoryId, Progress progress,
                                            CancellationToken token);

    template <class T>
    GetAssetOperationBuilder<T> GetAsset(std::string key) {
        return {m_getAssetOperations, std::move(key)};
    }
    template <class T>
    GetAssetOperationBuilder<T> GetAsset(const AssetReference<T>& reference) {
        return GetAsset<T>(reference.Key);
    }
    void ReleaseAsset(const std::string& assetKey) { m_getAssetOperations->ReleaseAsset(assetKey); }
    template <class T>
    void ReleaseAsset(const GetAssetOperation<T>& assetOperation) {
        ReleaseAsset(assetOperation.Key);
    }

    void Dispose() override { CancelHolder(); }

 private:
    class Turn;
    struct ResourceCategoryInfo {
        std::shared_ptr<ResourcesCategory> Category;
        std::int64_t DownloadSize;
    };

    std::shared_ptr<ResourcesCategory> Find(const CategoryId& categoryId) const;
    /// Of the files on the device: those that no catalog names.
    void ClearUnusedBundles() const;
    Task<UpdateOperationResult> Download(std::vector<ResourceCategoryInfo> categories, Progress progress,
                                         CancellationToken token);
    Subscription EstimateDownloadingProgress(std::function<DownloadProgress()> estimate, Progress progress);
    void CancelHolder();
    /// Logs the failure that is being handled, where the settings want that, and gives it.
    std::exception_ptr LogException(std::string_view message, std::string_view assetKey) const;

    const std::shared_ptr<ResourceCategoryServices> m_categoryServices;
    const std::shared_ptr<GetAssetOperationsDispatcher> m_getAssetOperations;
    std::vector<std::shared_ptr<ResourcesCategory>> m_categories;
    bool m_logInvalidBehaviorAttempts = false;
    std::shared_ptr<CancellationTokenSource> m_holder;
};

}  // namespace zarn
