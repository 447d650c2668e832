#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "platform/assets/Assets.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

/// Until the active scene changes, or until the asset is released by hand.
enum class AssetLifetime { Scene, CrossScene };

/// The load of one asset. Once that is released, it gives null.
template <class T>
class GetAssetOperation {
 public:
    GetAssetOperation(std::string key, AnyAssetHandle handle)
        : Key(std::move(key)), m_handle(std::move(handle)) {}

    std::string Key;

    bool IsCompleted() const { return !m_handle.IsValid() || m_handle.IsDone(); }
    std::exception_ptr Exception() const { return m_handle.IsValid() ? m_handle.Failure() : nullptr; }
    /// Null until it has completed. A failure is logged and thrown.
    std::shared_ptr<T> GetResult() const;
    Task<std::shared_ptr<T>> GetResultAsync() const { return ResultOf(m_handle); }

 private:
    static Task<std::shared_ptr<T>> ResultOf(AnyAssetHandle handle) {
        if (!handle.IsValid()) co_return nullptr;
        co_await handle.Wait();
        co_return handle.ResultAs<T>();
    }

    AnyAssetHandle m_handle;
};

template <class T>
struct GetAssetOperationData {
    std::string Key;
    zarn::CancellationToken CancellationToken = {};  // releases the asset
    zarn::AssetLifetime AssetLifetime = zarn::AssetLifetime::Scene;
    std::function<void(std::shared_ptr<T>)> CompletedCallback = nullptr;  // gets null after a failure
};

/// Holds one load for each key. Whoever asks for a key that is held gets that load, and the token, lifetime
/// and callback of the first request stay the only ones.
class GetAssetOperationsDispatcher : public IDisposable, public EventListener {
 public:
    GetAssetOperationsDispatcher();
    ~GetAssetOperationsDispatcher() override { Dispose(); }

    template <class T>
    GetAssetOperation<T> ExecuteOperation(const GetAssetOperationData<T>& data) {
        if (const auto held = m_operations.find(data.Key); held != m_operations.end()) {
            return {data.Key, held->second.Handle};
        }
        const AssetHandle<T> handle = Assets::Current().Load<T>(data.Key);
        Hold(data.Key, handle, data.AssetLifetime, data.CancellationToken,
             [handle, completed = data.CompletedCallback] {
                 if (completed) completed(handle.Result());
             });
        return {data.Key, handle};
    }
    void ReleaseAsset(std::string assetKey);
    void Dispose() override;

    /// Logs the failure that is being handled.
    static void LogFailure(std::string_view message, std::string_view assetKey);

 private:
    struct Held {
        AnyAssetHandle Handle;
        AssetLifetime Lifetime;
        CompositeDisposable Callbacks = {};
    };

    void Hold(const std::string& key, const AnyAssetHandle& handle, AssetLifetime lifetime,
              const CancellationToken& token, std::function<void()> onCompleted);
    void OnActiveSceneChanged(const std::string& oldScene, Scene& newScene);

    std::map<std::string, Held> m_operations;
};

template <class T>
std::shared_ptr<T> GetAssetOperation<T>::GetResult() const {
    if (!m_handle.IsValid()) return nullptr;
    try {
        if (m_handle.Failure()) std::rethrow_exception(m_handle.Failure());
        return m_handle.ResultAs<T>();
    } catch (...) {
        GetAssetOperationsDispatcher::LogFailure("GetAssetOperation:: GetResult complete with exception.",
                                                 Key);
        throw;
    }
}

[[noreturn]] void ThrowOperationNotValid();

/// Says how an asset is wanted; it can be executed once:
///
///     co_await dispatcher.GetAsset<Sprite>(key).WithCancellation(token).Execute().GetResultAsync();
template <class T>
class GetAssetOperationBuilder {
 public:
    GetAssetOperationBuilder(std::shared_ptr<GetAssetOperationsDispatcher> dispatcher, std::string key)
        : m_dispatcher(std::move(dispatcher)), m_operationData({std::move(key)}) {}

    GetAssetOperationBuilder& WithCancellation(CancellationToken token) {
        GetAssetOperationData<T>& data = Data();
        token.ThrowIfCancellationRequested();
        data.CancellationToken = std::move(token);
        return *this;
    }
    GetAssetOperationBuilder& WithLifetime(AssetLifetime lifetime) {
        Data().AssetLifetime = lifetime;
        return *this;
    }
    GetAssetOperationBuilder& WithCompletedCallback(std::function<void(std::shared_ptr<T>)> callback) {
        if (!callback) throw ArgumentNullException("callback");
        Data().CompletedCallback = std::move(callback);
        return *this;
    }
    GetAssetOperation<T> Execute() {
        const GetAssetOperationData<T> data = Data();
        m_operationData.reset();
        return m_dispatcher->ExecuteOperation(data);
    }

 private:
    GetAssetOperationData<T>& Data() {
        if (!m_operationData) ThrowOperationNotValid();
        return *m_operationData;
    }

    std::shared_ptr<GetAssetOperationsDispatcher> m_dispatcher;
    std::optional<GetAssetOperationData<T>> m_operationData;
};

}  // namespace zarn
