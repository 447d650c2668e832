#pragma once
#include "client/app/assetcatalog/RemoteCatalogs.h"
#include "core/tasks/Disposable.h"

namespace zarn {
class IClientEventsService;
class PersistentFeatureToggleRepository;
class PersistentOffersCatalogDataSource;
class PersistentServerConfigRepository;
}  // namespace zarn

namespace zarn::net {

/// Loads the catalog with the pictures of offers whenever a logon has got as far as the login. Nobody waits
/// for it.
class RemoteCatalogLoadStarter : public IInitializable, public DisposableWithCts {
 public:
    static constexpr const char *CATALOG_FILE_TYPE = "catalog", *OFFERS_CATEGORY = "Offers";

    RemoteCatalogLoadStarter(
        std::shared_ptr<PersistentFeatureToggleRepository> persistentFeatureToggleRepository,
        std::shared_ptr<PersistentServerConfigRepository> persistentServerConfigRepository,
        std::shared_ptr<PersistentOffersCatalogDataSource> persistentOffersCatalogDataSource,
        std::shared_ptr<AssetCatalogRemoteCatalogLoader> assetCatalogRemoteCatalogLoader,
        std::shared_ptr<IClientEventsService> clientEventsService);

    void Initialize() override;

 private:
    Task<> StartCatalogLoadingAsync(std::string category, CancellationToken token);

    const std::shared_ptr<PersistentFeatureToggleRepository> m_persistentFeatureToggleRepository;
    const std::shared_ptr<PersistentServerConfigRepository> m_persistentServerConfigRepository;
    const std::shared_ptr<PersistentOffersCatalogDataSource> m_persistentOffersCatalogDataSource;
    const std::shared_ptr<AssetCatalogRemoteCatalogLoader> m_assetCatalogRemoteCatalogLoader;
    const std::shared_ptr<IClientEventsService> m_clientEventsService;
};

/// Logs what the asset system fails to load.
class RemoteCatalogLoadingExceptionHandler : public IInitializable {
 public:
    void Initialize() override;
};

}  // namespace zarn::net
