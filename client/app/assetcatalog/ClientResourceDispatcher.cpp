#include "client/app/assetcatalog/ClientResourceDispatcher.h"

#include "platform/assets/Assets.h"
#include "platform/tasks/Timers.h"

namespace zarn {
namespace {

constexpr std::chrono::milliseconds UPDATE_PROGRESS_PERIOD_MILLISECONDS{100};

UpdateOperationResult FailedWith(auto failure) {
    return {false, {std::make_exception_ptr(std::move(failure))}};
}

UpdateOperationResult Cancelled() {
    return FailedWith(OperationCanceledException("cancellationToken is cancelled."));
}

}  // namespace

DownloadProgress::DownloadProgress(std::uint64_t downloadedBytes, std::uint64_t totalBytes)
    : DownloadedBytes(downloadedBytes), TotalBytes(totalBytes) {
    if (downloadedBytes > totalBytes) {
        throw ArgumentException("DownloadProgress:: Downloaded bytes must be less than Total bytes.");
    }
}

/// Holds the dispatcher for as long as it exists, unless another one takes it away.
class ClientResourceDispatcher::Turn {
 public:
    Turn(ClientResourceDispatcher& dispatcher, const CancellationToken& token)
        : m_dispatcher(dispatcher),
          m_source(std::make_shared<CancellationTokenSource>(CancellationTokenSource::LinkedTo({token}))) {
        dispatcher.CancelHolder();
        dispatcher.m_holder = m_source;
    }
    ~Turn() {
        if (m_dispatcher.m_holder == m_source) m_dispatcher.m_holder = nullptr;
    }
    Turn(const Turn&) = delete;

    CancellationToken Token() const { return m_source->Token(); }

 private:
    ClientResourceDispatcher& m_dispatcher;
    const std::shared_ptr<CancellationTokenSource> m_source;
};

ClientResourceDispatcher::ClientResourceDispatcher(
    std::shared_ptr<ResourceCategoryServices> categoryServices,
    std::shared_ptr<GetAssetOperationsDispatcher> getAssetOperations)
    : m_categoryServices(std::move(categoryServices)), m_getAssetOperations(std::move(getAssetOperations)) {
    UpdateSettings({});
}

UpdateOperationResult ClientResourceDispatcher::UpdateSettings(
    const ResourceDispatcherCrpSettings& settings) {
    m_logInvalidBehaviorAttempts = settings.LogInvalidBehaviorAttempts;
    CancelHolder();
    UpdateOperationResult result{true};
    for (const ResourceCategorySettings& wanted : settings.ConfigResourceCategories) {
        try {
            if (const auto category = Find(wanted.CategoryId)) {
                result.IsSuccess &= category->UpdateSettings(settings).IsSuccess;
            } else {
                m_categories.push_back(
                    std::make_shared<ResourcesCategory>(m_categoryServices, settings, wanted.CategoryId));
            }
        } catch (...) {
            result.IsSuccess = false;
            result.Exceptions.push_back(LogException(
                "ClientResourceDispatcher:: Failed on update settings resources", wanted.CategoryId));
        }
    }
    return result;
}

bool ClientResourceDispatcher::IsContentAvailable(const CategoryId& categoryId) const {
    const auto category = Find(categoryId);
    return category && category->IsContentAvailable();
}

CheckUpdatesResult ClientResourceDispatcher::CheckForUpdates(const CategoryId& categoryId,
                                                             const ResourceKeys& resourceKeys) {
    if (!Exist(categoryId)) return {false, std::make_exception_ptr(ArgumentException("Category not found."))};
    const Turn turn(*this, {});
    try {
        return {ResourcesCategory::CheckForUpdates(resourceKeys)};
    } catch (...) {
        return {false,
                LogException("ClientResourceDispatcher:: CheckForUpdates throw exception.", categoryId)};
    }
}

Task<UpdateOperationResult> ClientResourceDispatcher::UpdateCatalogs(CancellationToken token) {
    if (token.IsCancellationRequested()) co_return Cancelled();
    const Turn turn(*this, token);
    UpdateOperationResult result{true};
    for (const auto& category : std::vector(m_categories)) {
        const UpdateOperationResult one = co_await category->UpdateCatalog(turn.Token());
        result.IsSuccess &= one.IsSuccess;
    }
    // What only a missing catalog names is still in use.
    if (result.IsSuccess) ClearUnusedBundles();
    co_return result;
}

void ClientResourceDispatcher::ClearUnusedBundles() const {
    try {
        Assets::Current().CleanCache();
    } catch (...) {
        LogException("ResourcesCategory:: Method ClearUnusedBundles failed to clear unused bundles.", "");
    }
}

Task<UpdateOperationResult> ClientResourceDispatcher::UpdateAllCache(Progress progress,
                                                                     CancellationToken token) {
    if (token.IsCancellationRequested()) co_return Cancelled();
    const Turn turn(*this, token);
    std::vector<ResourceCategoryInfo> due;
    std::vector<std::exception_ptr> sizeFailures;
    for (const auto& category : m_categories) {
        try {
            const std::int64_t size =
                category->IsCachingContentAvailable() ? category->GetDownloadResourceSize() : 0;
            if (size > 0) due.push_back({category, size});
        } catch (...) {
            sizeFailures.push_back(LogException(
                "ClientResourceDispatcher:: Failed on get update size resources", category->Category));
        }
    }
    if (due.empty()) co_return UpdateOperationResult{sizeFailures.empty(), sizeFailures};
    UpdateOperationResult result = co_await Download(std::move(due), std::move(progress), turn.Token());
    result.Exceptions.insert(result.Exceptions.begin(), sizeFailures.begin(), sizeFailures.end());
    co_return result;
}

Task<UpdateOperationResult> ClientResourceDispatcher::UpdateCache(CategoryId categoryId, Progress progress,
                                                                  CancellationToken token) {
    static constexpr std::string_view kName = "ClientResourceDispatcher";
    if (token.IsCancellationRequested()) co_return Cancelled();
    ResourceCategoryInfo due{Find(categoryId), 0};
    if (!due.Category) {
        co_return FailedWith(
            Exception(fmt::format("{0}:: Category for key: {1} not found.", kName, categoryId)));
    }
    if (!due.Category->IsContentAvailable()) {
        co_return FailedWith(Exception(fmt::format(
            "{0}:: Update content by category: {1} not available, but was requested.", kName, categoryId)));
    }
    try {
        due.DownloadSize = due.Category->GetDownloadResourceSize();
    } catch (...) {
        co_return UpdateOperationResult{false, {std::current_exception()}};
    }
    if (due.DownloadSize == 0) co_return UpdateOperationResult{true};
    const Turn turn(*this, token);
    co_return co_await Download({due}, std::move(progress), turn.Token());
}

Task<UpdateOperationResult> ClientResourceDispatcher::Download(std::vector<ResourceCategoryInfo> categories,
                                                               Progress progress, CancellationToken token) {
    std::int64_t total = 0, finished = 0;
    for (const ResourceCategoryInfo& info : categories) total += info.DownloadSize;
    const auto estimate = [&] {
        std::int64_t downloaded = finished;
        for (const auto& info : categories)
            downloaded += info.Category->GetUpdateCacheDownloadStatus().DownloadedBytes;
        return DownloadProgress(downloaded, total);
    };
    const Subscription reports = EstimateDownloadingProgress(estimate, std::move(progress));

    UpdateOperationResult result{true};
    for (const auto& [category, size] : categories) {
        try {
            const UpdateOperationResult one = co_await category->UpdateResources(token);
            result.IsSuccess &= one.IsSuccess;
            result.Exceptions.insert(result.Exceptions.end(), one.Exceptions.begin(), one.Exceptions.end());
        } catch (...) {
            result.IsSuccess = false;
            result.Exceptions.push_back(
                LogException("ClientResourceDispatcher:: Failed update cache category", category->Category));
        }
        finished += size;
    }
    co_return result;
}

Subscription ClientResourceDispatcher::EstimateDownloadingProgress(std::function<DownloadProgress()> estimate,
                                                                   Progress progress) {
    if (!progress) return {};
    return RunEvery(
        UPDATE_PROGRESS_PERIOD_MILLISECONDS, [this, estimate, progress, hasFailed = false]() mutable {
            try {
                if (!hasFailed) progress(estimate());
            } catch (...) {
                hasFailed = true;
                LogException(
                    "ClientResourceDispatcher:: Error while estimate bytes for downloading remote resources.",
                    "");
            }
        });
}

std::shared_ptr<ResourcesCategory> ClientResourceDispatcher::Find(const CategoryId& categoryId) const {
    const auto found = std::ranges::find(m_categories, categoryId, &ResourcesCategory::Category);
    return found == m_categories.end() ? nullptr : *found;
}

void ClientResourceDispatcher::CancelHolder() {
    if (const auto holder = std::exchange(m_holder, nullptr)) holder->Cancel();
}

std::exception_ptr ClientResourceDispatcher::LogException(std::string_view message,
                                                          std::string_view assetKey) const {
    if (m_logInvalidBehaviorAttempts)
        ResourceLoadingLogger::LogException(std::current_exception(), message, assetKey);
    return std::current_exception();
}

}  // namespace zarn
