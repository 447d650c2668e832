#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::lobby {

/// Lobbies and teams: the list, the screen of the one that the player is in, and when teams are matched.
void UseLobbyAndTeam(Container& scene, const frame::UIMainContext& context);

// Its parts.

void UseLobbyCommon(Container& scene);
void UseModeAndMapSelection(Container& scene);
void UseLobbySlots(Container& scene);
void UseCustomLobby(Container& scene);
void UseRankedLobby(Container& scene);
void UseCancelOfTeams(Container& scene);
void UseSpectatorsOfTesters(Container& scene);
void UsePlayersLists(Container& scene);
void UseLobbyInvitations(Container& scene);
void UseLobbyList(Container& scene, const frame::UIMainContext& context);
void UseLobbyScreen(Container& scene, const frame::UIMainContext& context);
void UseMatchingReminders(Container& scene);

}  // namespace zarn::lobby
