#pragma once
#include <functional>
#include <string_view>

#include "server/content/missions/Mission.h"

namespace zarn {

struct MissionDescription;
struct Platform;

/// A battle of content/missions that needs no server: the player has its first side, and bots have the
/// others, unless GAICustomSettings says otherwise.
class SampleBattle {
    // First, as it tells which battles there are.
    Ref<MissionDescription> m_description;
    Platform& m_platform;

 public:
    /// Begins after the client's services. `onEnd` is called when the player has left the battle. Throws for
    /// a name that there is not.
    SampleBattle(Platform& platform, std::string_view name, std::function<void()> onEnd);
    void Open(Ref<Battle> battle) const;

    server::Mission Mission;
};

/// The application ends with it.
void OpenSampleBattle(Platform& platform, std::string_view name);

/// Runs frames until the battle shows that tick, or cannot get there by itself: it has ended, or waits for
/// the player. Throws where the battle does not start.
void ShowSampleBattleAt(Platform& platform, int tick);

/// Waits until the battle can be seen, and hands it to the profiler.
void OpenProfiler(Platform& platform);

}  // namespace zarn
