#pragma once

namespace zarn {
class Container;
}

// The testers' buttons on the screens of the features. Each stands beside its feature.

namespace zarn::arena {
void UseArenaCheats(Container& scene);
}
namespace zarn::army {
void UseArmyCheats(Container& scene);
}
namespace zarn::campaign {
void UseCampaignCheats(Container& scene);
}
namespace zarn::daily {
void UseStarterCheats(Container& scene);
void UseMonthlyCheats(Container& scene);
}  // namespace zarn::daily
namespace zarn::entity {
void UseEntityCheats(Container& scene);
}
namespace zarn::leagues {
void UseLeaguesCheats(Container& scene);
}
namespace zarn::lobby {
/// Testers choose the mission of a battle and the script to play it with.
void UseCustomBattle(Container& scene);
}  // namespace zarn::lobby
namespace zarn::main_screen {
void UseMainScreenCheats(Container& scene);
}
namespace zarn::pass {
void UseBattlePassCheats(Container& scene);
}
namespace zarn::settings {
void UseSettingsCheats(Container& scene);
}
namespace zarn::shop {
void UseShopCheats(Container& scene);
}
