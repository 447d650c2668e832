#pragma once
#include <optional>
#include <string_view>

#include "platform/math/Math.h"
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {
enum class ObligatoryEnum : int;
}

namespace zarn::inline script {
struct GAIBuilding;
struct GAICommand;
struct GAIConfig;
}  // namespace zarn::inline script

namespace zarn::tools {

/// The order in which a bot builds: by tick, then by building, and its upgrades from level to level.
struct GAIBuildingComparer {
    /// Below 0 where `a` comes first, 0 where neither does. An absent one comes before all others.
    static int Compare(const GAIBuilding* a, const GAIBuilding* b);
    static int LoadComparison(const GAIBuilding& a, const GAIBuilding& b) { return Compare(&a, &b); }
};

}  // namespace zarn::tools

/// Colours and names for those who write scripts.
namespace zarn::tools::GAIEditorHelper {

/// That of a side's commands, or of those of one of its bot bases.
Color GetMainColor(int side, int base = -1);
/// That of the side's units in the battle; grey where the script names none.
Color GetBattleSideColor(const GAIConfig& config, int sideId);

/// The tick at which the command begins if the script runs straight to it. Disabled ones take no time here.
/// Throws AssertException for a command that is not in the list.
int CalculateTickOfExecution(const List<Ref<GAICommand>>& commands, const GAICommand& command);

// Names of the numbers in commands; empty for others.

std::string_view GetRouteTypeEng(int type);
std::string_view GetRouteTypeRu(int type);
std::string_view GetQuestObligatoryName(ObligatoryEnum type);
std::string_view GetQuestMissionName(int mission);
std::optional<std::string_view> GetAttackTypeName(int type);

}  // namespace zarn::tools::GAIEditorHelper
