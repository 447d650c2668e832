/*
 * Registers in the scene's container what the entity page draws from, the settings, the repository
 * and the converters, and then adds the two tabs and the feature hints that use them.
 */
#include "client/meta/entity/info/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/ArmyEntityPlans.h"
#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/data/army/stats/DeltaFieldVisualDataConverter.h"
#include "client/gui/BindSettings.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/entity/info/FeatureCards.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn::entity {

void UseEntityFacts(Container& scene) {
    BindSettings<ArmyEntityPlans, ArmyEntityFeatureCards>(scene);
    scene.Bind<ArmyEntitiesRepository>();
    scene.Bind<DeltaFieldValueProvider>();
    // EntityFacts takes this converter and the card model below among its needs. Its Upgrades,
    // Rules and Rewards are not bound here, so the scene must get them elsewhere.
    scene.Bind<DeltaFieldVisualDataConverter>();
    scene.Bind<EntityInfoFeatureCardsModel>();

    UseInfoTab(scene);
    UseStatsTab(scene);
    UseFeatureHints(scene);
}

}  // namespace zarn::entity
