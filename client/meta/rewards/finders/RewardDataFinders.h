#pragma once

namespace zarn {
class Container;
}  // namespace zarn

// Where the data of rewards comes from: a finder for each kind of product. Batteries have none.
namespace zarn::rewards {

/// Of currencies, chests and parts of avatars.
void BindTreasureFinders(Container& scene);
void BindFeaturePackFinder(Container& scene);
/// Of cards, scrolls and equipment.
void BindArmyFinders(Container& scene);

}  // namespace zarn::rewards
