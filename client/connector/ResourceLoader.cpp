/*
 * Loads one file as a connector state. OnStart starts a coroutine whose StartLoading awaits the
 * resource manager and passes the outcome to OnResourceLoaded, which ends in completion, in a
 * failure or, for some unusable cached files, in a second download. Meanwhile Update keeps
 * handling network messages, and network or application events can fail the state before the file
 * arrives. Both endings close the state before they call the owner back.
 */
#include "client/connector/ResourceLoader.h"

#include "client/app/config/ClientContext.h"
#include "client/connector/CheckInternet.h"
#include "client/connector/Connector.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {

using Error = ConnectorStateErrors;

CSAbstractResourceLoader::CSAbstractResourceLoader(ResourceRequest request, BadCache badCache,
                                                   Completed onRequestCompleted,
                                                   RequestFailedDelegate onRequestFailed)
    : m_request(std::move(request)),
      m_badCache(badCache),
      m_onRequestCompleted(std::move(onRequestCompleted)),
      m_onRequestFailed(std::move(onRequestFailed)) {}

// Runs at the start and again from ToReloadFromWeb, so the waiting time shown by StateToString
// restarts with a second download.
void CSAbstractResourceLoader::BeginLoading() {
    m_startWaitingTime = TimeUtils::GetMilliTicks();
    TaskUtils::HVForgetWithCancelling(Load(EndToken()), shared_from_this());
}

Task<> CSAbstractResourceLoader::Load(CancellationToken token) {
    try {
        // The local share keeps the manager alive across the co_await, because StartLoading
        // receives only a reference to it.
        const std::shared_ptr<ResourceManager> resources = ClientContext::ResourceManager;
        HVAsserter::AssertIsNotNull(resources, "There is no resource manager");
        // m_request is const and is copied into the by-value parameter, so it is still whole if a
        // reload needs it again.
        co_await StartLoading(*resources, m_request, token);
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
        // An exception can also come out of the owner's callbacks, which run after Close. The
        // check keeps such a case from reporting a second outcome.
        if (IsRunning()) ToFailed(Error::Failed);
    }
}

void CSAbstractResourceLoader::OnResourceLoaded(LoadResourceStatus status, LoadResourceSource source,
                                                const std::function<Error()>& consume) {
    using enum LoadResourceStatus;
    const bool isFromCache = source == LoadResourceSource::Cache;
    switch (status) {
        case Success:
            return Consume(consume, isFromCache);
        case BadResourceInfo:
        case BadServerResourceAnswer:
        case Failed:
            return ToFailed(Error::LoadingResourceFailed);
        case InconsistentCrc:
        // Damage to a cached copy leads to a new download whatever m_badCache says. The same
        // damage in a fresh download is final.
        case UnzipException:
            return isFromCache ? ToReloadFromWeb() : ToFailed(Error::BadResource);
        case WebResourceServerConnectionError:
        case WebResourceServerUnavailable:
        case WebResourceNotFound:
        case WebResourceDownloadTimeout:
        case WebResourceDownloadIdle:
        case WebResourceDownloadInterrupted:
        case AnswerReceiveTimeout:
            return ToFailed(Error::LoadingResourceTroubles);
        case InternetProviderReplaceWebResource:
            return ToFailed(Error::InternetProviderReplaceResource);
        case DeserializationException:
            // A file that cannot be deserialized is not downloaded again. The cache gets an error
            // of its own only under BadCache::Fail.
            return ToFailed(isFromCache && m_badCache == BadCache::Fail
                                ? Error::CacheResourceSerializationError
                                : Error::SerializationError);
        default:
            HVLogger::ErrorFmt("Illegal status={}", status);
            return ToFailed(Error::Failed);
    }
}

void CSAbstractResourceLoader::Consume(const std::function<Error()>& consume, bool isFromCache) {
    // Starting from BadResource makes an exception in consume count as unusable content.
    Error result = Error::BadResource;
    try {
        result = consume();
    } catch (...) {
        HVLogger::Exception(fmt::format("{}.OnResourceLoaded", ShortTypeName()), std::current_exception());
    }
    if (result == Error::Success) return ToCompleted();
    if (result != Error::BadResource) return ToFailed(result);
    // Unusable content from the cache follows m_badCache: it is either removed and downloaded
    // again, or reported while the cached file stays where it is.
    if (isFromCache)
        return m_badCache == BadCache::ReloadFromWeb ? ToReloadFromWeb()
                                                     : ToFailed(Error::CacheResourceBadContent);
    // The file came from the web, so it is removed before the failure is reported and a later
    // request does not find the same bad content.
    ClientContext::ResourceManager->RemoveResource(ResourceInfo());
    ToFailed(Error::BadResource);
}

// Removal has to come before the new loading, or the manager could serve the same cached copy
// again. Both callers get here only for a file from the cache, so a bad download cannot cause
// another round.
void CSAbstractResourceLoader::ToReloadFromWeb() {
    HVLogger::WarningFmt("{}.ToReloadFromWeb", ShortTypeName());
    ClientContext::ResourceManager->RemoveResource(ResourceInfo());
    BeginLoading();
}

void CSAbstractResourceLoader::Update() { Network().ProcessingOneReceivedMessage(); }

void CSAbstractResourceLoader::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::ConnectionError) {
        // The result of the check is not looked at: the state fails with ConnectionBroken either
        // way, but only once the check has finished.
        Add<CSCheckInternetAvailable>(
            WhileRunning([this](CheckInternetAvailableResult) { ToFailed(Error::ConnectionBroken); }));
    } else {
        ToFailed(eventType == NetworkEventType::SerializationError ? Error::SerializationError
                                                                   : Error::Failed);
    }
}

void CSAbstractResourceLoader::OnApplicationEvent(ApplicationEvent appEvent) {
    switch (appEvent) {
        case ApplicationEvent::Pause:
            OnApplicationPauseEvent();
            return NetworkConnector().NetworkDisconnect(NetworkDisconnectMode::WithExpectation);
        case ApplicationEvent::Resume:
            // The pause has closed the connection, so the loading is not carried on and the owner
            // hears of it through the failure callback.
            return ToFailed(Error::ApplicationEventResume);
        case ApplicationEvent::Quit:
            return NetworkConnector().SendMessageLogoutRequest(LogoutReason::Quit);
    }
}

void CSAbstractResourceLoader::ToCompleted() {
    Close();
    m_onRequestCompleted();
}

void CSAbstractResourceLoader::ToFailed(Error error) {
    LogFailure(error);
    Close();
    m_onRequestFailed(error);
}

Task<> CSAbstractByteResourceLoader::StartLoading(ResourceManager& resources, ResourceRequest request,
                                                  CancellationToken token) {
    const auto result = co_await resources.LoadByteResourceAsync(std::move(request), token);
    // The lambda refers to the local result. That holds because OnResourceLoaded calls it before
    // returning, and only for the status Success.
    OnResourceLoaded(result.Status, result.Source, [&] { return DoResourceLoaded(result); });
}

}  // namespace zarn::net
