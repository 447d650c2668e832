#pragma once

namespace zarn {
class Container;
}

// What stands around the model, and how it is improved.
namespace zarn::entity {

/// Fills the header, and the level bar with the level that has been reached.
void UseCommonInfo(Container& scene);
/// Lets the player choose the level of a building.
void UseGradePanel(Container& scene);
/// Says where to get what the player does not have yet.
void UseOpenRequirements(Container& scene);
/// Buys the next level.
void UseUpgradeButton(Container& scene);
/// Tells how levels change what is shown: the next one, and the one that was bought.
void UseLevelUp(Container& scene);
/// The ways to another entity: the arrows, and the button between a unit and the one that it raises.
void UseNavigation(Container& scene);

}  // namespace zarn::entity
