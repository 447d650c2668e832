#include "client/app/sources/SessionDataSources.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/frame/UIMainMatchingWindow.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/common/LobbySlotsRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::lobby {
namespace {

constexpr std::uint16_t kNotCancelled = 28;

/// The cancel button of the window that covers everything during a matching: the leader takes the team out of
/// the queue, and who has no seat leaves it.
class RankedScreenCancelBattleButtonController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<frame::UIMainMatchingWindow> Window;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbySlotsRepository> Slots;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit RankedScreenCancelBattleButtonController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Window->OnCancelButtonPressed().Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(CancelMatchingAsync(Cts.Token())); });
    }

 private:
    Task<> CancelMatchingAsync(CancellationToken token) {
        if (!m.Lobby->IsInLobbyNow().Value()) co_return;
        if (!m.Slots->IsPlayerInLobbySlots(m.Account->Account()->Id))
            co_return co_await m.Quit->QuitAndCloseLobbyAsync(m.Lobby->CurrentLobbyId, token);
        if (!m.Lobby->IsInLeaderMode) throw HVException("Only the leader takes a team out of the queue");
        if (co_await SendCancelMatchingRequestAsync(token))
            co_await m.Messages->WaitFor<MatchingCancellationNotification>(token);
    }

    Task<bool> SendCancelMatchingRequestAsync(CancellationToken token) {
        HVLogger::Debug("RankedScreenCancelBattleButtonController.SendCancelMatchingRequestAsync");
        try {
            co_await m.Messages->SendCancelLobbyJoinToBattleRequestAsyncStrict(m.Lobby->CurrentLobbyId,
                                                                               token);
            co_return true;
        } catch (const std::exception&) {
            HVLogger::Exception(
                "RankedScreenCancelBattleButtonController.SendCancelMatchingRequestAsync: Can not cancel "
                "matching!",
                std::current_exception());
            m.Dialogs->ShowError(LocalizationStringIds::FAILED_TO_CANCEL_READY_STATE_OF_SQUAD,
                                 DomainEnum::LOBBY, kNotCancelled);
            co_return false;
        }
    }

    const Needs m;
};

}  // namespace

void UseCancelOfTeams(Container& scene) {
    scene.BindInterfacesTo<RankedScreenCancelBattleButtonController>();
}

}  // namespace zarn::lobby
