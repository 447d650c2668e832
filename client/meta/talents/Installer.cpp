#include "client/meta/talents/Installer.h"

#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/talents/MilestoneElementResearchService.h"
#include "client/meta/talents/TalentWindow.h"
#include "client/meta/talents/TalentsScreen.h"
#include "client/meta/talents/tree/TalentsTreeController.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::talents {

void UseTalents(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<MilestoneElementResearchService>();
    BindSettings<TalentsVisualDataConfig>(scene);
    scene.Bind<TalentsScreenModel>();
    BindViewLoader<TalentsScreenView>(scene, "Talents/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<TalentsUILayer>().NonLazy();
    UseTalentsTree(scene);
    UseTalentsList(scene);
    UseTalentWindow(scene);
}

}  // namespace zarn::talents
