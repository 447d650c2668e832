#include "client/app/assetcatalog/ResourcesLoader.h"

namespace zarn {

Task<Live<SceneObject>> ResourcesLoader::InstantiateAsync(std::string assetKey) {
    try {
        const AssetHandle<SceneObject> handle = Assets::Current().Copy(assetKey);
        m_instances.push_back(handle);
        co_await handle.Wait();
        co_return Live<SceneObject>(handle.Result().get());
    } catch (...) {
        Rethrow(assetKey, "SceneObject");
    }
}

void ResourcesLoader::Dispose() {
    for (auto& [key, handle] : std::exchange(m_handles, {})) {
        if (handle.IsValid()) handle.Release();
    }
    for (AnyAssetHandle& handle : std::exchange(m_instances, {})) {
        if (handle.IsValid()) handle.Release();
    }
}

const AnyAssetHandle* ResourcesLoader::SavedHandle(const std::string& assetKey) {
    const auto found = m_handles.find(assetKey);
    if (found == m_handles.end()) return nullptr;
    AnyAssetHandle& handle = found->second;
    if (handle.IsValid() && handle.Status() == AssetStatus::Failed) handle.Release();
    return handle.IsValid() && handle.Status() != AssetStatus::Failed ? &handle : nullptr;
}

void ResourcesLoader::Rethrow(const std::string& assetKey, std::string_view className) {
    try {
        throw;
    } catch (const AbandonedException&) {
        throw;
    } catch (const OperationCanceledException&) {
        throw OperationCanceledException("Cancel load asset-catalog asset");
    } catch (...) {
        throw AssetCatalogAssetLoadException(assetKey, className, std::current_exception());
    }
}

}  // namespace zarn
