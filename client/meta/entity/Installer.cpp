/*
 * Puts the entity screen together in the scene's container. The view, the shared model and the
 * upgrade repository are bound first, then the features that make up the screen, and at the end
 * the section that opens and closes it.
 */
#include "client/meta/entity/Installer.h"

#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/EntityInfoUpgradeRepository.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/gui/layers/HiddenView.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/entity/EntityInfoNewController.h"
#include "client/meta/entity/EntityInfoSection.h"
#include "client/meta/entity/RightPanel.h"
#include "client/meta/entity/equipment/Installer.h"
#include "client/meta/entity/info/Installer.h"
#include "client/meta/entity/stage/ModelPreview.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::entity {

void UseEntityInfo(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<EntityInfoView>(scene, "Entity/Screen", context.BottomLayerRoot);
    scene.Bind<EntityInfoScreenModel>();
    // Can be asked for by its own type as well as by its interfaces.
    scene.BindInterfacesAndSelfTo<EntityInfoUpgradeRepository>();

    // What the screen consists of, in the order in which it starts.
    UseModelPreview(scene);
    UseCommonInfo(scene);
    UseGradePanel(scene);
    UseOpenRequirements(scene);
    UseUpgradeButton(scene);
    UseLevelUp(scene);
    UseNavigation(scene);
    UseRightPanel(scene);
    UseEntityFacts(scene);
    UseEquipment(scene);
    UseNewMarks(scene);

    // NonLazy has the section made with the scene, without waiting for somebody to ask for it.
    scene.Bind<EntityInfoSectionUILayer>().NonLazy();
}

}  // namespace zarn::entity
