#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::competitions {

/// Competitions with their stages: the way in from the main screen, the section, and its windows.
void UseCompetitions(Container& scene, const frame::UIMainContext& context);

// Its parts.

void UseCompetitionPanels(Container& scene);
void UseBattlePanel(Container& scene);
void UseCompetitionWindows(Container& scene);

}  // namespace zarn::competitions
