#pragma once

namespace zarn {
class Container;
}

namespace zarn::account {

/// What the server says of the account meanwhile: its purse, its cards, its feature packs, and limits that it
/// has reached.
void UseAccountNews(Container& scene);

}  // namespace zarn::account
