/*
 * Binds what the interface needs into two containers: InstallGui fills the one given as project,
 * InstallSceneGui the one given as scene. The settings behind BindSettings are not loaded here but
 * when something asks for them. InstallSceneGui first makes sure of the canvas, then lets a row of
 * installers add the layers, the blur, the dialog, the waiting window and the hints, most of which
 * are handed one of the canvas's two roots.
 */
#include "client/gui/GuiInstaller.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/BindSettings.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/Blur.h"
#include "client/gui/layers/WindowManagerAdapter.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/AccountsSorting.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/RarityRecolorers.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "client/texts/TextTranslator.h"

namespace zarn {

void InstallGui(Container& project) {
    project.BindInterfacesAndSelfTo<Localization>().NonLazy();
    BindSettings<LocalizationRulesConfig>(project);
    BindSettings<TextTranslatorConfig>(project);
    project.BindInterfacesAndSelfTo<GoogleTextTranslator>();
    project.BindInterfacesTo<BlockUIService>();

    // A resource that is missing does not stop the installation: LoadSettings throws HVException
    // when the type is first asked for. A type added to such a list needs a T::NAME, as that is
    // the key it is loaded by.
    BindSettings<AvatarElementVisualDataConfig, AvatarsSpritesCollection, InboxSpriteCollection,
                 LeaguesSettingsCollection, LeaguesSpritesCollection, MainSpritesCollection,
                 MetaTutorialSpritesCollection, RatingFeaturePacksSpritesCollection,
                 SocialButtonsSpriteCollection, ColorSchemeCollection>(project);
    BindSettings<ClanEmblemFlagIdsConfig, ClanEmblemIconIdsConfig, ClanEmblemFlagSpritesCollection,
                 ClanEmblemIconSpritesCollection, ClanEmblemColorsConfig>(project);
    project.Bind<ClanEmblemElementVisualDataProvider>();
    project.Bind<ClanEmblemDrawUIService>();
    project.Bind<ClanEmblemViewDataFactory>();
    project.Bind<AvatarViewDataFactory>();
    project.Bind<FactionInfoViewDataFactory>();
    project.Bind<AccountsDataFactory>();
    project.Bind<UIAccountDataLocalizeService>();
    project.Bind<RatingViewProvider>();
    project.Bind<UIMainAccountsSortingService>();
    // Each one who asks gets a TimerVisualizer of its own.
    project.Bind<TimerVisualizer>().AsTransient();
}

void InstallSceneGui(Container& scene) {
    // Has to come first, since UI::Root() and UI::ServiceRoot() are used below. A canvas that is
    // already there is kept.
    if (!UI::Instance()) UI::Create();
    scene.BindInterfacesTo<SceneChangeNotifier>();
    UIManagementInstaller::UseUIManagement(scene);
    BlurSystemInstaller::UseBlurSystem(scene, UI::Root());
    DialogWindowViewInstaller::UseDialogWindowView(scene, UI::ServiceRoot());
    CommonDialogWindowServiceInstaller::UseCommonDialogWindowService(scene);
    WaitingWindowInstaller::UseWaitingWindow(scene, UI::ServiceRoot());
    RichHintInstaller::UseRichHint(scene, UI::ServiceRoot());
}

void UIManagementInstaller::UseUIManagement(Container& container) {
    container.Bind<GoToByScreenLocationDataService>();
    container.BindInterfacesAndSelfTo<ScreenDispatcher>();
    // The storage gets the address of this container, which therefore has to stay where it is for
    // as long as the storage uses it.
    container.BindInterfacesAndSelfTo<UILayerStorage>().WithArguments(&container);
    container.BindInterfacesAndSelfTo<SectionSwitcher>();
    container.Bind<LayerPipelines>();
    container.Bind<LayerPipelineAnimate>();
    container.Bind<WindowsStackModel>();
    container.Bind<WindowsHierarchyDispatcher>();
    container.BindInterfacesAndSelfTo<WindowManagerAdapter>();
}

}  // namespace zarn
