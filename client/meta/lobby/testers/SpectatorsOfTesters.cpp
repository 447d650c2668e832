/*
 * Adds a way to join and leave a lobby's spectators, installed only if the settings allow it and
 * the regular feature is off. Entering a lobby starts listening to the list of spectators and to
 * the toggle, and leaving it stops this. A press of the toggle sends a request and then changes
 * the local list, whose subscription brings the toggle and the count up to date.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/screen/LobbySeats.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/DataFields.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"

namespace zarn::lobby {
namespace {

struct LobbyAndTeamInstallerConfig {
    static constexpr const char* NAME = "module_config_lobby";

    // Off unless the settings turn it on.
    bool AllowSpectatorsWithoutFeatureToggle = false;
    void DataParts(DataFields& data) {
        data("AllowSpectatorsWithoutFeatureToggle", AllowSpectatorsWithoutFeatureToggle);
    }
};

/// Lets testers watch a lobby's battle where the servers do not offer that yet. It does not wait for answers.
class LobbySpectatorsControllerDebug final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<LobbyScreenView> View;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbySpectatorsRepository> Spectators;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<net::IServerMessagesService> Messages;
    };

    // The view is reached through m, since needs has been moved from by then. This works because m
    // is declared before m_view and is therefore initialized first.
    explicit LobbySpectatorsControllerDebug(Needs needs)
        : m(std::move(needs)), m_view(*m.View->CustomLobbyScreen) {}

    void Initialize() override {
        Subscriptions += m.Lobby->OnLobbyEntered.Subscribe([this](const LobbyScreenData&) {
            // The subscriptions of a lobby live in m_inLobby rather than in Subscriptions, so they
            // end with the lobby and do not pile up when the player enters another.
            m_inLobby.BeginAnew();
            m_inLobby += m.Spectators->SpectatorsList().Subscribe(
                [this](const auto& spectators) { UpdateSpectatorsPanel(spectators); });
            m_inLobby += m_view.JoinBattleAsSpectatorToggle->OnToggleChanged.Subscribe(
                [this](UIToggle&, bool) { TaskUtils::HVForgetWithCancelling(ChangeAsync(Cts.Token())); });
            m_view.SpectatorsPanel->SetActive(true);
        });
        Subscriptions += m.Lobby->OnLobbyLeft.Subscribe([this] { m_inLobby.End(); });
    }

 private:
    int OwnId() const { return m.Account->Account()->Id; }

    void UpdateSpectatorsPanel(const std::vector<int>& spectators) const {
        // The toggle follows the repository, not the last press.
        m_view.JoinBattleAsSpectatorToggle->SetIsToggled(m.Spectators->IsAccountSpectator(OwnId()));
        m_view.SpectatorsCountText->SetText(
            fmt::format("#\u0417\u0440\u0438\u0442\u0435\u043b\u0435\u0439: {}", spectators.size()));
    }

    // The direction comes from the repository and not from the toggle: who is a spectator now asks
    // to be removed, and anybody else to be added. If sending throws, the local list stays as it
    // was.
    Task<> ChangeAsync(CancellationToken token) {
        const bool watches = !m.Spectators->IsAccountSpectator(OwnId());
        co_await (watches ? SendAsync<AddLobbySpectatorRequest>(token)
                          : SendAsync<RemoveLobbySpectatorRequest>(token));
        std::vector<int> spectators = m.Spectators->SpectatorsList().Value();  // others may have come
        // The own id is removed first in both cases, so it cannot appear twice. With own id 7,
        // joining {4, 9} gives {4, 9, 7}, and so does joining {4, 7, 9}, if 7 arrived during the
        // wait.
        std::erase(spectators, OwnId());
        if (watches) spectators.push_back(OwnId());
        m.Spectators->SpectatorsList() = std::move(spectators);
    }
    // Serves both requests, which need the same two fields. It is no coroutine itself but passes
    // on the task of the message service.
    template <class Request>
    Task<> SendAsync(CancellationToken token) const {
        const auto request = New<Request>();
        request->LobbyId = m.Lobby->CurrentLobbyId;
        request->AccountId = OwnId();
        return m.Messages->SendAsync(request, token);
    }

    const Needs m;
    const LobbyCustomScreenView& m_view;
    Period m_inLobby;
};

}  // namespace

void UseSpectatorsOfTesters(Container& scene) {
    const auto settings =
        BuiltInResources::Current().Load<LobbyAndTeamInstallerConfig>(LobbyAndTeamInstallerConfig::NAME);
    const auto features = scene.Resolve<PersistentFeatureToggleRepository>();
    // Null settings count as not allowed.
    if (settings && settings->AllowSpectatorsWithoutFeatureToggle &&
        !features->IsFeatureEnabledSafe(CommonFeature::LOBBY_SPECTATOR))
        scene.BindInterfacesTo<LobbySpectatorsControllerDebug>();
}

}  // namespace zarn::lobby
