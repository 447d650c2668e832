/*
 * Sets up the logon scene in two stages. At the start of the program, services that outlast a
 * single logon go into the project's container and an installer is registered under the scene's
 * name. When the scene gets its own container, that installer binds the network, sign-in, windows
 * and the logon's state machine, and adds the connector. LogonStarter then prepares texts and the
 * loading screen from the same container.
 */
#include "client/logon/LogonScene.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/config/ServerConfigStorage.h"
#include "client/app/shell/SceneUtils.h"
#include "client/app/shell/ServerContext.h"
#include "client/battle/entry/loading/BattleLoadingService.h"
#include "client/connector/services/ChatBanMessageService.h"
#include "client/connector/services/NetworkInstaller.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/GuiInstaller.h"
#include "client/gui/elements/UI.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/logon/LogonConnector.h"
#include "client/logon/LogonManager.h"
#include "client/logon/LogonPreLocalization.h"
#include "client/logon/LogonStatus.h"
#include "client/logon/signin/SignInInstallers.h"
#include "client/logon/signin/SocialProfileStorage.h"
#include "client/logon/steps/AppUpdate.h"
#include "client/logon/steps/BattleResumption.h"
#include "client/logon/steps/ClientInfoFactory.h"
#include "client/logon/steps/LogonEvents.h"
#include "client/logon/steps/RemoteCatalogLoadStarter.h"
#include "client/logon/tester/MagicalWindowAccess.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "platform/scene/SceneContainers.h"
#include "shared/protocol/battle/BattleInfo.h"

namespace zarn::net {
namespace {

/// Puts the loading screen up, in a language that the player can read.
class LogonStarter : public IInitializable {
 public:
    // Keeps a reference to the container, which therefore has to outlive this object.
    explicit LogonStarter(Container* scene) : m_scene(*scene) {}

    void Initialize() override {
        HVLogger::Debug("Logon scene is loaded");
        // The time scale belongs to the frame loop and not to a scene, so a value that the last
        // scene left would still hold here.
        FrameLoop::Current().SetTimeScale(1);
        // Those of a battle that the player was about to enter would cover all that comes now.
        if (const auto loading = m_scene.TryResolve<view::IBattleLoadingService>())
            loading->DiscardSlideShow();
        // Has to come before the window is made, or that would have no texts to show.
        LogonPreLocalization::LoadTexts(*m_scene.Resolve<PersistentLocalizationRepository>());
        // The screen would go at once if the last scene had left its own loading completed.
        ClientContext::LoadingStatus().Start(ClientLogonLoadingStatus::SignInToSocialProfile);
        // Shown without a transition, so that nothing of the change of scenes is seen behind it.
        GUILoadingWindowHelper::CreateLoadingWindow(UI::Root(), LoadingWindowType::Simple, m_scene)
            .ShowCommon(/*smoothly=*/false, std::make_shared<LoadingWindowProgressCalculator>());
    }

 private:
    Container& m_scene;
};

// The services are looked up once, but the address, the last messages and the session are read
// each time that `describe` is called. A log entry thus tells how things stand when it is written,
// not when the scene began.
std::shared_ptr<SceneLoggerStartup> LogonLoggerStartup(Container& scene) {
    const auto describe = [network = scene.Resolve<Network>(),
                           features = scene.Resolve<FeatureToggleDataSource>()] {
        // Before the first message there is no type, and the log gets an empty name.
        const auto nameOf = [](const RecordType* type) { return type ? Text(type->Name) : Text(); };
        return LogonInfoLogCollector::Context{
            DescribeServer(network->Address(), ClientContext::ServerInfo().get(), *features),
            nameOf(network->LastReceivedMessageClass()), nameOf(network->LastSendedMessageClass()),
            ClientContext::SessionId()};
    };
    return std::make_shared<SceneLoggerStartup>(std::make_shared<LogonInfoLogCollector>(describe));
}

void InstallLogon(Container& scene) {
    ClientContext::SetActiveScene(ZarnScene::Logon);
    // The container itself is the argument, because LogonStarter looks up its services while it
    // runs, one of them with TryResolve since it may be absent. CSLogonManager is given it for the
    // same reason: it makes its steps from it.
    scene.BindInterfacesTo<LogonStarter>().WithArguments(&scene);
    NetworkInstaller::UseNetworking(scene, "Main", ClientConfigurationStatic::MAIN_SOCKET_HEARTBEAT_TIMEOUT);
    NetworkInstaller::UseNetworkingServices(scene);
    SocialSignInInstaller::UseSocialSignIn(scene);
    scene.BindInterfacesAndSelfTo<AppUpdateLinksRepository>();
    scene.BindInterfacesAndSelfTo<AppUpdateService>();
    scene.Bind<ClientInfoFactory>();
    scene.Bind<AsyncDataSourcesResetController>();
    InstallSceneGui(scene);
    UIDevelopmentLabelCreator::Create(scene);
    InstallMagicalWindow(scene);
    scene.BindInterfacesTo<ChatBanMessageService>();
    // Made by a method, since its collector has to be built around services of this scene.
    scene.BindInterfacesTo<SceneLoggerStartup>().FromMethod(&LogonLoggerStartup);
    scene.Bind<BattleResumption>();
    scene.Bind<CSLogonManager>().WithArguments(&scene);
    // Comes last, so that what the connector looks up has been bound by then.
    SceneObject::Create("Connector").AddComponent<ClientLogonNetworkConnector>();
}

}  // namespace

void InstallLogonScene(Container& project) {
    project.BindInterfacesTo<RemoteCatalogLoadStarter>();
    project.BindInterfacesTo<RemoteCatalogLoadingExceptionHandler>();
    project.Bind<PersistentPingHostsModel>();
    // CSLogonManager asks the scene's container for this one, which finds it here in the
    // project's. Bound in the scene, it would be made anew for each logon.
    project.Bind<CheckInternetEventSender>();
    project.Bind<InstallationEventSender>();

    const std::string name = SceneUtils::GetSceneName(ZarnScene::Logon);
    // The scene has no content of its own to build; InstallLogon supplies it. Both registrations
    // must use the same name, or the scene would come up empty.
    Scenes::Current().Register(name, [](Scene&) {});
    SceneContainers::Current().Register(name, &InstallLogon);
}

}  // namespace zarn::net
