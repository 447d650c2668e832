#pragma once

namespace zarn {
class Container;
}

namespace zarn::first_mission {

/// Takes a new player into the first mission as soon as they have accepted the terms.
void UseFirstMission(Container& scene);

}  // namespace zarn::first_mission
