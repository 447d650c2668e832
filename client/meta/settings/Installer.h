#pragma once

namespace zarn {
class Container;
}

namespace zarn::settings {

/// What the player chooses for this device, and what else stands in that window.
void UseSettings(Container& scene);

/// Asks for stars when the server thinks that it is time.
void UseRateUs(Container& scene);

}  // namespace zarn::settings
