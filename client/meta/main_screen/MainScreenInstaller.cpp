/*
 * Binds the main screen into the scene's container, using fixed template paths. The views are
 * created hidden under the roots of the context before the controllers are bound, and the section
 * layer, bound last, shows them when it opens.
 */
#include "client/meta/main_screen/MainScreenInstaller.h"

#include "client/app/data/sources/SessionDataSources.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/main_screen/bars/BarsController.h"
#include "client/meta/main_screen/bars/MatchingPanelController.h"
#include "client/meta/main_screen/tiles/ModeTiles.h"
#include "core/scene/InjectionBindExtensions.h"

namespace zarn::main_screen {
namespace {

// Creates the view at once, during installation, and hides it before it is handed back, so it does
// not appear until its section opens. The reference lets the caller go on arranging it, as is done
// for the background.
template <class T>
T& BindHiddenView(Container& scene, const std::string& templatePath, Transform& parent) {
    T& view = BindInstantiateTemplateAsSingle<T>(scene, ViewTemplate(templatePath), parent);
    view.Hide();
    return view;
}

}  // namespace

void UseMainScreen(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<frame::CommonBackgroundView>(scene, "Main/Background", context.MainContextRoot)
        .GetTransform()
        .SetAsFirstSibling();
    BindHiddenView<UIMainScreenView>(scene, "Main/Screen", context.BottomLayerRoot);
    BindHiddenView<frame::UIMainDefaultTopBar>(scene, "Main/TopBar", context.TopLayerRoot);
    BindHiddenView<UIMainDefaultBottomBar>(scene, "Main/BottomBar", context.TopLayerRoot);
    scene.Bind<frame::SectionFrame>();

    scene.BindInterfacesTo<frame::CommonBackgroundController>();
    scene.BindInterfacesTo<MainBarsController>();
    scene.BindInterfacesTo<MainTopBarMatchingPanelController>();
    UseModeTiles(scene);
    // Nothing has to ask for the layer: NonLazy creates it, and its Initialize goes to the main
    // screen.
    scene.BindInterfacesAndSelfTo<MainSectionUILayer>().NonLazy();
}

}  // namespace zarn::main_screen
