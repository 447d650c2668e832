/*
 * Puts the main screen together in the scene's container, with templates that suit the width of
 * the screen. The settings are loaded first and yield one path for each view; the views are then
 * created hidden under the roots of the context, and the controllers are bound after them. The
 * section layer comes last and opens the screen when it is initialized.
 */
#include "client/meta/main_screen/Installer.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/HiddenView.h"
#include "client/layout/ScreenFitting.h"
#include "client/meta/main_screen/bars/BarsController.h"
#include "client/meta/main_screen/bars/MatchingPanelController.h"
#include "client/meta/main_screen/bars/ResourceIndicators.h"
#include "client/meta/main_screen/tiles/ModeTiles.h"

namespace zarn::main_screen {
namespace {

/// The names of the templates, each chosen for the shape of the screen.
struct MainCommonScreenInstallerConfig : AbstractInstallerConfig {
    static constexpr const char* NAME = "module_config_main_common_screen";
    std::string MainScreenTemplate, TopBarDefaultTemplate, BottomBarDefaultTemplate, BackgroundViewTemplate;

    // The four members are results, not data fields: the data holds two paths for each, and only
    // the chosen one is kept. The shape of the screen is therefore settled once, at loading.
    void DataParts(DataFields& data) {
        AbstractInstallerConfig::DataParts(data);
        MainScreenTemplate = Choose(data, "MainScreen");
        TopBarDefaultTemplate = Choose(data, "TopBar");
        BottomBarDefaultTemplate = Choose(data, "BottomBar");
        BackgroundViewTemplate = Choose(data, "Background");
    }

    // For "TopBar" it reads the fields "TopBar" and "TopBarNarrow" and returns one of the two
    // paths.
    std::string Choose(DataFields& data, const std::string& view) const {
        std::string wide, narrow;
        data(view, wide);
        data(view + "Narrow", narrow);
        return GetReadyTemplatePathByWidth(wide, narrow);
    }
};

}  // namespace

void UseMainScreen(Container& scene, const frame::UIMainContext& context) {
    const auto config = LoadSettings<MainCommonScreenInstallerConfig>();
    // The background goes first among the children of its root, so that its siblings are drawn
    // over it.
    BindHiddenView<frame::CommonBackgroundView>(scene, config->BackgroundViewTemplate,
                                                context.MainContextRoot)
        .GetTransform()
        .SetAsFirstSibling();
    BindHiddenView<UIMainScreenView>(scene, config->MainScreenTemplate, context.BottomLayerRoot);
    BindHiddenView<frame::UIMainDefaultTopBar>(scene, config->TopBarDefaultTemplate, context.TopLayerRoot);
    BindHiddenView<UIMainDefaultBottomBar>(scene, config->BottomBarDefaultTemplate, context.TopLayerRoot);
    scene.Bind<frame::SectionFrame>();

    scene.BindInterfacesTo<frame::CommonBackgroundController>();
    scene.BindInterfacesTo<MainBarsController>();
    scene.BindInterfacesTo<MainTopBarMatchingPanelController>();
    scene.BindInterfacesTo<UIMainIndicatorsController>();
    UseModeTiles(scene);
    UseBpBonus(scene);
    // NonLazy has the layer created although nothing asks for it. Without that its Initialize,
    // which goes to the main screen, could not be relied on to run.
    scene.BindInterfacesAndSelfTo<MainSectionUILayer>().NonLazy();
}

}  // namespace zarn::main_screen
