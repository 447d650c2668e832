#include "client/app/assetcatalog/AssetCatalogInstaller.h"

#include "client/app/assetcatalog/AssetDelivery.h"
#include "client/app/assetcatalog/ClientResourceDispatcher.h"
#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Files.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {
namespace {

/// Gives the dispatcher the settings that the server sends, and has it load its catalogs.
class ClientResourceDispatcherUpdater : public IInitializable, public IDisposable {
 public:
    ClientResourceDispatcherUpdater(std::shared_ptr<ClientResourceDispatcher> dispatcher,
                                    std::shared_ptr<ClientRemoteParams> remoteParams)
        : m_dispatcher(std::move(dispatcher)), m_remoteParams(std::move(remoteParams)) {}

    void Initialize() override {
        m_changes = m_remoteParams->Subscribe(
            ClientRemoteParameters::AssetCatalog_Configuration,
            [this](const std::string&, const ClientRemoteParams::Item& item) { OnSettingsChanged(item); },
            false);
    }
    void Dispose() override { m_changes.Dispose(); }

 private:
    void OnSettingsChanged(const ClientRemoteParams::Item& item) {
        const auto settings = item ? item->GetValueObject<ResourceDispatcherCrpSettings>() : nullptr;
        if (!settings || !settings->IsEnabled) return;
        m_dispatcher->UpdateSettings(*settings);
        TaskUtils::HVForget(m_dispatcher->UpdateCatalogs({}));
    }

    const std::shared_ptr<ClientResourceDispatcher> m_dispatcher;
    const std::shared_ptr<ClientRemoteParams> m_remoteParams;
    Subscription m_changes;
};

void TeachAssets(Assets& assets) {
    assets.SetReader<Sprite>([](const AssetLocation& location, const std::string& bytes) {
        return Sprite::FromImage(bytes, location.Key);
    });
    const auto provider = std::make_shared<UniversalBundleProvider>(
        InstallationFolder(), AssetPacks(InstallationFolder() / "packs"));
    assets.SetDelivery(std::bind_front(&UniversalBundleProvider::Provide, provider));
}

}  // namespace

void InstallAssetCatalog(Container& services) {
    TeachAssets(Assets::Current());
    services.BindInterfacesAndSelfTo<ResourcesLoader>();
    services.BindInterfacesAndSelfTo<AssetCatalogCdnLinkOverrider>();
    services.Bind<AssetCatalogRemoteCatalogLoader>();

    services.Bind<ResourceLoadingLogger>();
    services.Bind<AvailableContentConditionFactory>();
    services.Bind<ResourceCategoryServices>();
    services.BindInterfacesAndSelfTo<GetAssetOperationsDispatcher>();
    services.BindInterfacesAndSelfTo<ClientResourceDispatcher>();
    services.BindInterfacesTo<ClientResourceDispatcherUpdater>();
}

}  // namespace zarn
