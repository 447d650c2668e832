/*
 * Declares the two bindings that UsePremium joins: panel and window.
 */
#pragma once

namespace zarn {
class Container;
}

namespace zarn::premium {

void UsePremiumPanel(Container& scene);
void UsePremiumWindow(Container& scene);

}  // namespace zarn::premium
