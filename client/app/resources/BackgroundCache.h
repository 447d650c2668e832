#pragma once
#include <mutex>
#include <optional>

#include "client/app/resources/ResourceManagerCache.h"
#include "platform/threads/Worker.h"

namespace zarn {

/// The cache on a thread of its own, which does what it is given in that order. The index reaches the
/// preferences with the next frame. The cache begins with the first job; where it cannot, the run has none.
class BackgroundCache {
 public:
    /// Waits for the jobs.
    ~BackgroundCache();

    /// Runs `job(cache)`; without a cache the result is an empty one.
    template <class Job>
    auto Post(Job job) {
        Begin();
        return m_worker.Post([this, job = std::move(job)] {
            using Result = decltype(job(*m_cache));
            if (!m_cache) return Result();
            const Subscription saving([this] { m_cache->Save(); });
            return job(*m_cache);
        });
    }

    bool HasBegun() const { return static_cast<bool>(m_frames); }

 private:
    void Begin();
    void StoreIndex();

    std::optional<ResourceManagerCache> m_cache;  // the worker's
    std::mutex m_indexLock;
    std::optional<std::string> m_changedIndex;
    Subscription m_frames;
    Worker m_worker;
};

}  // namespace zarn
