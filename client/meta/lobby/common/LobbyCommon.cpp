/*
 * Binds into a scene's container the repositories and services that lobbies and teams share, so
 * that they can be handed to one another: the quitting service, for one, needs both the messages
 * handler and the lobby repository.
 */
#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/people/AccountRelationsRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"

namespace zarn::lobby {

void UseLobbyCommon(Container& scene) {
    scene.BindInterfacesAndSelfTo<MatchingIntervalsRepository>();
    // It subscribes to its news in Initialize, which it has from IInitializable, so it is bound by
    // its interfaces as well as by its own type.
    scene.BindInterfacesAndSelfTo<LobbyQuitUIService>();
    scene.Bind<LobbyCommonMessagesHandler>();
    scene.Bind<LobbyRequestGuard>();
    scene.Bind<LobbyCreationService>();
    scene.BindInterfacesAndSelfTo<PlayersListsRepository>();
    scene.BindInterfacesAndSelfTo<LobbyRepository>();
    scene.Bind<LobbyGoToBattleService>();
}

}  // namespace zarn::lobby
