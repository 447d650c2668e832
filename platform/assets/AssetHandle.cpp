#include "platform/assets/AssetHandle.h"

#include "platform/tasks/Timers.h"

namespace zarn {

void detail::AssetOperation::Finish(AssetStatus status, std::exception_ptr failure) {
    if (Status != AssetStatus::None) return;
    Status = status;
    Failure = failure;
    Completed.OnNext({});
    if (failure) {
        End.TrySetException(failure);
    } else {
        End.TrySetResult();
    }
}

void detail::AssetOperation::Release() {
    if (--References > 0) return;
    Life.Cancel();
    if (const auto undo = std::exchange(Undo, nullptr)) undo();
    Result = nullptr;
    Downloads.clear();
}

detail::AssetOperation& AnyAssetHandle::Get() const {
    if (!IsValid()) throw InvalidOperationException("The asset handle is released or was never filled");
    return *m_operation;
}

DownloadStatus AnyAssetHandle::Download() const {
    DownloadStatus status{.IsDone = IsDone()};
    for (const auto& download : m_operation->Downloads) {
        const std::int64_t loaded = download->DownloadedBytes();
        status.DownloadedBytes += loaded;
        status.TotalBytes += std::max(download->Size, loaded);
    }
    return status;
}

double AnyAssetHandle::Progress() const {
    if (IsDone()) return 1;
    const DownloadStatus status = Download();
    return status.TotalBytes == 0 ? Get().DeliveryProgress
                                  : static_cast<double>(status.DownloadedBytes) / status.TotalBytes;
}

Subscription AnyAssetHandle::OnCompleted(std::function<void()> callback) const {
    if (!IsDone()) return Get().Completed.Subscribe([callback](Nothing) { callback(); });
    const auto stop = std::make_shared<CancellationTokenSource>();
    RunAfter(Seconds(0), std::move(callback), stop->Token());
    return Subscription([stop] { stop->Cancel(); });
}

Task<> AnyAssetHandle::Wait(CancellationToken token) const {
    const Task<> end = Get().End.Task();
    co_await WithCancellation(end, std::move(token));
}

void AnyAssetHandle::Release() {
    const auto operation = m_operation;  // the release may end this handle
    Get();
    operation->Release();
}

}  // namespace zarn
