#pragma once

namespace zarn {
class Container;
}

namespace zarn::results {

/// What a player sees after a battle, before anything else.
void UseResults(Container& scene);

}  // namespace zarn::results
