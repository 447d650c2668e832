#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What the screen tells of the entity: numbers, abilities, and what it is good for.
void UseEntityFacts(Container& scene);

// Its parts

/// The tab with the description and what the entity is good for.
void UseInfoTab(Container& scene);
/// The tab with all numbers.
void UseStatsTab(Container& scene);
/// The icons of what the entity can do.
void UseFeatureHints(Container& scene);

}  // namespace zarn::entity
