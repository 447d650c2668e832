#pragma once
#include <functional>

#include "platform/values/Containers.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"
#include "shared/wire/types/CommonEnums.h"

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

/// Loads the built-in texts, and adds those of the rules in the same language, which otherwise come with the
/// logon.
void SetOfflineTexts(const std::function<Map<int, Text>(LocaleEngineEnum)>& contentTextsIn);

/// Opens a battle that has not begun, without any server. It ends in the logon scene.
void StartOfflineBattle(Ref<Battle> battle, Ref<MissionDescription> mission, int sideId, Container& project);

}  // namespace zarn::view
