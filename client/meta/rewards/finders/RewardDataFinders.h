#pragma once
#include <map>
#include <memory>
#include <vector>

#include "platform/values/Containers.h"

namespace zarn {
class Container;
class DataFields;
class Sprite;
}  // namespace zarn

// Where the data of rewards comes from: a finder for each kind of product. Batteries have none.
namespace zarn::rewards {

struct CurrencyIconsConfig {
    static constexpr const char* NAME = "CurrencyIconsConfig";

    /// By the ids of the currencies: the plain icon, and the one for larger amounts.
    Map<int, std::vector<std::shared_ptr<const Sprite>>> Sprites;

    void DataParts(DataFields& data);
};

/// Of currencies, chests and parts of avatars.
void BindTreasureFinders(Container& scene);
void BindFeaturePackFinder(Container& scene);
/// Of cards, scrolls and equipment.
void BindArmyFinders(Container& scene);

}  // namespace zarn::rewards
