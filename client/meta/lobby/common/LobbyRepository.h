#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/locations/DataToGo.h"
#include "client/meta/lobby/common/LobbySlotsRepository.h"
#include "client/meta/lobby/common/PlayersListsRepository.h"

namespace zarn {
class AccountDataSource;
class UserConfigurationDataSource;
namespace view {
class MatchingService;
}
}  // namespace zarn

namespace zarn::lobby {

/// The one lobby or team that the player is in. It asks nothing of the server: the screens and whoever hears
/// the server's news write here.
class LobbyRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    static constexpr int kNoLobby = -1;
    struct Needs {
        std::shared_ptr<UserConfigurationDataSource> Configuration;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<lobby::LobbySlotsRepository> Slots;
        std::shared_ptr<lobby::PlayersListsRepository> PlayersLists;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
    };

    explicit LobbyRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    IReadOnlyReactiveProperty<bool>& IsInLobbyNow() const { return m_isInLobbyNow; }
    /// Whenever the player comes into a lobby, also from another one.
    Subject<LobbyScreenData> OnLobbyEntered;
    Event<> OnLobbyLeft;

    LobbyTypeEnum LastLobbyType{};
    bool IsInLeaderMode = false, IsGoingToBattle = false;
    /// kNoLobby once the player has quit, or the lobby has ended.
    int CurrentLobbyId = 0;
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
    std::optional<int> SelectedMapId;
    LobbyPrivacyEnum Privacy{};
    /// How far the members of a team may be from their leader.
    int RatingDeltaMax = 0;
    /// When the teams of its mode meet next, and it has to be ready.
    std::optional<DateTime> TeamsMeet;

    /// Fails while the player's own account is unknown, and then changes nothing.
    void LobbyEntered(const LobbyScreenData& data);
    void LobbyLeft();

 private:
    const Needs m;
    ReactiveProperty<bool> m_isInLobbyNow;
    Subscription m_seats;
};

}  // namespace zarn::lobby
