#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/pass/BPProgressRepository.h"
#include "client/data/pass/BPQuestsRepository.h"
#include "client/meta/frame/buttons/AbstractMetaButtonController.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/pass/Installer.h"

namespace zarn::pass {
namespace {

using frame::NotificationPlateType;

/// The button that leads to the battle pass.
class BattlePassMetaButtonController final : public frame::AbstractMetaButtonController {
 public:
    struct Needs {
        std::shared_ptr<main_screen::UIMainDefaultBottomBar> BottomBar;
        std::shared_ptr<frame::MetaButtonNotificationModel> Notifications;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<BPProgressRepository> Progress;
        std::shared_ptr<BPQuestsRepository> Quests;
    };

    explicit BattlePassMetaButtonController(Needs needs) : m(std::move(needs)) {}

 private:
    void OnOpen() override {
        frame::UIMainBattlePassButton& button = *m.BottomBar->BattlePassButton;
        button.SetAvailable(true);
        UpdateButtonNotificationPlates();
        WhileOpen += m.Notifications->NotifyChanged.Subscribe([this] { UpdateButtonNotificationPlates(); });
        WhileOpen += m.Factions->SelectedFaction().Subscribe(
            [&button](FactionEnum faction) { button.SetFactionSprite(faction); });
        WhileOpen += m.Progress->BattlePassProgress().Subscribe([&button](const BPLevelProgress& progress) {
            button.UpdateBattlePointsText(progress.PointsCount, progress.PointsMax);
        });
        WhileOpen += m.Quests->HasAvailableQuestsRewards().Subscribe([this](bool) { UpdateNews(); });
        WhileOpen += m.Pass->AvailableRewardsCount().Subscribe([this](int) { UpdateNews(); });
    }
    bool HasRewards() const {
        return m.Quests->HasAvailableQuestsRewards().Value() || m.Pass->AvailableRewardsCount().Value() > 0;
    }
    void UpdateNews() const {
        if (HasRewards()) {
            m.Notifications->TryAddNotifications(NotificationPlateType::New);
        } else {
            m.Notifications->RemoveNotifications(NotificationPlateType::New);
        }
    }

    void UpdateButtonNotificationPlates() const {
        frame::UIMainBattlePassButton& button = *m.BottomBar->BattlePassButton;
        m.Notifications->SetNotifySlots(button.NotificationSlots(), button.NotificationPlates());
        button.SetNotify(HasRewards());  // an advert, which is nearly always there, only has its plate
    }

    const Needs m;
};

}  // namespace

void UseMainScreenButton(Container& scene) { scene.BindInterfacesTo<BattlePassMetaButtonController>(); }

}  // namespace zarn::pass
