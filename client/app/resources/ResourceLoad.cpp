/*
 * Carries one resource request through the cache and then the content hosts, and ends with bytes
 * or a deserialized record. Run asks FromCache first, and a status of None sends it on to FromWeb,
 * which goes from host to host through FromHost, Download and Accept. Both ways end in Take, which
 * fills m_content or m_record, so Expect has to come before Run where a record is wanted. Disk
 * work is posted to the manager's cache and checksum work to its checker. Those jobs own copies of
 * what they use, because a cancelled load may be gone before they run.
 */
#include "client/app/resources/ResourceLoad.h"

#include "client/app/ParamNames.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {
namespace {

/// The loader of one file from one host, whose log names the resource.
class WWWResourceLoaderImpl : public WWWResourceLoader {
 public:
    // FromHost builds a new loader for each host, so every host gets the full number of attempts.
    // The start of waiting is passed in, since it belongs to the whole load and is not reset
    // between hosts.
    WWWResourceLoaderImpl(const ResourceDescription& resource, const std::string& repository,
                          WWWResourceType expectedResourceType, std::int64_t startWaitingTime)
        : WWWResourceLoader(HVHttpUtils::ConstructUrl(repository, resource.Filename), expectedResourceType),
          m_resource(resource.ToString()) {
        using namespace ClientConfigurationStatic;
        using enum WWWResourceLoaderIgnoreErrors;
        m_startWaitingTime = startWaitingTime;
        ShortUrl = resource.Filename.Str();
        AttemptCount = DOWNLOADING_RESOURCE_ATTEMPT_COUNT;
        RedownloadingInterval = REDOWNLOADING_RESOURCE_INTERVAL;
        DownloadingTimeout = DOWNLOADING_RESOURCE_TIMEOUT;
        DownloadingDurationInactivity = DOWNLOADING_RESOURCE_DURATION_INACTIVITY;
        // The same three outcomes that StatusOfFailure collects in m_hostErrors; FromWeb logs them
        // once no host has helped.
        IgnoreErrors = TrustFailure | SecureChannelFailure | NameResolutionFailure;
        Options = Without(Options, WWWResourceLoaderOptions::PrintHeader);
    }

 private:
    // The activity is used twice in the text: "download" with a progress of 0.5 gives
    // "downloading" and "downloadProgress=0.50".
    void PrintTimeout(Outcome reason, std::string_view activity, float progress) const override {
        HVLogger::Warning(
            fmt::format("ResourceManager::The time allowed for {0}ing of the resource has expired "
                        "(reason={1}, url='{2}', resource={3}, {0}Progress={4:.2f})",
                        activity, reason, Url, m_resource, progress));
    }
    void PrintDownloadingFailed(const Failure& failure) const override {
        static constexpr const char* kMessage = "ResourceManager::Downloading of the resource was failed";
        // Message and parameters are the same either way; the reason of the failure decides only
        // the level.
        if (IsUnimportantError(failure.Reason))
            return HVLogger::Warning(kMessage, ParametersOf(failure, m_resource));
        HVLogger::Error(kMessage, ParametersOf(failure, m_resource));
    }
    void PrintDownloadingSuccess(std::int64_t resourceSize, std::int64_t duration) const override {
        HVLogger::Info(
            fmt::format("ResourceManager::The resource downloaded from web (url='{0}', resource={1}, "
                        "resourceSize={2}, duration={3})",
                        Url, m_resource, resourceSize, duration));
    }

    const std::string m_resource;
};

// What the checker hands back. Content is null both for a wrong checksum and for a failed unzip,
// so Accept compares Crc first to tell the two apart.
struct CheckedDownload {
    std::string Crc;
    ResourceBytes Content;
};

}  // namespace

// Has three outcomes that callers tell apart: nothing found, found but with null Content because
// it would not unzip, and found with Content. Size is that of the stored bytes before unzipping.
CachedCopy CachedCopy::Read(ResourceManagerCache& cache, const ResourceDescription& resource,
                            bool compareCrc) {
    const std::optional<std::string> bytes = cache.TryLoadResourceFromCache(resource, compareCrc);
    if (!bytes) return {};
    ResourceBytes content = ResourceLoaderHelper::TryUnzip(resource, *bytes, LoadResourceSource::Cache);
    if (!content) cache.Remove(resource, RemoveResourceReason::BadContent);
    return {true, bytes->size(), std::move(content)};
}

// A record of the wrong class is thrown and caught in here, so that it is logged in the same way
// as a failure of the deserializer, with the cause attached.
Ref<HolmvikSerializable> DeserializeResource(HolmvikByteBuffer& content, const RecordType& type,
                                             ResourceManager::Deserializer& deserializer,
                                             LoadResourceSource source, bool* holdsOther) {
    try {
        Ref<HolmvikSerializable> record = deserializer.DeserializeObject(content);
        // Types are compared by address, so even a record of a derived class is refused. The
        // static cast in ResourceManager::As relies on this exact match.
        if (record && &record->recordType() == &type) return record;
        // Also set when the deserializer returns null. An exception from DeserializeObject skips
        // this line and leaves the flag as it was.
        if (holdsOther) *holdsOther = true;
        throw InvalidCastException(
            fmt::format("Invalid cast resource type (expectedClass={}, actualClass={})", type.Name,
                        record ? record->recordType().Name : "null"));
    } catch (const std::exception&) {
        HVLogger::Exception(std::make_exception_ptr(
            ResourceManagerException("ResourceManager::Error while deserializing a object",
                                     {{CEParamNameS::Class, type.FullName}, {CEParamNameS::Source, source}},
                                     std::current_exception())));
        return nullptr;
    }
}

// Either the caller's token or the manager's own ends the load. m_resource refers into m_request
// of the same object, so a Load has to stay where it was built.
ResourceManager::Load::Load(ResourceManager& manager, ResourceRequest request, const CancellationToken& token)
    : m_manager(manager),
      m_request(std::move(request)),
      m_end(CancellationTokenSource::LinkedTo({token, manager.Cts.Token()})) {}

// A set m_type is what switches the load from bytes to a record. Only the address of the type is
// kept, so it must outlive the load, and the deserializer must not be null because Take
// dereferences it.
void ResourceManager::Load::Expect(const RecordType& type, std::shared_ptr<Deserializer> deserializer) {
    m_type = &type;
    m_deserializer = std::move(deserializer);
}

Task<LoadResourceResult<ResourceBytes>> ResourceManager::Load::Run() {
    if (!CheckResourceInfo(m_resource, true))
        co_return LoadResourceResult<ResourceBytes>{Status::BadResourceInfo};
    LoadResourceResult<ResourceBytes> result{.Source = LoadResourceSource::Cache};
    try {
        result.Status = co_await FromCache();
        if (result.Status == Status::None) {
            // Set before the hosts are asked, so that an exception on the way is reported as
            // Failed from the web and not from the cache.
            result.Source = LoadResourceSource::Web;
            result.Status = co_await FromWeb();
        }
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
        result.Status = Status::Failed;
    }
    // Stays null for a record, which the caller gets from Record().
    if (result.IsSuccess()) result.Loaded = std::move(m_content);
    co_return result;
}

auto ResourceManager::Load::FromCache() -> Task<Status> {
    const auto read = [resource = m_resource](auto& cache) {
        return CachedCopy::Read(cache, resource, true);
    };
    CachedCopy copy = co_await Finished(m_manager.m_cache->Post(read), m_end.Token());
    // A missing copy and one that would not unzip both lead on to the hosts.
    if (!copy.Content) co_return Status::None;
    // The copy had the requested checksum, so a host would send the same bytes. The load therefore
    // ends here without a download, and the copy is dropped without waiting for the disk.
    if (!Take(std::move(copy.Content), LoadResourceSource::Cache)) {
        m_manager.m_cache->Post([resource = m_resource](auto& cache) {
            cache.Remove(resource, RemoveResourceReason::BadContent);
        });
        co_return Status::DeserializationException;
    }
    ParamsPairList parameters{{CEParamNameS::Resource, m_resource},
                              {CEParamNameI::DownloadedSize, copy.Size}};
    if (m_record) parameters.Add(CEParamNameS::Contents, m_record);
    HVLogger::Debug(
        m_record
            ? "ResourceManager.LoadSerializableResourceAsync::The serializable resource loaded from cache"
            : "ResourceManager.LoadByteResourceAsync::The byte resource loaded from cache",
        parameters);
    co_return Status::Success;
}

auto ResourceManager::Load::FromWeb() -> Task<Status> {
    // The answer for an empty list of hosts. Otherwise the last host decides: if the first lacks
    // the file and the second times out, the load ends in WebResourceDownloadTimeout.
    Status status = Status::Failed;
    // value_or makes a copy that lives as long as the loop, so the manager's list may change while
    // a download is waiting.
    for (const std::string& repository :
         m_request.ResourceRepositories.value_or(m_manager.ResourceRepositories)) {
        status = co_await FromHost(repository);
        // A file that has its checksum is the same on every host.
        if (status == Status::Success || status == Status::DeserializationException) co_return status;
    }
    // Reached only when no host gave a final answer. If the first host is not trusted and the
    // second delivers, the stored error is never logged here.
    for (const ParamsPairList& error : m_hostErrors) {
        HVLogger::Error("ResourceManager::Downloading of the resource was failed from every cdn", error,
                        DebugOptions::IsExpected);
    }
    co_return status;
}

auto ResourceManager::Load::FromHost(const std::string& repository) -> Task<Status> {
    // Keeps a cancelled load from turning to the next host, even if the last download ended
    // without waiting for a frame.
    m_end.Token().ThrowIfCancellationRequested();
    const bool isBinary = m_type || m_resource.Zipped;
    WWWResourceLoaderImpl loader(m_resource, repository,
                                 isBinary ? WWWResourceType::Binary : m_request.ExpectedResourceType,
                                 m_startWaitingTime);
    co_await Download(loader);
    // Sent before the result is looked at, so failed downloads are reported too. A cancelled one
    // is not, as Download throws, and the checksum has not been compared yet.
    ResourcesEventHelper::SendEventResourceDownloading(*m_manager.m_events, loader, repository,
                                                       m_request.Category, m_resource.Crc, m_resource.Zipped);
    if (loader.Result() != WWWResourceDownloadingResult::Success) co_return StatusOfFailure(loader);
    co_return co_await Accept(loader.TakeResultBytes(), repository);
}

// Drives the loader by polling, one Update a frame. IsDone is asked before the wait, so a finished
// download does not cost another frame.
Task<> ResourceManager::Load::Download(WWWResourceLoader& loader) {
    try {
        for (;;) {
            // A pause skips only the update. The loop still waits frame by frame, so a
            // cancellation gets through.
            if (!IsPaused()) loader.Update();
            if (loader.IsDone()) co_return;
            ReportProgress(loader.Progress());
            co_await NextFrame(m_end.Token());
        }
    } catch (const OperationCanceledException&) {
        HVLogger::Warning("ResourceManager::Downloading of the resource was aborted",
                          {{CEParamNameS::Url, loader.Url},
                           {CEParamNameS::Resource, m_resource},
                           {CEParamNameF::ProgressF, loader.Progress()}});
        // Passed on, so that FromWeb does not take the cancellation for a failed host and try
        // another.
        throw;
    }
}

auto ResourceManager::Load::StatusOfFailure(const WWWResourceLoader& loader) -> Status {
    switch (loader.Result()) {
        using enum WWWResourceDownloadingResult;
        case TrustFailure:
        case SecureChannelFailure:
        case NameResolutionFailure:
            // Held back until the outcome of the other hosts is known. These three give the same
            // status as the connection errors below, which are not collected.
            m_hostErrors.push_back({{CEParamNameS::Reason, loader.Result()},
                                    {CEParamNameS::Url, loader.Url},
                                    {CEParamNameS::UrlShort, loader.ShortUrl}});
            return Status::WebResourceServerConnectionError;
        case UnknownConnectionError:
        case DnsError:
            return Status::WebResourceServerConnectionError;
        case ServerUnavailable:
            return Status::WebResourceServerUnavailable;
        case DownloadingTimeout:
            return Status::WebResourceDownloadTimeout;
        case DownloadIdle:
            return Status::WebResourceDownloadIdle;
        case DownloadInterrupted:
            return Status::WebResourceDownloadInterrupted;
        case ResourceNotFound:
            return Status::WebResourceNotFound;
        case InternetProviderReplaceResource:
            return Status::InternetProviderReplaceWebResource;
        // An outcome without a case of its own ends up here.
        default:
            return Status::Failed;
    }
}

// Checks the checksum, unzips, hands the content to Take and stores the file last, so that only a
// file that proved usable gets into the cache.
auto ResourceManager::Load::Accept(std::string downloaded, const std::string& repository) -> Task<Status> {
    // The maps of the debug tools change without a new checksum.
    const bool isVersioned = m_request.Category != ResourceCategory::MapDictionary;
    // Shared and constant, so the checker and the cache can read the same bytes on their threads
    // without a copy, even after the load has ended.
    auto bytes = std::make_shared<const std::string>(std::move(downloaded));
    auto checking = m_manager.m_checker->Post([bytes, isVersioned, resource = m_resource] {
        // An unversioned file is given the requested checksum without hashing, so both comparisons
        // pass.
        CheckedDownload checked{isVersioned ? ResourceHelper::GetBase64Md5(*bytes) : resource.Crc.Str()};
        if (resource.Crc == checked.Crc) {
            checked.Content = ResourceLoaderHelper::TryUnzip(resource, *bytes, LoadResourceSource::Web);
        }
        return checked;
    });
    CheckedDownload checked = co_await Finished(std::move(checking), m_end.Token());
    // This status lets FromWeb go on to the next host, which may have the right file.
    if (m_resource.Crc != checked.Crc) {
        HVLogger::Error(
            "ResourceManager.LoadWebResourceIterationCoroutine::Inconsistent crc of downloaded resource",
            {{CEParamNameS::Resource, m_resource},
             {CEParamNameS::Repository, repository},
             {CEParamNameS::CalculatedCrc, checked.Crc}},
            DebugOptions::IsExpected);
        co_return Status::InconsistentCrc;
    }
    if (!checked.Content) co_return Status::UnzipException;
    if (!Take(std::move(checked.Content), LoadResourceSource::Web))
        co_return Status::DeserializationException;

    // Has to stand before the save, which moves the bytes away.
    HVLogger::Debug(
        fmt::format("ResourceManager::The resource loaded from buffer (resource={}, resourceSize={}): {}",
                    m_resource.ToString(), bytes->size(), m_record ? m_record->ToString() : "Byte resource"));
    // An unversioned file is not stored, since its bytes may not fit the checksum under which it
    // would be looked up.
    if (isVersioned) {
        // Not waited for: the load succeeds even if the file cannot be written.
        m_manager.m_cache->Post([resource = m_resource, bytes = std::move(bytes)](auto& cache) {
            cache.SaveResourceToCache(resource, *bytes);
        });
    }
    // Reported only once the file is accepted. A load from the cache reports no progress.
    ReportProgress(1);
    co_return Status::Success;
}

// Content must not be null, which both callers check. Plain bytes are taken as they are; a record
// can fail, and then m_record is null.
bool ResourceManager::Load::Take(ResourceBytes content, LoadResourceSource source) {
    if (m_type)
        return (m_record = DeserializeResource(*content, *m_type, *m_deserializer, source,
                                               &m_holdsOtherClass)) != nullptr;
    m_content = std::move(content);
    return true;
}

// Without a live connection nothing counts as paused, so downloads also run before Initialize and
// after Deinitialize.
bool ResourceManager::Load::IsPaused() const {
    const auto connection = m_manager.m_connection.lock();
    return connection && connection->IsApplicationPaused();
}

void ResourceManager::Load::ReportProgress(float progress) const {
    HVSafeInvoke(m_request.OnProgress, progress);
}

}  // namespace zarn
