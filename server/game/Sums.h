#pragma once

namespace zarn {
struct ProductItem;
struct Products;
}  // namespace zarn

namespace zarn::server {

/// Adds up entries about the same thing.
Products Summed(const Products& products);
/// How much of a currency is among them.
int AmountIn(const Products& products, int currencyId);
/// Whether some of it is among them.
bool Contains(const Products& products, const ProductItem& good);

}  // namespace zarn::server
