#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::daily {

/// Rewards for coming back every day: a calendar for a player's first days and one for each month, with their
/// icons on the main screen. Each opens by itself once after the start of the game.
void UseDailyRewards(Container& scene);

// Its parts.

void UseEntranceRewardsQueue(Container& scene);
void UseStarterWindow(Container& scene);
void UseMonthlyWindow(Container& scene);
void UseCalendarIcons(Container& scene);

}  // namespace zarn::daily
