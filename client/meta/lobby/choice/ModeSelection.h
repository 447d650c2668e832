#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ModeInfo.h"
#include "client/meta/lobby/choice/SelectionWindow.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn {
class UserConfigurationDataSource;
}

namespace zarn::lobby {

/// Stands for all modes.
constexpr ModeInfo kAllModes{MultiplayerMissionTypeEnum::NONE, MissionPlayersConfigEnum::None};

/// The modes that the server offers to lobbies and teams.
class ModeSelectionRepository final : public IAsyncDataSource,
                                      public IInitializable,
                                      public DisposableWithCts {
 public:
    explicit ModeSelectionRepository(std::shared_ptr<UserConfigurationDataSource> configuration)
        : IAsyncDataSource({.Resettable = false}), m_configuration(std::move(configuration)) {}
    void Initialize() override;

    /// That of the lobby in which the player is.
    ModeInfo ModeSelected;

    std::vector<ModeInfo> GetGameModesByLobbyType(LobbyTypeEnum lobbyType, bool includeAll) const;
    /// Those that a filter lets through.
    std::vector<ModeInfo> GetGameModesByFilter(LobbyTypeEnum lobbyType, ModeInfo filter) const;

 private:
    const std::shared_ptr<UserConfigurationDataSource> m_configuration;
};

/// Lets the player choose a mode.
class ModeSelectionWindowUIService final {
 public:
    ModeSelectionWindowUIService(std::shared_ptr<ModeSelectionRepository> modes,
                                 std::shared_ptr<ModeSelectionWindow> window)
        : m_modes(std::move(modes)), m_window(std::move(window)) {}

    /// None where the player has closed the window, or there is nothing to choose from.
    Task<std::optional<ModeInfo>> GetModeInfo(LobbyTypeEnum lobbyType, std::optional<ModeInfo> selectedMode,
                                              bool includeAll, CancellationToken token) const;

 private:
    const std::shared_ptr<ModeSelectionRepository> m_modes;
    const std::shared_ptr<ModeSelectionWindow> m_window;
};

}  // namespace zarn::lobby
