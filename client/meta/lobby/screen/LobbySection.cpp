#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/ParamNames.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/choice/MapSelection.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/screen/LobbyHalves.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

enum FactionErrorId : std::uint16_t { kFactionUnavailable = 22, kFactionNotChanged = 23 };

/// The player stays here until he leaves the lobby, or its battle begins.
class LobbySectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyQuitUIService> Quit;
    };

    LobbySectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(std::move(frame), LocationType::Lobby, {}), m(std::move(needs)) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        if (const auto* lobby = dynamic_cast<const LobbyScreenData*>(data.get()))
            m.Lobby->LobbyEntered(*lobby);
    }
    void Back() override { m.Quit->QuitLobbyWithDialogAsync(m.Lobby->CurrentLobbyId, {}); }

 private:
    void OpenInternal() override {
        m.View->ActivateLobbyScreen(m.Lobby->LastLobbyType);
        m.View->Show();
    }
    void CloseInternal() override {
        m.View->Hide();
        const int lobbyId = m.Lobby->CurrentLobbyId;
        if (lobbyId != LobbyRepository::kNoLobby && !m.Lobby->IsGoingToBattle) {
            HVLogger::Warning("Lobby section was closed, but LobbyQuitRequest was not sent!",
                              {{CEParamNameI::LobbyId, lobbyId}});
            TaskUtils::HVForgetWithCancelling(m.Quit->QuitLobbyAsync(lobbyId, {}));
        }
        m.Lobby->LobbyLeft();
    }

    const Needs m;
};

/// While the player is in a lobby, that decides whether he may change his army.
class LobbyFactionChanger final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyRequestGuard> Guard;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<RankedScreenEnterBattleStateModel> EnterBattle;
    };

    explicit LobbyFactionChanger(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Lobby->OnLobbyEntered.Subscribe([this](const LobbyScreenData&) {
            m.Factions->SetFactionSelectHandler(
                [this](FactionEnum faction) { return SendChangeFactionRequestAsync(faction); });
        });
        Subscriptions +=
            m.Lobby->OnLobbyLeft.Subscribe([this] { m.Factions->SetFactionSelectHandler(nullptr); });
    }

 private:
    void DisposeInternal() override { m.Factions->SetFactionSelectHandler(nullptr); }

    Task<bool> SendChangeFactionRequestAsync(FactionEnum faction) {
        if (m.EnterBattle->WaitingForBattleStart.Value()) co_return false;
        try {
            const auto answer = co_await m.Guard->Guarded(
                m.Messages->SendChangeFactionRequestAsync(m.Lobby->CurrentLobbyId, faction, Cts.Token()),
                {.Header = Ids::FAILED_TO_CHANGE_FACTION,
                 .ErrorId = kFactionNotChanged,
                 .UnavailableErrorId = kFactionUnavailable,
                 .GoneText = "SetFactionAnswer.LOBBY_NOT_FOUND",
                 .NoAnswerText = "Can not send SetFactionRequest",
                 .Untold = {SetFactionAnswer::MATCHING_STARTED}});
            co_return answer != nullptr;
        } catch (const OperationCanceledException&) {
            co_return false;
        }
    }

    const Needs m;
};

}  // namespace

void UseLobbyScreen(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<LobbyScreenView>(scene, "Lobby/Screen", context.BottomLayerRoot);
    UseCustomLobby(scene);
    UseRankedLobby(scene);
    UseCancelOfTeams(scene);
    UseLobbySlots(scene);
    UseSpectatorsOfTesters(scene);
    scene.BindInterfacesAndSelfTo<LobbyFactionChanger>();
    scene.BindInterfacesAndSelfTo<LobbySectionUILayer>().NonLazy();
}

void UseLobbyAndTeam(Container& scene, const frame::UIMainContext& context) {
    UseLobbyCommon(scene);
    UseLobbyScreen(scene, context);
    UseModeAndMapSelection(scene);
    UsePlayersLists(scene);
    UseLobbyInvitations(scene);
    UseLobbyList(scene, context);
    UseMatchingReminders(scene);
}

}  // namespace zarn::lobby
