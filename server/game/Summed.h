#pragma once

namespace zarn {
struct Products;
}

namespace zarn::server {

/// Adds up entries about the same thing.
Products Summed(const Products& products);

}  // namespace zarn::server
