#pragma once

namespace zarn {
class Container;
}

namespace zarn::terms {

/// Shows the terms of use over everything until the player has accepted them.
void UsePrivacyAndTerms(Container& scene);

}  // namespace zarn::terms
