/*
 * Opens the cache on the worker's thread and brings its index back to the frame loop, which writes
 * it to the preferences. The two sides meet in m_changedIndex, under m_indexLock.
 */
#include "client/app/resources/BackgroundCache.h"

#include "client/app/config/ClientPrefs.h"

namespace zarn {
namespace {

// Guards both the caller's part of Begin and the worker's. After a failure in either, m_cache
// stays empty and jobs give empty results.
void Initializing(const std::function<void()>& action) {
    try {
        action();
    } catch (const ResourceCacheIgnoreException&) {
        HVLogger::Warning("ResourceManager::Initialize Cache: " +
                          DescribeException(std::current_exception()));
    } catch (...) {
        HVLogger::Exception("ResourceManager::Initialize Cache", std::current_exception());
    }
}

}  // namespace

BackgroundCache::~BackgroundCache() {
    if (!HasBegun()) return;
    // The worker keeps the order of its jobs, so waiting for an empty one waits for all before it.
    // The index they left is then stored here, since no later frame will do it.
    m_worker.Post([] {}).wait();
    StoreIndex();
}

void BackgroundCache::Begin() {
    if (HasBegun()) return;
    // Set before anything can fail, so a failed start is not tried again.
    m_frames = FrameLoop::Current().Add(FramePoint::LateUpdate, FrameOrder::Last, [this] { StoreIndex(); });
    Initializing([this] {
        using namespace ResourceHelper;
        const auto keepIndex = [this](std::string index) {
            const std::lock_guard lock(m_indexLock);
            m_changedIndex = std::move(index);
        };
        // The paths and the old index are read here, not in the job, because GetPersistentDataPath
        // belongs to the main thread.
        m_worker.Post([this, keepIndex, root = GetPersistentDataPath(CACHED_RESOURCES_PATH),
                       temporaryRoot = GetPersistentDataPath(TEMPORARY_CACHED_RESOURCES_PATH),
                       index = ClientPrefs::Instance().GetKey(PrefKeysS::CachedResources)] {
            Initializing([&] { m_cache.emplace(root, temporaryRoot, index, keepIndex); });
        });
    });
}

void BackgroundCache::StoreIndex() {
    const std::lock_guard lock(m_indexLock);
    // Taking the value out writes each index once; of several changes within a frame only the last
    // is stored.
    if (const auto index = std::exchange(m_changedIndex, std::nullopt)) {
        ClientPrefs::Instance().SetKey(PrefKeysS::CachedResources, *index);
    }
}

}  // namespace zarn
