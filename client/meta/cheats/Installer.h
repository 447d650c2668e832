#pragma once

namespace zarn {
class Container;
}

namespace zarn::cheats {

/// What the buttons of testers stand on (CheatButtons.h). Features bind theirs themselves.
void UseDebugCheat(Container& scene);

}  // namespace zarn::cheats
