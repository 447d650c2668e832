#pragma once
#include "client/app/resources/ResourceManager.h"
#include "client/connector/ConnectorState.h"

namespace zarn::net {

/// Has the resource manager load one file, while the connection is looked after.
class CSAbstractResourceLoader : public AbstractConnectorState {
 public:
    const ResourceDescription& ResourceInfo() const { return m_request.Resource; }
    std::string StateToString() const override { return WaitingSince(m_startWaitingTime); }

 protected:
    /// What a file in the cache that turns out to be unusable leads to.
    enum class BadCache { ReloadFromWeb, Fail };

    CSAbstractResourceLoader(ResourceRequest request, BadCache badCache, Completed onRequestCompleted,
                             RequestFailedDelegate onRequestFailed);

    /// Ends with a call of OnResourceLoaded.
    virtual Task<> StartLoading(ResourceManager& resources, ResourceRequest request,
                                CancellationToken token) = 0;
    /// `consume` is called for a file that has arrived.
    void OnResourceLoaded(LoadResourceStatus status, LoadResourceSource source,
                          const std::function<ConnectorStateErrors()>& consume);
    /// Before the connection is closed for the pause.
    virtual void OnApplicationPauseEvent() = 0;
    virtual void ToCompleted();
    virtual void ToFailed(ConnectorStateErrors error);

    void OnStart() override { BeginLoading(); }
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;

 private:
    void BeginLoading();
    Task<> Load(CancellationToken token);
    void Consume(const std::function<ConnectorStateErrors()>& consume, bool isFromCache);
    void ToReloadFromWeb();

    const ResourceRequest m_request;
    const BadCache m_badCache;
    const Completed m_onRequestCompleted;
    const RequestFailedDelegate m_onRequestFailed;
    std::int64_t m_startWaitingTime = 0;
};

class CSAbstractByteResourceLoader : public CSAbstractResourceLoader {
 protected:
    CSAbstractByteResourceLoader(const ResourceDescription& resourceInfo,
                                 WWWResourceType expectedResourceType, ResourceCategory resourceCategory,
                                 Completed onRequestCompleted, RequestFailedDelegate onRequestFailed)
        : CSAbstractResourceLoader({resourceInfo, resourceCategory, expectedResourceType},
                                   BadCache::ReloadFromWeb, std::move(onRequestCompleted),
                                   std::move(onRequestFailed)) {}

    /// BadResource where the content is unusable.
    virtual ConnectorStateErrors DoResourceLoaded(const LoadResourceResult<ResourceBytes>& result) = 0;

 private:
    Task<> StartLoading(ResourceManager& resources, ResourceRequest request, CancellationToken token) final;
};

/// For a file that holds a record of the class T.
template <class T>
class CSAbstractSerializableResourceLoader : public CSAbstractResourceLoader {
 protected:
    /// Without a deserializer of its own, the connection's reads the file and learns its entities.
    CSAbstractSerializableResourceLoader(std::shared_ptr<ResourceManager::Deserializer> context,
                                         const ResourceDescription& resourceInfo,
                                         ResourceCategory resourceCategory, Completed onRequestCompleted,
                                         RequestFailedDelegate onRequestFailed)
        : CSAbstractResourceLoader({resourceInfo, resourceCategory}, BadCache::Fail,
                                   std::move(onRequestCompleted), std::move(onRequestFailed)),
          m_context(std::move(context)) {}

    /// BadResource where the content is unusable.
    virtual ConnectorStateErrors DoResourceLoaded(const LoadResourceResult<Ref<T>>& result) = 0;

 private:
    Task<> StartLoading(ResourceManager& resources, ResourceRequest request, CancellationToken token) final {
        const auto result =
            co_await resources.LoadSerializableResourceAsync<T>(std::move(request), token, m_context);
        if (!result.HoldsOtherClass)
            co_return OnResourceLoaded(result.Status, result.Source,
                                       [&] { return DoResourceLoaded(result); });
        OnResourceLoaded(LoadResourceStatus::Success, result.Source,
                         [] { return ConnectorStateErrors::BadResource; });
    }

    const std::shared_ptr<ResourceManager::Deserializer> m_context;
};

}  // namespace zarn::net
