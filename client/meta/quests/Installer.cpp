#include "client/meta/quests/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/data/army/EntityResolver.h"
#include "client/app/data/army/PersistentEntityStatesModel.h"
#include "client/app/data/army/PersistentEquipmentData.h"
#include "client/app/data/locations/LocationConverter.h"
#include "client/app/data/quests/QuestsRepository.h"
#include "client/app/data/sources/DictionaryDataSources.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/quests/MainScreenQuests.h"
#include "client/meta/quests/QuestWindow.h"
#include "client/meta/quests/SideIcons.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::quests {

void UseMainScreenQuests(Container& scene) {
    scene.Bind<LocationConverter>();
    scene.BindInterfacesAndSelfTo<MainScreenQuestRepository>();
    scene.Bind<MainScreenQuestService>();
    UseQuestWindow(scene);
    UseSideIcons(scene);
}

}  // namespace zarn::quests
