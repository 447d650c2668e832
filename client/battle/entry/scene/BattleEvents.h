#pragma once
#include <memory>

#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class AnalyticsAdaptersMediator;
}

namespace zarn::view {

/// The moments of a battle, for the HUD, the sound and the overlays.
class BattleEventsRepository {
 public:
    IReadOnlyReactiveProperty<bool>& IsBattleInitialized() const { return m_isBattleInitialized; }

    Event<> BattleInitialized, BattleRewound;
    /// Whether the own alliance has won, or for a spectator any, and the own faction.
    Event<bool, FactionEnum> BattleFinished;
    Event<int> AllianceWinBattle;

    // What the handlers of the first three throw is logged; the rest reaches the caller.
    void BattleInitializedInvoke();
    void BattleFinishedInvoke(int winnerAllianceId, FactionEnum faction);
    void OnBattleRewound() const { BattleRewound.RaiseGuarded("BattleRewound"); }

 private:
    ReactiveProperty<bool> m_isBattleInitialized;
};

/// Tells of the first six missions, which are the tutorial.
class BattleAnalyticsEventSender {
 public:
    explicit BattleAnalyticsEventSender(std::shared_ptr<AnalyticsAdaptersMediator> analytics)
        : m_analytics(std::move(analytics)) {}

    void SendMissionStartedEvent(int missionId) const { Send(missionId, 0); }
    void SendMissionFinishedEvent(int missionId) const { Send(missionId, 1); }

 private:
    void Send(int missionId, int step) const;

    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
};

}  // namespace zarn::view
