#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/app/analytics/ResourcesEventHelper.h"
#include "client/app/resources/IResourceConnection.h"
#include "client/app/resources/ResourceHelper.h"
#include "core/tasks/Disposable.h"

namespace zarn {

class BackgroundCache;
enum class SaveResourceToCacheResult : int;
class Worker;

struct ResourceRequest {
    ResourceDescription Resource;
    ResourceCategory Category{};
    /// What is zipped or holds a record is always taken as binary.
    WWWResourceType ExpectedResourceType = WWWResourceType::Binary;
    /// In place of those of the manager.
    std::optional<std::vector<std::string>> ResourceRepositories = {};
    /// From 0 to 1, for each host anew.
    std::function<void(float)> OnProgress = nullptr;
};

/// Fetches the files that the servers name with their checksums: from the cache, else from one content host
/// after the other. What does not have its checksum is neither used nor kept.
///
///     const auto rules = co_await resources.LoadSerializableResourceAsync<ShopDictionary>(
///         {description, ResourceCategory::ShopDictionary}, token);
///     if (rules.IsSuccess()) Use(*rules.Loaded);
///
/// A load ends in a status, or in the cancellation of its token or of the manager. Main thread only; the
/// disk, checksums and unzipping have threads of their own.
class ResourceManager : public DisposableWithCts {
 public:
    using Deserializer = net::ThreadSafeSerializationManagerV2;

    explicit ResourceManager(std::shared_ptr<IClientEventsService> events);
    ~ResourceManager() override;

    /// Downloads rest while the connection says that the application is paused.
    void Initialize(std::weak_ptr<IResourceConnection> connection) { m_connection = std::move(connection); }
    void Deinitialize() { m_connection.reset(); }

    /// The content hosts, in the order in which they are tried.
    std::vector<std::string> ResourceRepositories;

    /// Whether the file has a name that stays inside a folder, and a checksum where that is compared. Logs
    /// what is wrong.
    static bool CheckResourceInfo(const ResourceDescription& resource, bool compareCrc);

    Task<LoadResourceResult<ResourceBytes>> LoadByteResourceAsync(ResourceRequest request,
                                                                  CancellationToken token);
    /// The deserializer learns the entities of the file; without one it is that of the connection.
    template <class T>
    Task<LoadResourceResult<Ref<T>>> LoadSerializableResourceAsync(
        ResourceRequest request, CancellationToken token,
        std::shared_ptr<Deserializer> deserializer = nullptr) {
        co_return As<T>(
            co_await LoadRecordAsync(std::move(request), T::Record, std::move(deserializer), token));
    }

    // These download nothing, and wait for the disk.

    LoadResourceResult<ResourceBytes> LoadByteResource(const ResourceDescription& resource, bool compareCrc);
    template <class T>
    LoadResourceResult<Ref<T>> LoadSerializableResource(const ResourceDescription& resource, bool compareCrc,
                                                        Deserializer& deserializer) {
        return As<T>(LoadCachedRecord(resource, compareCrc, T::Record, deserializer));
    }
    /// From what comes with the application.
    template <class T>
    static LoadResourceResult<Ref<T>> LoadSerializableEngineResource(const ResourceDescription& resource,
                                                                     bool compareCrc,
                                                                     Deserializer& deserializer) {
        return As<T>(LoadBuiltInRecord(resource, compareCrc, T::Record, deserializer));
    }

    // Changes of the cache. Every later load sees them.

    Task<SaveResourceToCacheResult> AddResource(ResourceDescription resource, std::string bytes);
    /// For what turned out to be unusable: the next load downloads it.
    void RemoveResource(const ResourceDescription& resource);
    void RemoveResources(const List<Ref<ResourceDescription>>& resources);
    /// A temporary one is kept until the application quits.
    void SetResourceAsTemporary(const ResourceDescription& resource);
    void SetResourceAsPersistant(const ResourceDescription& resource);
    void Clear();

 private:
    using Source = LoadResourceSource;
    using Status = LoadResourceStatus;
    class Load;
    using RecordResult = LoadResourceResult<Ref<HolmvikSerializable>>;

    template <class T>
    static LoadResourceResult<Ref<T>> As(const RecordResult& result) {
        return {result.Status, result.Source, boost::static_pointer_cast<T>(result.Loaded),
                result.HoldsOtherClass};
    }
    Task<RecordResult> LoadRecordAsync(ResourceRequest request, const RecordType& type,
                                       std::shared_ptr<Deserializer> deserializer, CancellationToken token);
    RecordResult LoadCachedRecord(const ResourceDescription& resource, bool compareCrc,
                                  const RecordType& type, Deserializer& deserializer);
    static RecordResult LoadBuiltInRecord(const ResourceDescription& resource, bool compareCrc,
                                          const RecordType& type, Deserializer& deserializer);
    void OnApplicationQuit();
    void DisposeInternal() override;

    const std::shared_ptr<IClientEventsService> m_events;
    std::weak_ptr<IResourceConnection> m_connection;
    std::unique_ptr<BackgroundCache> m_cache;
    std::unique_ptr<Worker> m_checker;  // of what was downloaded
};

}  // namespace zarn
