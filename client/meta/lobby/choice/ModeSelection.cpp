/*
 * Offers the modes that the server's configuration allows for lobbies or for teams, and has the
 * player choose one. The repository keeps no list of its own but reads the configuration at each
 * call. GetModeInfo sorts that list, shows it in the window and turns the number chosen back into
 * a mode.
 */
#include "client/meta/lobby/choice/ModeSelection.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/texts/ModeNameConstructor.h"

namespace zarn::lobby {

void ModeSelectionRepository::Initialize() {
    SubscribeToAllDataReady([this] { SetDataReady(); }, Cts.Token(), m_configuration);
}

std::vector<ModeInfo> ModeSelectionRepository::GetGameModesByLobbyType(LobbyTypeEnum lobbyType,
                                                                       bool includeAll) const {
    // Stops the call before the configuration, which may not have arrived, is dereferenced.
    ThrowIfDataNotReady();
    const LobbyConfiguration& configuration = *m_configuration->LobbyConfiguration();
    std::vector<ModeInfo> modes;
    if (includeAll) modes.push_back(kAllModes);
    // Flattens the groups: PVP with 1x1 and 2x2 becomes two modes, {PVP, 1x1} and {PVP, 2x2}.
    for (const auto& [missionType, playersConfigs] : lobbyType == LobbyTypeEnum::TEAM
                                                         ? configuration.AvailableTeamBattleTypes
                                                         : configuration.AvailableLobbyBattleTypes) {
        for (const MissionPlayersConfigEnum players : playersConfigs) modes.push_back({missionType, players});
    }
    return modes;
}

// kAllModes is replaced by the real modes and is not itself among them. Any other filter comes
// back as a list of one, without a check that the server offers it.
std::vector<ModeInfo> ModeSelectionRepository::GetGameModesByFilter(LobbyTypeEnum lobbyType,
                                                                    ModeInfo filter) const {
    return filter == kAllModes ? GetGameModesByLobbyType(lobbyType, false) : std::vector{filter};
}

Task<std::optional<ModeInfo>> ModeSelectionWindowUIService::GetModeInfo(LobbyTypeEnum lobbyType,
                                                                        std::optional<ModeInfo> selectedMode,
                                                                        bool includeAll,
                                                                        CancellationToken token) const {
    std::vector<ModeInfo> modes = m_modes->GetGameModesByLobbyType(lobbyType, includeAll);
    // Groups the modes by mission type and keeps the server's order within a type. It has to come
    // before the options are made, as the number chosen indexes `modes`.
    std::ranges::stable_sort(modes, {}, &ModeInfo::MultiplayerMissionType);
    Selection selection{.Title = LocalizationStringIds::MODE_SELECTION};
    for (const ModeInfo& mode : modes) {
        // The size before the push is the number this option will get. Without a selected mode
        // nothing matches, and `Selected` stays 0.
        if (mode == selectedMode) selection.Selected = static_cast<int>(selection.Options.size());
        selection.Options.push_back(
            {.Name = [mode] { return ModeNameConstructor::GetModeConfig(mode.MissionPlayersConfig); },
             .Picture = PictureOfMode(mode.MissionPlayersConfig),
             .IsArena = mode.MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE});
    }
    const auto chosen = co_await m_window->SelectAsync(std::move(selection), std::move(token));
    co_return chosen ? std::optional(modes[*chosen]) : std::nullopt;
}

}  // namespace zarn::lobby
