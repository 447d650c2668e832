/*
 * Offers the loads and cache changes of the manager, with the disk work kept on the thread of the
 * cache. Asynchronous loads are handed to a Load that lives in the coroutine until it ends. The
 * cached loads check the description, post one read and block until it is done, while the built-in
 * load reads on the calling thread and leaves the cache alone. Changes of the cache are posted
 * without waiting, so their jobs hold copies of the description.
 */
#include "client/app/resources/ResourceManager.h"

#include "client/app/resources/ResourceLoad.h"
#include "core/files/FileUtils.h"
#include "platform/device/Application.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn {
namespace {

// An empty answer means no fault. The views point to literals, so they stay valid after the call.
// The name is checked because it becomes part of a path on the disk.
std::string_view FaultOf(const ResourceDescription& resource, bool compareCrc) {
    if (resource.Filename.IsEmpty()) return "field 'Resource.Filename' is null or empty";
    if (!FileUtils::StaysInsideFolder(resource.Filename))
        return "field 'Resource.Filename' leads out of its folder";
    // Without a comparison an empty checksum is accepted.
    return compareCrc && resource.Crc.IsEmpty() ? "field 'Resource.Crc' is null or empty" : "";
}

/// None where reading it failed.
std::optional<CachedCopy> WaitForCopy(BackgroundCache& background, const ResourceDescription& resource,
                                      bool compareCrc) {
    try {
        // The job captures references, which is allowed only because get() waits for it before
        // this function returns.
        return background.Post([&](auto& cache) { return CachedCopy::Read(cache, resource, compareCrc); })
            .get();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        return std::nullopt;
    }
}

void LogLoaded(std::string_view from, const ResourceDescription& resource, std::size_t size,
               const HolmvikSerializable& record) {
    HVLogger::Debug(fmt::format(
        "ResourceManager::The serializable resource loaded from {} (resource={}, resourceSize={}): {}", from,
        resource.ToString(), size, record.ToString()));
}

}  // namespace

ResourceManager::ResourceManager(std::shared_ptr<IClientEventsService> events)
    : m_events(std::move(events)),
      m_cache(std::make_unique<BackgroundCache>()),
      m_checker(std::make_unique<Worker>()) {
    Application::Current().Quitting.Add(this, &ResourceManager::OnApplicationQuit);
}

ResourceManager::~ResourceManager() {
    // Called here because the destructor of the base could no longer reach this class's
    // DisposeInternal.
    if (!IsDisposed()) Dispose();
}

void ResourceManager::DisposeInternal() {
    // Replaced and not reset, so m_cache is never null and calls after disposal still have a cache
    // to post to.
    m_cache = std::make_unique<BackgroundCache>();  // the old one finishes its work and stores its index
}

void ResourceManager::OnApplicationQuit() {
    // Waits, unlike the other changes, because the process is about to end. A cache that has not
    // begun is left alone.
    if (m_cache->HasBegun()) m_cache->Post([](auto& cache) { cache.ClearTemporaryResources(); }).wait();
}

bool ResourceManager::CheckResourceInfo(const ResourceDescription& resource, bool compareCrc) {
    const std::string_view fault = FaultOf(resource, compareCrc);
    if (!fault.empty()) HVLogger::Error(fmt::format("ResourceManager::Bad requested resource: {}", fault));
    return fault.empty();
}

// Request and token are taken by value, so they outlive the caller's temporaries while the
// coroutine is suspended.
Task<LoadResourceResult<ResourceBytes>> ResourceManager::LoadByteResourceAsync(ResourceRequest request,
                                                                               CancellationToken token) {
    Load load(*this, std::move(request), token);
    co_return co_await load.Run();
}

auto ResourceManager::LoadRecordAsync(ResourceRequest request, const RecordType& type,
                                      std::shared_ptr<Deserializer> deserializer, CancellationToken token)
    -> Task<RecordResult> {
    if (const auto connection = m_connection.lock(); connection && !deserializer) {
        // Shares ownership of the connection while pointing at its deserializer, so the connection
        // stays alive as long as the load needs it.
        deserializer = {connection, &connection->Deserializer()};
    }
    Load load(*this, std::move(request), token);
    // The order of choice is the caller's deserializer, that of the connection, then a new one.
    load.Expect(type, deserializer ? deserializer : std::make_shared<Deserializer>());
    const LoadResourceResult<ResourceBytes> result = co_await load.Run();
    // The bytes in the result are null for a record load, so the record is taken from the Load,
    // after Run has ended.
    co_return RecordResult{result.Status, result.Source, load.Record(), load.HoldsOtherClass()};
}

// Tells three failures apart: the read threw (Failed), there is no usable copy or its checksum
// differs (CacheResourceNotFound), or the copy is there but does not unzip (UnzipException).
LoadResourceResult<ResourceBytes> ResourceManager::LoadByteResource(const ResourceDescription& resource,
                                                                    bool compareCrc) {
    if (!CheckResourceInfo(resource, compareCrc)) return {Status::BadResourceInfo};
    const std::optional<CachedCopy> copy = WaitForCopy(*m_cache, resource, compareCrc);
    if (!copy) return {Status::Failed, Source::Cache};
    if (!copy->IsFound) return {Status::CacheResourceNotFound, Source::Cache};
    return {copy->Content ? Status::Success : Status::UnzipException, Source::Cache, copy->Content};
}

auto ResourceManager::LoadCachedRecord(const ResourceDescription& resource, bool compareCrc,
                                       const RecordType& type, Deserializer& deserializer) -> RecordResult {
    if (!CheckResourceInfo(resource, compareCrc)) return {Status::BadResourceInfo};
    const std::optional<CachedCopy> copy = WaitForCopy(*m_cache, resource, compareCrc);
    if (!copy) return {Status::Failed, Source::Cache};
    // Covers a copy that would not unzip as well as a missing one; CachedCopy::Read has already
    // asked the cache to remove the former.
    if (!copy->Content) return {Status::CacheResourceNotFound, Source::Cache};
    const Ref<HolmvikSerializable> record =
        DeserializeResource(*copy->Content, type, deserializer, Source::Cache);
    if (!record) {
        // Without this, later calls would find the same copy and fail on it again. The description
        // is captured by value, as nobody waits for the job.
        m_cache->Post([resource](auto& cache) { cache.Remove(resource, RemoveResourceReason::BadContent); });
        return {Status::DeserializationException, Source::Cache};
    }
    LogLoaded("cache", resource, copy->Size, *record);
    return {Status::Success, Source::Cache, record};
}

// compareCrc goes only to CheckResourceInfo here, where it makes an empty checksum a fault.
// Nothing is removed on failure, since these files come with the application.
auto ResourceManager::LoadBuiltInRecord(const ResourceDescription& resource, bool compareCrc,
                                        const RecordType& type, Deserializer& deserializer) -> RecordResult {
    if (!CheckResourceInfo(resource, compareCrc)) return {Status::BadResourceInfo};
    // Turns whatever is thrown by reading, unzipping or logging into Failed, so callers have only
    // a status to look at.
    try {
        const auto bytes = BuiltInResources::Current().Load<const std::string>(resource.Filename);
        if (!bytes) return {Status::CacheResourceNotFound, Source::BuiltIn};
        const ResourceBytes content = ResourceLoaderHelper::TryUnzip(resource, *bytes, Source::BuiltIn);
        if (!content) return {Status::UnzipException, Source::BuiltIn};
        const Ref<HolmvikSerializable> record =
            DeserializeResource(*content, type, deserializer, Source::BuiltIn);
        if (!record) return {Status::DeserializationException, Source::BuiltIn};
        LogLoaded("built-in resources", resource, bytes->size(), *record);
        return {Status::Success, Source::BuiltIn, record};
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        return {Status::Failed, Source::BuiltIn};
    }
}

// Both arguments are moved into the job, so the caller keeps no tie to them. The name is checked
// in SaveResourceToCache, but the bytes are not compared with the checksum until a load that
// compares reads them.
Task<SaveResourceToCacheResult> ResourceManager::AddResource(ResourceDescription resource,
                                                             std::string bytes) {
    return Finished(m_cache->Post([resource = std::move(resource), bytes = std::move(bytes)](auto& cache) {
        return cache.SaveResourceToCache(resource, bytes);
    }));
}

void ResourceManager::RemoveResource(const ResourceDescription& resource) {
    m_cache->Post([resource](auto& cache) { cache.Remove(resource, RemoveResourceReason::NoLongerNeeded); });
}

void ResourceManager::RemoveResources(const List<Ref<ResourceDescription>>& resources) {
    // Posts one job for each resource; the references must not be null.
    for (const Ref<ResourceDescription>& resource : resources) RemoveResource(*resource);
}

void ResourceManager::SetResourceAsTemporary(const ResourceDescription& resource) {
    m_cache->Post([resource](auto& cache) { cache.SetResourceAsTemporary(resource); });
}

void ResourceManager::SetResourceAsPersistant(const ResourceDescription& resource) {
    m_cache->Post([resource](auto& cache) { cache.SetResourceAsPersistant(resource); });
}

void ResourceManager::Clear() {
    m_cache->Post([](auto& cache) { cache.Clear(); });
}

}  // namespace zarn
