#include "client/app/assetcatalog/ResourcesCategory.h"

#include "client/app/ParamNames.h"
#include "core/logging/PackagesLogger.h"
#include "platform/assets/Assets.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

void LogCatalogLoadingErrors(const AssetCatalogRemoteCatalogLoader::Attempts& attempts) {
    for (const RemoteCatalogLoadingInfo& attempt : attempts) {
        if (attempt.Success) continue;
        const ParamsPairList parameters{{"Repository", attempt.CdnLink},
                                        {"AssetKey", attempt.AssetKey},
                                        {"Url", attempt.CatalogPath},
                                        {"AssetCatalogStage", attempt.Stage},
                                        {"AssetCatalogCatalogVersion", attempt.Version}};
        if (attempt.OperationException) {
            HVPackagesLoggerAdapter().Exception(attempt.OperationException, parameters);
        } else {
            HVLogger::Error(attempt.ErrorMessage, parameters);
        }
    }
}

}  // namespace

ResourceDownloadCondition AvailableContentConditionFactory::Create(
    const std::string& categoryConditionName) const {
    if (const auto found = m_conditions.find(categoryConditionName); found != m_conditions.end())
        return found->second;
    HVLogger::Error("AvailableContentConditionFactory.Create:: Condition not found!",
                    {{CEParamNameS::ConditionName, categoryConditionName}});
    return nullptr;
}

ResourcesCategory::ResourcesCategory(std::shared_ptr<ResourceCategoryServices> services,
                                     const ResourceDispatcherCrpSettings& settings, CategoryId category)
    : Category(std::move(category)), m_services(std::move(services)) {
    const UpdateOperationResult result = UpdateSettings(settings);
    if (!result.Exceptions.empty()) std::rethrow_exception(result.Exceptions.front());
}

UpdateOperationResult ResourcesCategory::UpdateSettings(const ResourceDispatcherCrpSettings& settings) {
    const ResourceCategorySettings* own = settings.Find(Category);
    if (!own)
        return {false, {std::make_exception_ptr(ArgumentNullException("Category settings not found."))}};
    own->Validate();
    m_settings = *own;
    m_cdnUrls = settings.CdnLinks;
    m_logInvalidBehaviorAttempts = settings.LogInvalidBehaviorAttempts;
    const bool isCustom = own->DownloadMode == DownloadMode::Custom;
    m_availableContentCondition = isCustom ? m_services->Conditions->Create(own->ConditionName) : nullptr;
    return {!isCustom || m_availableContentCondition};
}

bool ResourcesCategory::IsContentAvailable() const {
    return m_settings.IsEnabled && (m_settings.DownloadMode != DownloadMode::Custom || CheckCondition());
}

bool ResourcesCategory::IsCachingContentAvailable() const {
    return m_settings.DownloadMode != DownloadMode::OnDemand && IsContentAvailable();
}

bool ResourcesCategory::CheckCondition() const {
    try {
        return m_availableContentCondition && m_availableContentCondition();
    } catch (...) {
        LogException("ResourcesCategory:: Condition for category complete work with error.", Category);
        return false;
    }
}

Task<UpdateOperationResult> ResourcesCategory::UpdateCatalog(CancellationToken token) {
    try {
        token.ThrowIfCancellationRequested();
        co_return UpdateOperationResult{co_await UpdateContentCatalogAsync(token)};
    } catch (...) {
        co_return UpdateOperationResult{false, {std::current_exception()}};
    }
}

Task<bool> ResourcesCategory::UpdateContentCatalogAsync(CancellationToken token) {
    AssetCatalogRemoteCatalogLoader::Attempts attempts;
    const RemoteCatalogRequest request{m_cdnUrls, m_settings.Version, EnumText(m_settings.Stage), Category};
    const bool isLoaded =
        co_await m_services->CatalogLoader->TryLoadRemoteCatalogAsync(attempts, request, token);
    m_services->LoadingLogger->SendResourceDownloadEventForCatalog(attempts);
    if (!isLoaded) m_services->LoadingLogger->SendEventResourceDownloadFailed(request.Links);
    if (m_logInvalidBehaviorAttempts) LogCatalogLoadingErrors(attempts);
    co_return isLoaded;
}

std::int64_t ResourcesCategory::GetUpdateEstimatedSize(const ResourceKeys& keys) {
    try {
        return Assets::Current().DownloadSize(keys);
    } catch (...) {
        throw InvalidOperationException("Obtaining the download size failed!", std::current_exception());
    }
}

Task<UpdateOperationResult> ResourcesCategory::UpdateResources(CancellationToken token) {
    static constexpr const char* kFailed = "ResourcesCategory:: Failed to load remote resources";
    token.ThrowIfCancellationRequested();
    ContentDownload download{.EstimatedSize = GetDownloadResourceSize()};
    AnyAssetHandle handle = m_cacheUpdatingOperation = Assets::Current().Download({Category});
    const Subscription end([&] {
        download.CdnLink = m_services->LinkOverrider->GetLink();
        m_services->LoadingLogger->SendEventResourceDownloading(m_settings, download);
        handle.Release();
    });
    const Seconds start = GameTime();
    try {
        co_await handle.Wait(token);
    } catch (const std::exception&) {
        LogException(kFailed, Category);
        download.ErrorMessage = DescribeException(std::current_exception());
        co_return UpdateOperationResult{
            false, {std::make_exception_ptr(Exception(kFailed, std::current_exception()))}};
    }
    download.DownloadTime = (GameTime() - start).count();
    download.Success = true;
    co_return UpdateOperationResult{true};
}

DownloadStatus ResourcesCategory::GetUpdateCacheDownloadStatus() const {
    return m_cacheUpdatingOperation.IsValid() ? m_cacheUpdatingOperation.Download() : DownloadStatus();
}

void ResourcesCategory::LogException(std::string_view message, std::string_view assetKey) const {
    if (m_logInvalidBehaviorAttempts)
        ResourceLoadingLogger::LogException(std::current_exception(), message, assetKey);
}

std::string LoadingResourceUtils::SizeFormatInMb(std::uint64_t sizeInBytes) {
    constexpr float kMegabyte = 1 << 20;
    return fmt::format("{:.1f}", std::max(static_cast<float>(sizeInBytes) / kMegabyte, 0.1f));
}

}  // namespace zarn
