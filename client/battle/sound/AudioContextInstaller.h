#pragma once

namespace zarn {
class Container;
}

namespace zarn::view::AudioContextInstaller {

/// Gives the battle scene its sounds and its music.
void InstallBindings(Container& scene);

}  // namespace zarn::view::AudioContextInstaller
