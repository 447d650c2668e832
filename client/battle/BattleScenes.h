#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn {
class Container;
struct MissionDescription;
}  // namespace zarn

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::view {

/// Makes the three scenes of a battle known, and binds what lasts as long as the application.
void InstallBattleScenes(Container& project);

/// Loads the built-in texts, and adds those of the rules, which otherwise come with the logon.
void SetOfflineTexts(const Map<int, Text>& contentTexts);

/// Opens a battle that has not begun, without any server. It ends in the logon scene.
void StartOfflineBattle(Ref<Battle> battle, Ref<MissionDescription> mission, int sideId, Container& project);

}  // namespace zarn::view
