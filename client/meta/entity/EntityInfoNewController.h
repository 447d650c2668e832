#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What the player looks at on the screen is new no longer: neither here nor for the server.
void UseNewMarks(Container& scene);

}  // namespace zarn::entity
