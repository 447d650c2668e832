#pragma once

namespace zarn {
struct Products;
}

namespace zarn::server {

/// Adds up entries about the same thing.
Products Summed(const Products& products);
/// How much of a currency is among them.
int AmountIn(const Products& products, int currencyId);

}  // namespace zarn::server
