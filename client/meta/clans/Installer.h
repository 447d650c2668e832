#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::clans {

/// The player's clan, and all others.
void UseClans(Container& scene, const frame::UIMainContext& context);

// Its parts.

/// What all screens of clans ask.
void UseClanServices(Container& scene);
void UseClanInfoWindow(Container& scene);
void UseClanList(Container& scene, const frame::UIMainContext& context);
/// The sections of the player's clan, and the tabs that lead to them.
void UsePlayerClanInfoSection(Container& scene, const frame::UIMainContext& context);
void UseClanParticipantsSection(Container& scene, const frame::UIMainContext& context);
void UseClanCallsSection(Container& scene, const frame::UIMainContext& context);
void UseClanBottomBar(Container& scene, const frame::UIMainContext& context);
/// The windows in which clans are founded and changed.
void UseClanEditing(Container& scene);

}  // namespace zarn::clans
