#include "client/meta/talents/Installer.h"

#include "client/app/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/meta/talents/MilestoneElementResearchService.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::talents {

void UseTalents(Container& scene) { scene.BindInterfacesAndSelfTo<MilestoneElementResearchService>(); }

}  // namespace zarn::talents
