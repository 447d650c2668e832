#include "client/app/config/ConfigInstaller.h"

#include "client/app/config/ClientConfigAndPrefsLoader.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/config/DeviceSound.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "platform/device/Application.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

const BuiltInResources::Registration kFeatureTogglesConfig = BuiltInResources::Asset(
    ClientFeatureTogglesConfig::NAME, [] { return std::make_shared<ClientFeatureTogglesConfig>(); });

/// The life of what is found without a container.
class SingleInstances : public IDisposable {
 public:
    SingleInstances() {
        ClientConfiguration::InitializeClientConfiguration(ClientConfigAndPrefsLoader::Load());
        ClientContext::ClassInitiate();
    }
    void Dispose() override {
        ClientContext::Shutdown();
        ClientConfiguration::Clear();
    }
};

/// Reads the settings of the device before anybody follows them.
class DeviceSettingsLoader : public IInitializable {
 public:
    explicit DeviceSettingsLoader(std::shared_ptr<PersistentDeviceQualityRepository> quality)
        : m_quality(std::move(quality)) {}

    void Initialize() override { m_quality->ResetToDefault(); }

 private:
    const std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
};

}  // namespace

void InstallConfiguration(Container& services) {
    services.BindInterfacesTo<SingleInstances>().FromInstance(std::make_shared<SingleInstances>());
    services.Bind<ClientConfiguration>().FromInstance(ClientConfiguration::SharedInstance());
    services.Bind<ClientPrefs>().FromInstance(ClientPrefs::SharedInstance());
}

void InstallSettings(Container& services) {
    services.Bind<PictureQuality>().FromInstance(
        std::make_shared<PictureQuality>(QualitySettingsHelper::QualityNames()));
    services.BindInterfacesAndSelfTo<PersistentDeviceQualityRepository>();
    services.Bind<PersistentDeviceSoundRepository>();
    services.BindInterfacesTo<DeviceSettingsLoader>();

    services.BindInterfacesAndSelfTo<PersistentServerConfigRepository>();
    services.BindInterfacesAndSelfTo<ClientRemoteParams>();

    services.Bind<ClientFeatureTogglesConfig>().FromInstance(
        BuiltInResources::Current().Load<ClientFeatureTogglesConfig>(ClientFeatureTogglesConfig::NAME));
    services.BindInterfacesAndSelfTo<PersistentFeatureToggleRepository>();
    services.BindInterfacesAndSelfTo<PersistentClientFeatureToggleRepository>();
    services.BindInterfacesAndSelfTo<FeatureToggleDataSource>();
    services.BindInterfacesTo<IsForceExitOnAndroidSetter>();
}

}  // namespace zarn
