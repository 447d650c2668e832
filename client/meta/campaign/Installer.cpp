/*
 * Puts the campaign together in one scene container: the chapter repository, the model that the
 * panels share, the handler for news of missions, the screen, and then the panels and the section.
 */
#include "client/meta/campaign/Installer.h"

#include "client/gui/layers/HiddenView.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/net/messages/OnNews.h"
#include "shared/protocol/battle/BattleResultMessages.h"

namespace zarn::campaign {

void UseCampaignMap(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<CampaignMapRepository>();
    // The handler receives the progress repository as an argument and captures nothing, so it
    // holds no state of its own.
    net::OnNews(scene, [](SetAccountNewPveMissions& news, PersistentMissionsProgressRepository& progress) {
        progress.SetMissionsAvailable(news.NewMission);
    });
    scene.BindInterfacesAndSelfTo<CampaignMapModel>();
    BindHiddenView<CampaignScreenView>(scene, "Campaign/Screen", context.BottomLayerRoot);
    // The panels follow what the screen selects when it opens.
    UseMissionInfoPanel(scene);
    UseChaptersSwitcher(scene);
    UseCampaignSection(scene);
}

}  // namespace zarn::campaign
