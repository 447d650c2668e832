#pragma once
#include "client/app/resources/BackgroundCache.h"
#include "client/app/resources/ResourceManager.h"

// The inside of the resource manager.

namespace zarn {

/// What the cache has of a resource. A copy that cannot be unzipped is removed.
struct CachedCopy {
    static CachedCopy Read(ResourceManagerCache& cache, const ResourceDescription& resource, bool compareCrc);

    bool IsFound = false;
    std::size_t Size = 0;  // on the disk
    ResourceBytes Content;
};

/// The record that a file holds; null, and logged, where it holds none of that class. `holdsOther` is told
/// whether there is one of another.
Ref<HolmvikSerializable> DeserializeResource(HolmvikByteBuffer& content, const RecordType& type,
                                             ResourceManager::Deserializer& deserializer,
                                             LoadResourceSource source, bool* holdsOther = nullptr);

/// One resource on its way through the cache and the hosts.
class ResourceManager::Load {
 public:
    Load(ResourceManager& manager, ResourceRequest request, const CancellationToken& token);

    /// Asks for a record in place of the bytes.
    void Expect(const RecordType& type, std::shared_ptr<Deserializer> deserializer);

    Task<LoadResourceResult<ResourceBytes>> Run();
    const Ref<HolmvikSerializable>& Record() const { return m_record; }
    bool HoldsOtherClass() const { return m_holdsOtherClass; }

 private:
    using Status = LoadResourceStatus;

    /// None where the web is to be asked.
    Task<Status> FromCache();
    Task<Status> FromWeb();
    Task<Status> FromHost(const std::string& repository);
    Task<> Download(WWWResourceLoader& loader);
    Status StatusOfFailure(const WWWResourceLoader& loader);
    Task<Status> Accept(std::string downloaded, const std::string& repository);
    bool Take(ResourceBytes content, LoadResourceSource source);
    bool IsPaused() const;
    void ReportProgress(float progress) const;

    ResourceManager& m_manager;
    const ResourceRequest m_request;
    const ResourceDescription& m_resource = m_request.Resource;
    const CancellationTokenSource m_end;
    const std::int64_t m_startWaitingTime = WWWResourceLoader::Now();

    const RecordType* m_type = nullptr;
    std::shared_ptr<Deserializer> m_deserializer;

    ResourceBytes m_content;
    Ref<HolmvikSerializable> m_record;
    bool m_holdsOtherClass = false;
    /// Of hosts that could not be found or trusted: worth a report only when no other one helps.
    std::vector<ParamsPairList> m_hostErrors;
};

}  // namespace zarn
