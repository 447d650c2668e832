#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/assets/Assets.h"
#include "platform/injection/Lifecycle.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {

class AssetCatalogAssetLoadException : public Exception {
 public:
    static constexpr const char* MESSAGE = "Failed to load asset-catalog asset!";

    AssetCatalogAssetLoadException(std::string assetKey, std::string_view className, std::exception_ptr inner)
        : Exception(fmt::format("{} class: {}", MESSAGE, className), std::move(inner)),
          AssetKey(std::move(assetKey)) {}

    const std::string AssetKey;
};

/// Loads assets by their keys, each once, and holds them until it is disposed of; after that it can be used
/// again. A failure is an AssetCatalogAssetLoadException, and the next request tries anew. Cancelling ends
/// only the wait. Main thread only.
class ResourcesLoader : public IDisposable {
 public:
    ~ResourcesLoader() override { Dispose(); }

    template <class T>
    Task<std::shared_ptr<T>> LoadResourceAsync(std::string assetKey, CancellationToken token = {}) {
        try {
            const AnyAssetHandle* saved = SavedHandle(assetKey);
            const AnyAssetHandle handle =
                saved ? *saved : m_handles[assetKey] = Assets::Current().Load<T>(assetKey);
            co_await handle.Wait(token);
            co_return handle.ResultAs<T>();
        } catch (...) {
            Rethrow(assetKey, Named::TypeNameOf<T>());
        }
    }
    template <class T>
    Task<std::shared_ptr<T>> LoadResourceAsync(const AssetReference<T>& reference,
                                               CancellationToken token = {}) {
        return LoadResourceAsync<T>(reference.Key, std::move(token));
    }

    /// Everything that has the key or label; `each` gets every asset as it comes. The caller holds these.
    template <class T>
    Task<std::vector<std::shared_ptr<T>>> LoadResourcesAsync(std::string assetKey,
                                                             std::function<void(T&)> each = nullptr,
                                                             CancellationToken token = {}) {
        try {
            auto handle = Assets::Current().LoadAll<T>(assetKey, std::move(each));
            const Subscription release([&handle] { handle.Release(); });
            co_await handle.Wait(token);
            co_return *handle.Result();
        } catch (...) {
            Rethrow(assetKey, Named::TypeNameOf<T>());
        }
    }

    /// A copy of a template, without a parent. It is destroyed with the loader.
    Task<Live<SceneObject>> InstantiateAsync(std::string assetKey);

    void Dispose() override;

 private:
    [[noreturn]] static void Rethrow(const std::string& assetKey, std::string_view className);
    const AnyAssetHandle* SavedHandle(const std::string& assetKey);

    std::map<std::string, AnyAssetHandle> m_handles;
    std::vector<AnyAssetHandle> m_instances;
};

/// Hears how long loads took, in seconds.
class IResourceLoaderEventSender {
 public:
    virtual ~IResourceLoaderEventSender() = default;
    virtual void SendEvent(const std::string& assetKey, float downloadTime) = 0;
    virtual void SendEventWithError(const std::string& assetKey, float downloadTime,
                                    const std::string& errorMessage) = 0;
};

/// A loader that tells of every load but those that were cancelled.
class TrackableResourcesLoaderProxy {
 public:
    TrackableResourcesLoaderProxy(std::shared_ptr<ResourcesLoader> resourcesLoader,
                                  std::shared_ptr<IResourceLoaderEventSender> eventSender)
        : m_loader(std::move(resourcesLoader)), m_eventSender(std::move(eventSender)) {}

    template <class T>
    Task<std::shared_ptr<T>> LoadResourceAsync(std::string assetKey, CancellationToken token) {
        const auto events = m_eventSender;
        const Seconds start = RealTime();
        std::shared_ptr<T> asset;
        try {
            asset = co_await m_loader->LoadResourceAsync<T>(assetKey, token);
        } catch (const AssetCatalogAssetLoadException& failure) {
            events->SendEventWithError(assetKey, (RealTime() - start).count(), failure.Message());
            throw;
        }
        events->SendEvent(assetKey, (RealTime() - start).count());
        co_return asset;
    }
    template <class T>
    Task<std::shared_ptr<T>> LoadResourceAsync(const AssetReference<T>& reference, CancellationToken token) {
        return LoadResourceAsync<T>(reference.Key, std::move(token));
    }

 private:
    const std::shared_ptr<ResourcesLoader> m_loader;
    const std::shared_ptr<IResourceLoaderEventSender> m_eventSender;
};

}  // namespace zarn
