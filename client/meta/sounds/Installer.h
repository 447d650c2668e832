#pragma once

namespace zarn {
class Container;
}

namespace zarn::sounds {

/// The music, and the sounds that tell of a change: of the purse, the faction, the settings, and of an
/// opponent who is found.
void UseMainAudio(Container& scene);

}  // namespace zarn::sounds
