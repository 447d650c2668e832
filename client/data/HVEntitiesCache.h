#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "client/sound/ParamNames.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/FrameTime.h"
#include "platform/tasks/Timers.h"
#include "platform/values/Containers.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

namespace HVEntitiesCacheUtils {

/// "[1, 2]"
std::string IdsText(const Set<int>& ids);
/// Whether they are the same; logs the two where they are not.
bool CompareIds(const Set<int>& idsInRequest, const Set<int>& idsInAnswer, std::string_view errorMessage);

}  // namespace HVEntitiesCacheUtils

/// What the server has said of others, by their ids. All ids that are asked for within a moment go into one
/// request, and none that is on its way is asked for again. An id that the answer lacks is logged and gets
/// the default; a failure of the request reaches all who wait for it. A caller's token ends only its own
/// wait. Main thread only.
template <class T>
class HVEntitiesCache : public IInitializable, public DisposableWithCts {
 public:
    using Entities = Map<int, T>;
    using DownloaderDelegate = std::function<Task<Entities>(Set<int> idsToDownload, CancellationToken)>;
    using DefaultConstructorDelegate = std::function<T(int id)>;
    using FreshCheckerDelegate = std::function<bool(int id)>;

    static constexpr std::chrono::milliseconds kBatchInterval{32};

    explicit HVEntitiesCache(DownloaderDelegate downloader, FreshCheckerDelegate freshChecker = nullptr,
                             DefaultConstructorDelegate defaultConstructor = nullptr)
        : m_downloader(std::move(downloader)),
          m_freshChecker(std::move(freshChecker)),
          m_defaultConstructor(std::move(defaultConstructor)) {}
    ~HVEntitiesCache() override {
        if (!IsDisposed()) Dispose();
    }

    /// Nothing is asked for before this.
    void Initialize() override {
        m_batcher = RunEvery(kBatchInterval, [this] { BatchRequests(); }, FrameClock::Real);
    }

    Task<T> GetAsync(int id, CancellationToken token, bool isFromCache = true);
    /// Gives exactly the ids that were asked for.
    Task<Entities> GetManyAsync(Set<int> ids, CancellationToken token, bool isFromCache = true);
    /// `data` gets what is stored even where that is stale, and the result therefore false.
    bool TryGetFromCache(int id, T& data) const;
    bool IsDownloading(int id) const { return m_downloads.contains(id); }

    /// Drops what is stale.
    void CleanUp() {
        std::erase_if(m_cachedData, [this](const auto& entry) { return !IsFresh(entry.second); });
    }
    /// Drops one or all; what is on its way is stored when it comes.
    void ResetCache(std::optional<int> id = {}) {
        std::erase_if(m_cachedData, [id](const auto& entry) { return !id || entry.first == id; });
    }

 protected:
    void DisposeInternal() override;

    std::optional<Seconds> m_timeToLive;

 private:
    struct Entry {
        T Data;
        Seconds LastGetTime;
    };
    struct Batch {
        Set<int> Ids;
        TaskCompletionSource<std::shared_ptr<const Entities>> Answer;
    };
    using Download = Task<std::shared_ptr<const Entities>>;

    bool IsFresh(const Entry& entry) const {
        return !m_timeToLive || RealTime() - entry.LastGetTime < *m_timeToLive;
    }
    T Default(int id) const { return m_defaultConstructor ? m_defaultConstructor(id) : T(); }

    Download DownloadOf(int id) {
        return IsDownloading(id) ? m_downloads[id]->Answer.Task() : PutDownloadToBatch(id);
    }
    Download PutDownloadToBatch(int id);
    void BatchRequests() {
        if (m_nextBatch) TaskUtils::HVForget(Send(std::move(m_nextBatch)));
    }
    Task<> Send(std::shared_ptr<Batch> batch);
    void Finish(const std::shared_ptr<Batch>& batch, Entities answer, std::exception_ptr failure = nullptr);

    const DownloaderDelegate m_downloader;
    const FreshCheckerDelegate m_freshChecker;
    const DefaultConstructorDelegate m_defaultConstructor;
    std::map<int, Entry> m_cachedData;
    std::map<int, std::shared_ptr<Batch>> m_downloads;
    std::shared_ptr<Batch> m_nextBatch;
    Subscription m_batcher;
};

/// One whose entries are served only for some time after they came.
template <class T>
class HVEntitiesCacheWithTimeToLive : public HVEntitiesCache<T> {
    using Base = HVEntitiesCache<T>;

 public:
    HVEntitiesCacheWithTimeToLive(Base::DownloaderDelegate downloader, Seconds timeToLive,
                                  Seconds cleanUpInterval, Base::FreshCheckerDelegate freshChecker = nullptr,
                                  Base::DefaultConstructorDelegate defaultConstructor = nullptr)
        : Base(std::move(downloader), std::move(freshChecker), std::move(defaultConstructor)),
          m_cleanUpInterval(cleanUpInterval) {
        this->m_timeToLive = timeToLive;
    }

    void Initialize() override {
        Base::Initialize();
        m_cleaner = RunEvery(m_cleanUpInterval, [this] { this->CleanUp(); }, FrameClock::Real);
    }

 private:
    void DisposeInternal() override {
        Base::DisposeInternal();
        m_cleaner.Dispose();
    }

    const Seconds m_cleanUpInterval;
    Subscription m_cleaner;
};

template <class T>
Task<T> HVEntitiesCache<T>::GetAsync(int id, CancellationToken token, bool isFromCache) {
    if (T data{}; isFromCache && !IsDownloading(id) && TryGetFromCache(id, data)) co_return data;
    const auto answer =
        co_await WithCancellation(isFromCache ? DownloadOf(id) : PutDownloadToBatch(id), token);
    if (const T* data = answer->Find(id)) co_return *data;
    if (this->IsDisposed()) co_return Default(id);  // the game ends meanwhile
    HVLogger::Error("HVEntitiesCache.GetAsync::Downloaded data does not contain requested id",
                    {{CEParamNameI::EntityId, id}});
    co_return Default(id);
}

template <class T>
auto HVEntitiesCache<T>::GetManyAsync(Set<int> ids, CancellationToken token, bool isFromCache)
    -> Task<Entities> {
    Entities result{Present};
    std::vector<std::pair<int, Download>> awaited;
    for (const int id : ids) {
        if (T data{}; isFromCache && TryGetFromCache(id, data)) {
            result.Add(id, std::move(data));
        } else {
            awaited.emplace_back(id, DownloadOf(id));
        }
    }
    Set<int> answered = ids;
    for (const auto& [id, download] : awaited) {
        const auto answer = co_await WithCancellation(download, token);
        const T* data = answer->Find(id);
        result.Add(id, data ? *data : Default(id));
        if (!data) answered.Remove(id);
    }
    if (answered.Count() < ids.Count() && !this->IsDisposed()) {
        HVLogger::Error("Unknown error in HVEntitiesCache. There should be no IDs to download at this point");
        HVEntitiesCacheUtils::CompareIds(ids, answered, "Can not return all requested data");
    }
    co_return result;
}

template <class T>
bool HVEntitiesCache<T>::TryGetFromCache(int id, T& data) const {
    const auto found = m_cachedData.find(id);
    if (found == m_cachedData.end()) return false;
    data = found->second.Data;
    return m_freshChecker ? m_freshChecker(id) : IsFresh(found->second);
}

template <class T>
auto HVEntitiesCache<T>::PutDownloadToBatch(int id) -> Download {
    if (!m_nextBatch) m_nextBatch = std::make_shared<Batch>();
    m_nextBatch->Ids.Add(id);
    m_downloads[id] = m_nextBatch;
    const Download download = m_nextBatch->Answer.Task();
    if (IsDisposed()) Finish(std::exchange(m_nextBatch, nullptr), {});
    return download;
}

template <class T>
Task<> HVEntitiesCache<T>::Send(std::shared_ptr<Batch> batch) {
    Entities answer;
    std::exception_ptr failure;
    try {
        const CancellationToken life = Cts.Token();
        answer = co_await WithCancellation(m_downloader(batch->Ids, life), life);
    } catch (const OperationCanceledException&) {
        // Without an end of the cache, the session has been lost: nothing is known of them.
        if (!IsDisposed()) failure = std::current_exception();
        HVLogger::Warning(
            failure ? "Downloading was cancelled" : "Downloading was cancelled because cache is disposed",
            {{CEParamNameS::Args, HVEntitiesCacheUtils::IdsText(batch->Ids)}});
    } catch (...) {
        failure = std::current_exception();
        HVLogger::Exception("HVEntitiesCache.HandleDownloadingAsync::Exception during downloading data",
                            failure);
    }
    Finish(batch, std::move(answer), failure);
}

/// The answer is stored before anybody goes on.
template <class T>
void HVEntitiesCache<T>::Finish(const std::shared_ptr<Batch>& batch, Entities answer,
                                std::exception_ptr failure) {
    std::erase_if(m_downloads, [&](const auto& download) { return download.second == batch; });
    for (const auto& [id, data] : answer) m_cachedData.insert_or_assign(id, Entry{data, RealTime()});
    if (answer.IsEmpty()) {
        HVLogger::Warning("HVEntitiesCache.GetAsync::Can not load entities! Downloaded data is empty",
                          {{CEParamNameS::Args, HVEntitiesCacheUtils::IdsText(batch->Ids)}});
    }
    if (failure) {
        batch->Answer.TrySetException(failure);
    } else {
        batch->Answer.TrySetResult(std::make_shared<const Entities>(std::move(answer)));
    }
}

template <class T>
void HVEntitiesCache<T>::DisposeInternal() {
    HVLogger::Info("HVEntitiesCache.Dispose");
    m_batcher.Dispose();
    if (m_nextBatch) Finish(std::exchange(m_nextBatch, nullptr), {});
}

}  // namespace zarn
