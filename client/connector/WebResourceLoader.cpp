/*
 * Tries a list of addresses in order, one loader at a time, driven by Update. A finished loader
 * either delivers its bytes and closes the state, or is logged and leaves room for the next
 * address on a later Update. When the last address fails, its result is turned into the error for
 * the owner. Network events end the whole attempt at once, whatever addresses are left, and so
 * does Resume unless the settings ignore it.
 */
#include "client/connector/WebResourceLoader.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/ParamNames.h"
#include "core/parameters/ParamNames.h"

namespace zarn::net {
namespace {

using Error = ConnectorStateErrors;

// Groups the results by what the owner can do about them: trouble with the server or file, trouble
// with the internet, or a replaced resource. Success never gets here, and unlisted results count
// as LoadingResourceFailed.
Error ErrorOf(WWWResourceDownloadingResult result) {
    using enum WWWResourceDownloadingResult;
    switch (result) {
        case DownloadInterrupted:
        case DownloadIdle:
        case DownloadingTimeout:
        case ServerUnavailable:
        case ResourceNotFound:
        case TrustFailure:
        case SecureChannelFailure:
            return Error::LoadingResourceTroubles;
        case UnknownConnectionError:
        case DnsError:
        case NameResolutionFailure:
            return Error::InternetTroubles;
        case InternetProviderReplaceResource:
            return Error::InternetProviderReplaceResource;
        default:
            return Error::LoadingResourceFailed;
    }
}

}  // namespace

std::string CSWebResourceLoader::StateToString() const {
    return fmt::format("(url='{}')", m_currentLoader ? m_currentLoader->Url : "null");
}

void CSWebResourceLoader::Update() {
    if (!m_currentLoader) {
        // Reached with no address left only if the list was empty, as the failure of the last
        // address is reported in OnLoaderDone.
        if (!HasAddressLeft()) return ToFailed(Error::BadResource);
        BeginNext();
    }
    m_currentLoader->Update();
    // The member is emptied first, so the next Update starts another address, while the temporary
    // keeps the loader alive until OnLoaderDone returns.
    if (m_currentLoader->IsDone()) OnLoaderDone(*std::exchange(m_currentLoader, nullptr));
}

void CSWebResourceLoader::BeginNext() {
    using namespace ClientConfigurationStatic;
    // The count moves on as the download begins, so no address is begun twice; repeated attempts
    // are left to the loader.
    m_currentLoader =
        std::make_unique<WWWResourceLoader>(m_settings.Urls[m_triedCount++], m_settings.ExpectedResourceType);
    m_currentLoader->RedownloadingInterval = REDOWNLOADING_RESOURCE_INTERVAL;
    m_currentLoader->AttemptCount = DOWNLOADING_RESOURCE_ATTEMPT_COUNT;
    m_currentLoader->DownloadingTimeout = m_settings.DownloadingResourceTimeout;
    m_currentLoader->DownloadingDurationInactivity = DOWNLOADING_RESOURCE_DURATION_INACTIVITY;
    m_currentLoader->IgnoreErrors = m_settings.IgnoreErrors;
}

void CSWebResourceLoader::OnLoaderDone(WWWResourceLoader& loader) {
    const bool hasSucceeded = loader.Result() == WWWResourceDownloadingResult::Success;
    if (!hasSucceeded || m_settings.SendEventAlways) {
        // The event also gets the address up to its last slash: "host/dir/file.bin" gives
        // "host/dir".
        ResourcesEventHelper::SendEventResourceDownloading(*m_clientEventsService, loader,
                                                           loader.Url.substr(0, loader.Url.rfind('/')),
                                                           m_settings.ResourceCategory);
    }
    if (hasSucceeded) {
        // Close resets m_currentLoader, which is already empty here, so the bytes can still be
        // taken from the loader afterwards.
        Close();
        return m_onResourceLoaderCompleted({loader.TakeResultBytes()});
    }
    HVLogger::Warning("CSWebResourceLoader.Update:: Could not load Web Resource from URL",
                      {{CEParamNameS::Url, loader.Url},
                       {CEParamNameS::DownloadingResult, loader.Result()},
                       {CEParamNameS::Error, loader.Error()},
                       {CEParamNameS::Response, loader.ResultText()}});
    // Only the last address decides the reported error; those of earlier ones are just logged.
    if (!HasAddressLeft()) ToFailed(ErrorOf(loader.Result()));
}

void CSWebResourceLoader::OnNetworkEvent(NetworkEventType eventType) {
    if (eventType == NetworkEventType::ConnectionError) return ToFailed(Error::InternetTroubles);
    ToFailed(eventType == NetworkEventType::SerializationError ? Error::SerializationError : Error::Failed);
}

void CSWebResourceLoader::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume && !m_settings.IgnoreApplicationPause)
        ToFailed(Error::ApplicationEventResume);
}

void CSWebResourceLoader::ToFailed(Error error) {
    LogFailure(error);
    Close();
    m_onResourceLoaderFailed(error);
}

}  // namespace zarn::net
