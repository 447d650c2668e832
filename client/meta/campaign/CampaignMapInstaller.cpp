/*
 * Binds the campaign's data, its hidden screen and the controllers of its parts, and passes the
 * server's news of missions on to the player's progress. The repository answers from that progress
 * when it is asked, so a newly opened mission counts there without the chapters being listed
 * again.
 */
#include "client/meta/campaign/CampaignMapInstaller.h"

#include "client/gui/layers/ViewLoader.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/scene/InjectionBindExtensions.h"
#include "shared/protocol/battle/BattleResultMessages.h"

namespace zarn::campaign {
namespace {

class CampaignMapMessagesHandler final : public IInitializable, public DisposableWithCts {
 public:
    CampaignMapMessagesHandler(std::shared_ptr<net::IServerMessagesService> messages,
                               std::shared_ptr<PersistentMissionsProgressRepository> progress)
        : m_messages(std::move(messages)), m_progress(std::move(progress)) {}

    void Initialize() override {
        // The token ends the subscription together with this handler, which matters because the
        // callback holds a bare pointer to it.
        m_messages->Subscribe<SetAccountNewPveMissions>(
            [this](SetAccountNewPveMissions& news) { m_progress->SetMissionsAvailable(news.NewMission); },
            Cts.Token());
    }

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentMissionsProgressRepository> m_progress;
};

}  // namespace

void UseCampaignMap(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<CampaignMapRepository>();
    // Bound by its interfaces alone, since nobody needs to ask for the handler by its type: its
    // work starts from Initialize.
    scene.BindInterfacesTo<CampaignMapMessagesHandler>();
    scene.BindInterfacesAndSelfTo<CampaignMapModel>();
    BindInstantiateTemplateAsSingle<CampaignScreenView>(scene, ViewTemplate("Campaign/Screen"),
                                                        context.BottomLayerRoot)
        .Hide();
    // The panels follow what the screen selects when it opens.
    UseMissionInfoPanel(scene);
    UseChaptersSwitcher(scene);
    UseCampaignSection(scene);
}

}  // namespace zarn::campaign
