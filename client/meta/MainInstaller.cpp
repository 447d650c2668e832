#include "client/meta/MainInstaller.h"

#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/data/SmallModels.h"
#include "client/app/data/quests/QuestServices.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/SceneUtils.h"
#include "client/gui/BindSettings.h"
#include "client/gui/GuiInstaller.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/meta/academy/AcademyScreen.h"
#include "client/meta/account/AccountNews.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/campaign/CampaignMapInstaller.h"
#include "client/meta/captcha/CaptchaConfirmDialog.h"
#include "client/meta/chat/ChatInstaller.h"
#include "client/meta/faction/FactionSelector.h"
#include "client/meta/first_mission/FirstMissionInstaller.h"
#include "client/meta/frame/MainReports.h"
#include "client/meta/frame/UIMainMatchingWindow.h"
#include "client/meta/frame/buttons/ButtonNotifications.h"
#include "client/meta/frame/connector/MainConnector.h"
#include "client/meta/friends/People.h"
#include "client/meta/goods/ClientGoodsViewSetupHelper.h"
#include "client/meta/leagues/LeaguesInstaller.h"
#include "client/meta/main_screen/MainScreenInstaller.h"
#include "client/meta/preview/PreviewTemplateCollection.h"
#include "client/meta/queue/QueueInstaller.h"
#include "client/meta/rewards/RewardsInstaller.h"
#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/meta/rewards/windows/RewardWindowsInstaller.h"
#include "client/meta/sounds/MainAudio.h"
#include "client/meta/talents/TalentsInstaller.h"
#include "client/meta/terms/TermsNotice.h"
#include "client/net/services/ChatBanMessageService.h"
#include "client/net/services/NetworkInstaller.h"
#include "core/memory/LowMemory.h"
#include "platform/scene/SceneContainers.h"
#include "platform/scene/SceneServices.h"

namespace zarn {
namespace {

using frame::ClientMainNetworkConnector;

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

/// They are started in this order.
void UseFeatures(Container& scene, const frame::UIMainContext& context) {
    captcha::UseCaptchaConfirmDialogWindow(scene);
    rewards::UseRewards(scene);
    rewards::UseUniversalWindows(scene);
    goods::UseGoods(scene);
    account::UseAccountNews(scene);
    friends::UsePeople(scene);
    view::BattleStartingInstaller::UseBattleStarting(scene);
    queue::UseReactiveRewards(scene);
    queue::UseAuthOffer(scene);
    rewards::UseRewardWindows(scene);
    UseQuests(scene);
    faction::UseFactionSelector(scene);
    main_screen::UseMainScreen(scene, context);
    campaign::UseCampaignMap(scene, context);
    academy::UseAcademy(scene, context);
    chat::UseChat(scene);
    leagues::UseLeagues(scene);
    sounds::UseMainAudio(scene);
    ads::UseAds(scene);
    terms::UsePrivacyAndTerms(scene);
    first_mission::UseFirstMission(scene);
    talents::UseTalents(scene);
}

void InstallMain(Container& scene) {
    ClientContext::SetActiveScene(ZarnScene::Main);
    ClientMainNetworkConnector::TakeOver(scene);
    // The scene was loaded before any logon.
    if (!ClientMainContext::Session.Network) return SceneUtils::LoadScene(ZarnScene::Logon);

    scene.BindInterfacesTo<MainStarter>();
    InstallSceneGui(scene);
    const auto context = frame::UIMainContext::Create();
    UseMainServer(scene);
    BindSettings<preview::PreviewTemplateCollection>(scene);
    frame::UseMainReports(scene);
    frame::UseNotificationPlates(scene);
    UIDevelopmentLabelCreator::Create(scene);
    frame::UseMatchingWindow(scene, context.MainContextRoot);
    UseFeatures(scene, context);
    LocalizationSystemInstaller::UseLocalizationSystem(scene, context.MainContextRoot);
    scene.BindInterfacesAndSelfTo<PersistentLowMemoryHandler>();
    scene.BindInterfacesTo<MemoryAnalyzeController>();
}

}  // namespace

void InstallMainScene() {
    const std::string name = SceneUtils::GetSceneName(ZarnScene::Main);
    Scenes::Current().Register(name, [](Scene&) {});
    SceneContainers::Current().Register(name, &InstallMain);
}

}  // namespace zarn
