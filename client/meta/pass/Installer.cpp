/*
 * Binds the battle pass into a scene's container: the model of its tabs, the loader of its screen,
 * the layer of its section, and then its windows, rewards, progress, quests, adverts and main
 * screen button.
 */
#include "client/meta/pass/Installer.h"

#include "client/data/SmallModels.h"
#include "client/data/pass/BPQuestsRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/pass/PassSection.h"
#include "client/meta/pass/RewardRequests.h"

namespace zarn::pass {

void UseBattlePass(Container& scene, const frame::UIMainContext& context) {
    scene.Bind<BPTabsModel>();
    // The context is needed only here, for the root under which the screen is placed.
    BindViewLoader<BattlePassView>(scene, "Pass/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<BattlePassSectionUILayer>().NonLazy();
    UsePassWindows(scene);
    UseRewardRequests(scene);
    UsePrizeSteps(scene);
    UseProgress(scene);
    UseQuestsPanel(scene);
    UsePassAdverts(scene);
    UseMainScreenButton(scene);
}

}  // namespace zarn::pass
