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

    struct Needs {
        std::shared_ptr<PersistentFeatureToggleRepository> Toggles;
        std::shared_ptr<PersistentServerConfigRepository> ServerConfig;
        std::shared_ptr<PersistentOffersCatalogDataSource> OffersCatalog;
        std::shared_ptr<AssetCatalogRemoteCatalogLoader> Loader;
        std::shared_ptr<IClientEventsService> Events;
    };

    explicit RemoteCatalogLoadStarter(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

 private:
    Task<> StartCatalogLoadingAsync(std::string category, CancellationToken token);

    const Needs m;
};

/// Logs what the asset system fails to load.
class RemoteCatalogLoadingExceptionHandler : public IInitializable {
 public:
    void Initialize() override;
};

}  // namespace zarn::net
