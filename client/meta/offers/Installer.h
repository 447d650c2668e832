#pragma once

namespace zarn {
class Container;
}

namespace zarn::offers {

/// What the player is offered now, and how it looks.
void UseOffers(Container& scene);
/// The window of an offer, which may open by itself, and the icons on the main screen that lead there.
void UseOfferWindows(Container& scene);

// Parts of the second.

void UseOfferWindow(Container& scene);
void UseBoosts(Container& scene);

}  // namespace zarn::offers
