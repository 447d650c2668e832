#include "client/battle/entry/scene/BattleEvents.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"

namespace zarn::view {
namespace {

constexpr int kLastTutorialMission = 6;
/// Behind it follow the finish of that mission, and the start and finish of each next one.
constexpr int kFirstMissionStartEvent =
    static_cast<int>(AnalyticsEventType::Tutor_1_Tutorial_Mission_Start_1);

}  // namespace

void BattleEventsRepository::BattleInitializedInvoke() {
    BattleInitialized.RaiseGuarded("BattleInitialized");
    m_isBattleInitialized = true;
}

void BattleEventsRepository::BattleFinishedInvoke(int winnerAllianceId, FactionEnum faction) {
    // Who only watches is glad for whoever wins.
    const bool isWon = ClientBattleContext::Session.IsSpectator
                           ? winnerAllianceId > 0
                           : winnerAllianceId == ClientBattleContext::Run.OwnSide.AllianceId;
    BattleFinished.RaiseGuarded("BattleFinished", isWon, faction);
    AllianceWinBattle.Raise(winnerAllianceId);
}

void BattleAnalyticsEventSender::Send(int missionId, int step) const {
    if (missionId < 1 || missionId > kLastTutorialMission) return;
    m_analytics->SendCustomEvent(
        static_cast<AnalyticsEventType>(kFirstMissionStartEvent + 2 * (missionId - 1) + step));
}

}  // namespace zarn::view
