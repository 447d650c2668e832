#include "client/meta/rewards/Installer.h"

#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/BindSettings.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/meta/rewards/FeatureEntityVisuals.h"
#include "client/meta/rewards/finders/RewardDataFinders.h"

namespace zarn::rewards {

void UseRewards(Container& scene) {
    BindSettings<CommonRewardConfig, FeatureEntitiesVisualDataConfig, FeatureEntitiesMiniIconsConfig>(scene);
    BindTreasureFinders(scene);
    BindArmyFinders(scene);
    BindFeaturePackFinder(scene);
    scene.Bind<UniversalRewardsRepository>();
    scene.Bind<RewardItemDataFactory>();
    scene.Bind<CommonRewardsPrepareUtility>();

    scene.BindInterfacesAndSelfTo<UIMainCommonRewardPools>();
    scene.Bind<UIMainCommonRewardDirector>();
    scene.Bind<UniversalRewardInfoShowUtil>();
    scene.Bind<CommonRewardsPool>();
}

}  // namespace zarn::rewards
