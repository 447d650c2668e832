/*
 * Connects the clans button of the main screen with the player's clan, the availability of clans
 * and the mark for news. Availability and news change how the button looks and whether it reacts;
 * a click chooses the screen. The news model is bound under its own class too, because the
 * controller asks for it by that class.
 */
#include "client/meta/clans/ClansButton.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

constexpr std::uint16_t kNotOpened = 1;

class MainClansButtonController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<main_screen::UIMainDefaultBottomBar> BottomBar;
        std::shared_ptr<MainClanButtonNotificationModel> News;
        std::shared_ptr<PersistentClansAvailableRepository> Available;
        std::shared_ptr<PersistentPlayerClanRepository> Clan;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit MainClansButtonController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        frame::UIMainLayoutButton& button = *m.BottomBar->ClansButton;
        Subscriptions += button.OnCenterButtonClick.Subscribe([this](LocationType) { OnClansButtonClick(); });
        Subscriptions += SubscribeToAllDataReady([this] { SetButtonAvailability(); }, m.Available);
        Subscriptions += m.News->HasNotification().Subscribe(
            [this](bool hasNews) { m.BottomBar->ClansButton->SetNotify(hasNews); });
    }

 private:
    // A text goes with the disabled button only where the league is too low; in any other
    // unavailable state it is disabled without a reason.
    void SetButtonAvailability() const {
        const ClansAvailableState state = m.Available->GetClansAvailableState();
        m.BottomBar->ClansButton->SetButtonInteractive(
            state == ClansAvailableState::Available,
            state == ClansAvailableState::NotEnoughLeague ? Ids::CLANS_NOT_ENABLED : kNoTextId);
    }

    // The check for a starting battle comes first, so a blocked click neither changes the screen
    // nor clears the mark.
    void OnClansButtonClick() {
        if (m.Blocker->CheckIfActionIsBlockedWhenBattleStarting()) return;
        if (!m.Clan->IsPlayerInClan()) return m.Screens->GoTo({LocationType::ClanList});
        // Opening the clan settles the news of having joined. A mark set by waiting applications,
        // with that flag false, stays.
        if (m.News->IsFirstClanOpenNotification()) m.News->SetNotification(false, false);
        // Holds the dialogs themselves and not the controller, since the failure may come after
        // this method has returned.
        const auto tellFailure = [dialogs = m.Dialogs] {
            dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, DomainEnum::CLANS,
                               kNotOpened);
        };
        TaskUtils::HVForgetWithCancelling(
            m.Screens->GoToAsync({LocationType::PlayerClanInfo}, {.OnFailed = tellFailure}));
    }

    const Needs m;
};

}  // namespace

void UseClansButton(Container& scene) {
    scene.BindInterfacesAndSelfTo<MainClanButtonNotificationModel>();
    scene.BindInterfacesTo<MainClansButtonController>();
}

}  // namespace zarn::clans
