/*
 * Puts the army list together in the scene: the news, the data, the animation state, a hidden view
 * under the bottom layer, the controllers, and last the section that opens them.
 */
#include "client/meta/army/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/UpgradesDataSource.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/gui/layers/HiddenView.h"
#include "client/meta/army/ArmyListController.h"
#include "client/meta/army/ArmyNews.h"
#include "client/meta/army/ArmySection.h"

namespace zarn::army {

void UseArmyMain(Container& scene, const frame::UIMainContext& context) {
    UseArmyNews(scene);
    scene.BindInterfacesAndSelfTo<ArmyListRepository>();
    scene.Bind<ArmyListAnimationModel>();
    BindHiddenView<ArmyListView>(scene, "Army/List", context.BottomLayerRoot);
    UseArmyList(scene);
    // Nothing here asks for the section, so it is not left to be made on demand.
    scene.Bind<ArmySectionUILayer>().NonLazy();
}

}  // namespace zarn::army
