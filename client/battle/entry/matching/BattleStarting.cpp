#include "client/battle/entry/matching/BattleStarting.h"

#include "client/app/analytics/ReplayEventsService.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/battle/entry/matching/ReplayBattleStarter.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn::view {

void BattleStartingInstaller::UseBattleStarting(Container& container) {
    container.BindInterfacesAndSelfTo<GoToBattleNotificationReactor>();
    container.Bind<MatchingStateModel>();
    container.Bind<MatchingActionsBlocker>();
    container.BindInterfacesAndSelfTo<MatchingService>();
    container.BindInterfacesAndSelfTo<ReplayBattleStarter>();
}

}  // namespace zarn::view
