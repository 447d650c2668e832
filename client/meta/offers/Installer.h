#pragma once

namespace zarn {
class Container;
}

namespace zarn::offers {

/// What the player is offered now, and how it looks.
void UseOffers(Container& scene);

}  // namespace zarn::offers
