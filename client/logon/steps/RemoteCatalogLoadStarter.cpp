#include "client/logon/steps/RemoteCatalogLoadStarter.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/data/shop/OffersData.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/CurrentBundleVersion.h"
#include "platform/assets/Assets.h"

namespace zarn::net {
namespace {

constexpr Seconds kTimeoutOfLink(30);

ParamsPairList CreateParamsPairList(const RemoteCatalogLoadingInfo& info, const std::string& category) {
    ParamsPairList parameters{
        {CEParamNameS::FileType, RemoteCatalogLoadStarter::CATALOG_FILE_TYPE},
        {CEParamNameS::AssetCatalogVersion, CurrentBundleVersion::REMOTE_CATALOG_VERSION},
        {CEParamNameS::ResourceCategory, category},
        {CEParamNameF::DownloadTime, info.DownloadTime},
        {CEParamNameS::Result, info.Success ? "Succeeded" : "Failed"}};
    for (const auto& [name, value] : {std::pair{CEParamNameS::AssetKey, info.AssetKey},
                                      {CEParamNameS::CdnLink, info.CdnLink},
                                      {CEParamNameS::DownloadLink, info.CatalogPath},
                                      {CEParamNameS::AssetCatalogStage, info.Stage},
                                      {CEParamNameS::ErrorMessage, info.ErrorMessage}}) {
        if (!value.empty()) parameters.Add(name, value);
    }
    return parameters;
}

}  // namespace

RemoteCatalogLoadStarter::RemoteCatalogLoadStarter(
    std::shared_ptr<PersistentFeatureToggleRepository> persistentFeatureToggleRepository,
    std::shared_ptr<PersistentServerConfigRepository> persistentServerConfigRepository,
    std::shared_ptr<PersistentOffersCatalogDataSource> persistentOffersCatalogDataSource,
    std::shared_ptr<AssetCatalogRemoteCatalogLoader> assetCatalogRemoteCatalogLoader,
    std::shared_ptr<IClientEventsService> clientEventsService)
    : m_persistentFeatureToggleRepository(std::move(persistentFeatureToggleRepository)),
      m_persistentServerConfigRepository(std::move(persistentServerConfigRepository)),
      m_persistentOffersCatalogDataSource(std::move(persistentOffersCatalogDataSource)),
      m_assetCatalogRemoteCatalogLoader(std::move(assetCatalogRemoteCatalogLoader)),
      m_clientEventsService(std::move(clientEventsService)) {}

void RemoteCatalogLoadStarter::Initialize() {
    SubscribeToAllDataReady([this] { Forget(StartCatalogLoadingAsync(OFFERS_CATEGORY, Cts.Token())); },
                            Cts.Token(), m_persistentFeatureToggleRepository,
                            m_persistentServerConfigRepository);
}

Task<> RemoteCatalogLoadStarter::StartCatalogLoadingAsync(std::string category, CancellationToken token) {
    try {
        const ClientConfiguration& configuration = ClientConfiguration::Instance();
        const RemoteCatalogRequest request{.Links = configuration.CdnLinks(),
                                           .Version = configuration.AssetCatalogVersion.Str(),
                                           .Stage = EnumText(configuration.RemoteAssetCatalogStage),
                                           .Category = category,
                                           .Timeout = kTimeoutOfLink};
        AssetCatalogRemoteCatalogLoader::Attempts attempts;
        if (co_await m_assetCatalogRemoteCatalogLoader->TryLoadRemoteCatalogAsync(attempts, request, token)) {
            m_persistentOffersCatalogDataSource->SetDataReady();
        }
        for (const RemoteCatalogLoadingInfo& attempt : attempts) {
            m_clientEventsService->SendDisputableEvent(ClientEventName::AssetCatalogDownload,
                                                       CreateParamsPairList(attempt, category));
        }
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception(
            "RemoteCatalogLoadStarter.StartCatalogLoadingAsync:: Failed to load remote catalog",
            std::current_exception());
    }
}

void RemoteCatalogLoadingExceptionHandler::Initialize() {
    Assets::Current().SetFailureHandler([](const std::string& asset, const std::exception_ptr& failure) {
        HVLogger::Error(Thrown(failure).Message(), {{CEParamNameS::AssetName, asset}},
                        DebugOptions::IsExpected);
    });
}

}  // namespace zarn::net
