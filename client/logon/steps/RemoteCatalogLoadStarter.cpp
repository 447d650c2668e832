#include "client/logon/steps/RemoteCatalogLoadStarter.h"

#include "client/app/ParamNames.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/data/shop/OffersData.h"
#include "client/net/ParamNames.h"
#include "core/analytics/ClientEvents.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/parameters/ParamNames.h"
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

void RemoteCatalogLoadStarter::Initialize() {
    SubscribeToAllDataReady([this] { Forget(StartCatalogLoadingAsync(OFFERS_CATEGORY, Cts.Token())); },
                            Cts.Token(), m.Toggles, m.ServerConfig);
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
        if (co_await m.Loader->TryLoadRemoteCatalogAsync(attempts, request, token)) {
            m.OffersCatalog->SetDataReady();
        }
        for (const RemoteCatalogLoadingInfo& attempt : attempts) {
            m.Events->SendDisputableEvent(ClientEventName::AssetCatalogDownload,
                                          CreateParamsPairList(attempt, category));
        }
    } catch (const std::exception&) {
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
