#pragma once
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

#include "platform/assets/AssetCache.h"
#include "platform/reactive/Observable.h"
#include "platform/tasks/Waits.h"

namespace zarn {

enum class AssetStatus { None, Succeeded, Failed };

struct DownloadStatus {
    std::int64_t TotalBytes = 0, DownloadedBytes = 0;
    bool IsDone = false;
};

namespace detail {

/// Work on assets that several handles refer to.
struct AssetOperation {
    explicit AssetOperation(std::type_index type) : Type(type) {}
    void Finish(AssetStatus status, std::exception_ptr failure = nullptr);
    void Release();

    const std::type_index Type;  // of the result
    int References = 1;
    AssetStatus Status = AssetStatus::None;
    std::shared_ptr<void> Result;
    std::exception_ptr Failure;
    std::vector<std::shared_ptr<AssetDownload>> Downloads;
    float DeliveryProgress = 0;
    std::function<void()> Undo;  // when nobody refers to the result any more
    CancellationTokenSource Life;
    TaskCompletionSource<> End;
    Subject<Nothing> Completed;
};

}  // namespace detail

/// Refers to the loading of an asset, and to the asset once it is there. Copies refer to the same one. Every
/// load that was asked for is released once, by any of the handles; after the last release all of them are
/// invalid, and using one throws InvalidOperationException.
class AnyAssetHandle {
 public:
    AnyAssetHandle() = default;
    explicit AnyAssetHandle(std::shared_ptr<detail::AssetOperation> operation)
        : m_operation(std::move(operation)) {}

    bool IsValid() const { return m_operation && m_operation->References > 0; }
    bool IsDone() const { return Status() != AssetStatus::None; }
    AssetStatus Status() const { return Get().Status; }
    /// Why the loading failed; none when it did not.
    const std::exception_ptr& Failure() const { return Get().Failure; }
    /// From 0 to 1, in bytes where files are loaded from the web.
    double Progress() const;
    DownloadStatus Download() const;

    /// The callback runs at the end of the loading, however it ends; one frame later when that has been.
    Subscription OnCompleted(std::function<void()> callback) const;
    /// Fails as the loading does; cancelling ends only the wait.
    Task<> Wait(CancellationToken token = {}) const;
    void Release();

    /// Null before the end and after a failure. Another class than the one that was loaded throws
    /// InvalidCastException.
    template <class T>
    std::shared_ptr<T> ResultAs() const {
        const detail::AssetOperation& operation = Get();
        if (!operation.Result) return nullptr;
        if (operation.Type != typeid(T)) throw InvalidCastException("The asset is of another class");
        return std::static_pointer_cast<T>(operation.Result);
    }

 private:
    detail::AssetOperation& Get() const;

    std::shared_ptr<detail::AssetOperation> m_operation;
};

template <class T>
class AssetHandle : public AnyAssetHandle {
 public:
    using AnyAssetHandle::AnyAssetHandle;
    std::shared_ptr<T> Result() const { return ResultAs<T>(); }
};

}  // namespace zarn
