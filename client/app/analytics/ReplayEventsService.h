#pragma once
#include <memory>
#include <string>

#include "core/analytics/ClientEvents.h"
#include "core/time/TimeSource.h"

namespace zarn::inline battle {
struct Battle;
}

namespace zarn {

struct MissionDescription;

/// Tells the event service which replays are watched, and for how long.
class IReplayEventsService {
 public:
    virtual ~IReplayEventsService() = default;
    virtual void SaveInfoAboutBattleLoading(std::string replayUrl, int replaySize) = 0;
    virtual void SendReplayStartEvent(const Battle& battle, const MissionDescription* missionDescription) = 0;
    virtual void SendReplayFinishEvent() = 0;
};

class ReplayEventsService : public IReplayEventsService {
 public:
    ReplayEventsService(std::shared_ptr<IClientEventsService> clientEventsService,
                        std::shared_ptr<ITimeSource> timeSource)
        : m_clientEventsService(std::move(clientEventsService)), m_timeSource(std::move(timeSource)) {}

    void SaveInfoAboutBattleLoading(std::string replayUrl, int replaySize) override;
    void SendReplayStartEvent(const Battle& battle, const MissionDescription* missionDescription) override;
    void SendReplayFinishEvent() override;

 private:
    /// The replay that is watched.
    struct Replay {
        std::string Url;
        int Size = -1;
        Text BattleId, Faction;  // absent until it starts
        ParamsPairList Mission;
        DateTime StartTime;
    };

    const std::shared_ptr<IClientEventsService> m_clientEventsService;
    const std::shared_ptr<ITimeSource> m_timeSource;
    Replay m_replay;
};

}  // namespace zarn
