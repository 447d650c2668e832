/*
 * Binds in one call what the main screen's quests need: the location converter, the repository,
 * the service, the window and the side icons.
 */
#include "client/meta/quests/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/quests/QuestsRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/quests/MainScreenQuests.h"
#include "client/meta/quests/QuestWindow.h"
#include "client/meta/quests/SideIcons.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::quests {

void UseMainScreenQuests(Container& scene) {
    scene.Bind<LocationConverter>();
    // Bound by its interfaces as well as by its own type, so that it can be initialized as
    // IInitializable and also asked for directly.
    scene.BindInterfacesAndSelfTo<MainScreenQuestRepository>();
    scene.Bind<MainScreenQuestService>();
    UseQuestWindow(scene);
    UseSideIcons(scene);
}

}  // namespace zarn::quests
