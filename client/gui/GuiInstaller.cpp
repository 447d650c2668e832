#include "client/gui/GuiInstaller.h"

#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/Blur.h"
#include "client/gui/layers/WindowManagerAdapter.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/texts/PersistentLocalizationRepository.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

/// Settings that come with the application under the name of their class.
template <class T>
void BindSettings(Container& container) {
    container.Bind<T>().FromMethod([](Container&) {
        if (auto settings = BuiltInResources::Current().Load<T>(T::NAME)) return settings;
        throw HVException("Settings are missing", {{CEParamNameS::AssetName, T::NAME}});
    });
}

}  // namespace

void InstallGui(Container& project) {
    project.BindInterfacesAndSelfTo<Localization>().NonLazy();
    BindSettings<LocalizationRulesConfig>(project);
    project.BindInterfacesTo<BlockUIService>();
}

void InstallSceneGui(Container& scene) {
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
    container.BindInterfacesAndSelfTo<UILayerStorage>().WithArguments(&container);
    container.BindInterfacesAndSelfTo<SectionSwitcher>();
    container.Bind<LayerPipelines>();
    container.Bind<LayerPipelineAnimate>();
    container.Bind<WindowsStackModel>();
    container.Bind<WindowsHierarchyDispatcher>();
    container.BindInterfacesAndSelfTo<WindowManagerAdapter>();
}

}  // namespace zarn
