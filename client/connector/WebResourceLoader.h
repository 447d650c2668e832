/*
 * Declares a connector state that fetches one file from several possible addresses and hands its
 * content over by move. The owner gives the settings and two callbacks; one of them is called when
 * the state closes itself, and neither if it is ended from outside. Progress lives in the count of
 * tried addresses and the current loader.
 */
#pragma once
#include "client/app/analytics/ResourcesEventHelper.h"
#include "client/connector/ConnectorState.h"

namespace zarn::net {

struct CSWebResourceLoaderDownloadedData {
    std::string Bytes;
    // The same bytes without conversion or a check of their encoding; the reference lives as long
    // as this object.
    const std::string& Text() const { return Bytes; }
};

/// Downloads a file from the first of its addresses that has it, past the cache.
class CSWebResourceLoader : public AbstractConnectorState {
 public:
    using ResourceLoaderCompletedDelegate = std::function<void(CSWebResourceLoaderDownloadedData)>;

    struct Settings {
        // Tried from first to last. An empty list fails with BadResource on the first Update.
        std::vector<std::string> Urls;
        WWWResourceType ExpectedResourceType = WWWResourceType::Binary;
        zarn::ResourceCategory ResourceCategory{};
        int DownloadingResourceTimeout = 0;  // milliseconds
        WWWResourceLoaderIgnoreErrors IgnoreErrors = WWWResourceLoaderIgnoreErrors::Disable;
        /// Also of a download that succeeded.
        bool SendEventAlways = false;
        // If false, a Resume makes the download fail with ApplicationEventResume.
        bool IgnoreApplicationPause = false;
    };

    CSWebResourceLoader(Settings settings, std::shared_ptr<IClientEventsService> clientEventsService,
                        ResourceLoaderCompletedDelegate onResourceLoaderCompleted,
                        RequestFailedDelegate onResourceLoaderFailed)
        : m_settings(std::move(settings)),
          m_clientEventsService(std::move(clientEventsService)),
          m_onResourceLoaderCompleted(std::move(onResourceLoaderCompleted)),
          m_onResourceLoaderFailed(std::move(onResourceLoaderFailed)) {}

    std::string StateToString() const override;

 private:
    void OnEnd() override { m_currentLoader.reset(); }
    void Update() override;
    void OnNetworkEvent(NetworkEventType eventType) override;
    void OnApplicationEvent(ApplicationEvent appEvent) override;
    void BeginNext();
    void OnLoaderDone(WWWResourceLoader& loader);
    bool HasAddressLeft() const { return m_triedCount < m_settings.Urls.size(); }
    void ToFailed(ConnectorStateErrors error);

    const Settings m_settings;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const ResourceLoaderCompletedDelegate m_onResourceLoaderCompleted;
    const RequestFailedDelegate m_onResourceLoaderFailed;
    // Also the index of the next address to try.
    std::size_t m_triedCount = 0;
    // Empty before the first address and between two addresses.
    std::unique_ptr<WWWResourceLoader> m_currentLoader;
};

}  // namespace zarn::net
