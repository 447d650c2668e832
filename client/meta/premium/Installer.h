#pragma once

namespace zarn {
class Container;
}

namespace zarn::premium {

/// The panel in the top bar that tells how long premium lasts, and the window in which it is bought.
void UsePremium(Container& scene);

}  // namespace zarn::premium
