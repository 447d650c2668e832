#pragma once

namespace zarn {
class Container;
}

namespace zarn::queue {

/// The queue, with what the server announces, with refunds and new lists of offers.
void UseReactiveRewards(Container& scene);

/// The proposal to bind the account to a social profile, which comes up behind the result of a battle against
/// players.
void UseAuthOffer(Container& scene);

}  // namespace zarn::queue
