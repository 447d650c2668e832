#pragma once
#include <string_view>

namespace zarn {

struct Platform;

/// Opens a battle of content/missions without any server: the player has its first side, and bots have the
/// others, unless GAICustomSettings says otherwise. The application ends with it. Throws for a name that
/// there is not.
void OpenSampleBattle(Platform& platform, std::string_view name);

/// Runs frames until the battle shows that tick, or cannot get there by itself: it has ended, or waits for
/// the player. Throws where the battle does not start.
void ShowSampleBattleAt(Platform& platform, int tick);

/// Waits until the battle can be seen, and hands it to the profiler.
void OpenProfiler(Platform& platform);

}  // namespace zarn
