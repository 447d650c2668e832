/*
 * Puts the main scene together. InstallMainScene ties two things to the scene's name: a scene
 * builder that adds nothing, and InstallMain, which fills the container. InstallMain keeps a fixed
 * order: it takes over the session, makes the frame, binds the features, adds the testers' buttons
 * where the toggle allows them, and finishes the frame. The context that the frame returns goes
 * through these steps and tells the features where their screens belong. Without a session the
 * container gets none of this.
 */
#include "client/meta/MainInstaller.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/SceneUtils.h"
#include "client/battle/entry/matching/BattleStarting.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/quests/QuestServices.h"
#include "client/meta/academy/Installer.h"
#include "client/meta/account/Installer.h"
#include "client/meta/ads/Installer.h"
#include "client/meta/arena/Installer.h"
#include "client/meta/army/Installer.h"
#include "client/meta/campaign/Installer.h"
#include "client/meta/captcha/Installer.h"
#include "client/meta/chat/Installer.h"
#include "client/meta/cheats/Installer.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/chests/Installer.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/competitions/Installer.h"
#include "client/meta/daily/Installer.h"
#include "client/meta/entity/Installer.h"
#include "client/meta/faction/Installer.h"
#include "client/meta/first_mission/Installer.h"
#include "client/meta/frame/Installer.h"
#include "client/meta/friends/Installer.h"
#include "client/meta/goods/Installer.h"
#include "client/meta/history/Installer.h"
#include "client/meta/leagues/Installer.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/mail/Installer.h"
#include "client/meta/main_screen/Installer.h"
#include "client/meta/offers/Installer.h"
#include "client/meta/pass/Installer.h"
#include "client/meta/premium/Installer.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/pushes/Installer.h"
#include "client/meta/quests/Installer.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/results/Installer.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/settings/Installer.h"
#include "client/meta/shop/Installer.h"
#include "client/meta/sounds/Installer.h"
#include "client/meta/talents/Installer.h"
#include "client/meta/terms/Installer.h"
#include "client/meta/tutorial/Installer.h"
#include "client/meta/units/Installer.h"
#include "platform/scene/SceneContainers.h"
#include "platform/scene/Scenes.h"

namespace zarn {
namespace {

/// They are started in this order.
void UseFeatures(Container& scene, const frame::UIMainContext& context) {
    // The calls share one container and have no results, so a feature joins the main scene by a
    // line here. Several features are split over more than one call, such as rewards and queue,
    // with others between their parts.
    captcha::UseCaptchaConfirmDialogWindow(scene);
    cheats::UseDebugCheat(scene);
    rewards::UseRewards(scene);
    rewards::UseUniversalWindows(scene);
    goods::UseGoods(scene);
    account::UseAccountNews(scene);
    friends::UsePeople(scene);
    view::BattleStartingInstaller::UseBattleStarting(scene);
    queue::UseReactiveRewards(scene);
    queue::UseAuthOffer(scene);
    rewards::UseRewardWindows(scene);
    chests::UseChestOpen(scene);
    units::UseEntityOpen(scene);
    // Quests and the battle pass come in two parts: their data here, from client/data, and their
    // screens further down, with pass::UseBattlePass and quests::UseMainScreenQuests.
    UseQuests(scene);
    UseBattlePassData(scene);
    faction::UseFactionSelector(scene);
    // From here on some features also take the context, to place their screens in the frame. The
    // academy, for one, puts its hidden view under context.BottomLayerRoot.
    main_screen::UseMainScreen(scene, context);
    friends::UseFriends(scene);
    mail::UseMail(scene);
    offers::UseOffers(scene);
    offers::UseOfferWindows(scene);
    pass::UseBattlePass(scene, context);
    army::UseArmyMain(scene, context);
    entity::UseEntityInfo(scene, context);
    campaign::UseCampaignMap(scene, context);
    academy::UseAcademy(scene, context);
    arena::UseArena(scene, context);
    chat::UseChat(scene);
    leagues::UseLeagues(scene, context);
    shop::UsePurchases(scene);
    shop::UsePaymentMethodWindow(scene);
    shop::UsePackPreview(scene);
    shop::UseGoldPassWindow(scene);
    shop::UseShop(scene, context);
    premium::UsePremium(scene);
    lobby::UseLobbyAndTeam(scene, context);
    clans::UseClans(scene, context);
    profile::UseProfile(scene, context);
    competitions::UseCompetitions(scene, context);
    sounds::UseMainAudio(scene);
    ads::UseAds(scene);
    settings::UseSettings(scene);
    settings::UseRateUs(scene);
    terms::UsePrivacyAndTerms(scene);
    first_mission::UseFirstMission(scene);
    results::UseResults(scene);
    talents::UseTalents(scene, context);
    daily::UseDailyRewards(scene);
    quests::UseMainScreenQuests(scene);
    pushes::UsePushNotifications(scene);
    faction::UseDarkFactionWindow(scene);
    history::UseHistory(scene, context);
    tutorial::UseTutorial(scene);
}

/// They join the screens of the features.
void UseTestersButtons(Container& scene) {
    // Each feature called here has had its own call in UseFeatures before. A new group of buttons
    // needs its feature bound there first.
    main_screen::UseMainScreenCheats(scene);
    pass::UseBattlePassCheats(scene);
    daily::UseStarterCheats(scene);
    daily::UseMonthlyCheats(scene);
    shop::UseShopCheats(scene);
    army::UseArmyCheats(scene);
    entity::UseEntityCheats(scene);
    campaign::UseCampaignCheats(scene);
    leagues::UseLeaguesCheats(scene);
    arena::UseArenaCheats(scene);
    settings::UseSettingsCheats(scene);
    lobby::UseCustomBattle(scene);
}

void InstallMain(Container& scene) {
    // Has to come first: where it returns false, neither frame nor features are bound, and the
    // scene stays empty.
    if (!frame::TakeSession(scene)) return;
    // Made before the features, because many of them need it as an argument.
    const frame::UIMainContext context = frame::UseFrame(scene);
    UseFeatures(scene, context);
    // The toggles are asked once per installation, so a change of CHEATS shows only when the scene
    // is installed again.
    if (scene.Resolve<PersistentFeatureToggleRepository>()->IsFeatureEnabledSafe(CommonFeature::CHEATS))
        UseTestersButtons(scene);
    // Last, so that the features and the testers' buttons are bound by then.
    frame::FinishFrame(scene, context);
}

}  // namespace

void InstallMainScene() {
    // One name for both registrations: under different names the scene and its container would not
    // find each other.
    const std::string name = SceneUtils::GetSceneName(ZarnScene::Main);
    // The builder is empty because the scene's content comes from the container.
    Scenes::Current().Register(name, [](Scene&) {});
    SceneContainers::Current().Register(name, &InstallMain);
}

}  // namespace zarn
