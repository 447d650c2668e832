#include "client/meta/frame/Installer.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/SceneUtils.h"
#include "client/connector/services/ChatBanMessageService.h"
#include "client/connector/services/NetworkInstaller.h"
#include "client/data/SmallModels.h"
#include "client/gui/BindSettings.h"
#include "client/gui/GuiInstaller.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/meta/frame/MainReports.h"
#include "client/meta/frame/UIMainMatchingWindow.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"
#include "client/meta/frame/connector/MainConnector.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "core/memory/LowMemory.h"
#include "platform/scene/SceneServices.h"

namespace zarn::frame {
namespace {

/// Undoes what a battle may have left.
class MainStarter final : public IInitializable {
 public:
    explicit MainStarter(std::shared_ptr<PersistentDeviceQualityRepository> quality)
        : m_quality(std::move(quality)) {}

    void Initialize() override {
        HVLogger::Debug("Main scene is loaded");
        FrameLoop::Current().SetTimeScale(1);
        QualitySettingsHelper::SetQualityLevel(m_quality->MenuGraphicsLevelIndex());
        ClientMainContext::IsSceneAtLeastOnceLoaded = true;
    }

 private:
    const std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
};

void UseMainServer(Container& scene) {
    net::NetworkInstaller::UseNetworking(scene, ClientMainContext::Session.Network);
    net::NetworkInstaller::UseNetworkingServices(scene);
    scene.BindInterfacesTo<net::ChatBanMessageService>();
    scene.Bind<PersistentMainReadyToActModel>();

    ClientMainNetworkConnector& connector =
        SceneObject::Create("Connector").AddComponent<ClientMainNetworkConnector>();
    connector.UseServicesOf(scene);
    scene.BindInterfacesAndSelfTo<ClientMainNetworkConnector>().FromInstance(Shared(connector));
}

}  // namespace

bool TakeSession(Container& scene) {
    ClientContext::SetActiveScene(ZarnScene::Main);
    ClientMainNetworkConnector::TakeOver(scene);
    if (ClientMainContext::Session.Network) return true;
    SceneUtils::LoadScene(ZarnScene::Logon);
    return false;
}

UIMainContext UseFrame(Container& scene) {
    scene.BindInterfacesTo<MainStarter>();
    InstallSceneGui(scene);
    const UIMainContext context = UIMainContext::Create();
    UseMainServer(scene);
    preview::UsePreviewStage(scene);
    UseMainReports(scene);
    UseNotificationPlates(scene);
    UIDevelopmentLabelCreator::Create(scene);
    UseMatchingWindow(scene, context.MainContextRoot);
    return context;
}

void FinishFrame(Container& scene, const UIMainContext& context) {
    LocalizationSystemInstaller::UseLocalizationSystem(scene, context.MainContextRoot);
    scene.BindInterfacesAndSelfTo<PersistentLowMemoryHandler>();
    scene.BindInterfacesTo<MemoryAnalyzeController>();
}

}  // namespace zarn::frame
