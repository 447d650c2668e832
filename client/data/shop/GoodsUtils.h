#pragma once
#include "shared/protocol/economy/Currency.h"

namespace zarn {

/// Goods of the shop, a sale, or the client's view of either.
template <class T>
concept PricedGoods = requires(const T& goods) {
    goods.CostType;
    goods.CostValue;
    goods.Sku;
};

namespace GoodsUtils {

bool IsPaidWith(const PricedGoods auto& goods, int currencyId) {
    return goods.CostType && goods.CostType->Id == currencyId;
}

/// Whether the phone's store sells it.
bool IsForNativePurchase(const PricedGoods auto& goods) {
    return !goods.Sku.IsEmpty() || IsPaidWith(goods, Currency::ID_REAL);
}
/// Whether only the store does.
bool IsPureRealProduct(const PricedGoods auto& goods) {
    return !goods.Sku.IsEmpty() && IsPaidWith(goods, Currency::ID_REAL);
}
bool IsFree(const PricedGoods auto& goods) {
    return IsPaidWith(goods, Currency::ID_FREE) || (goods.CostValue == 0 && !IsForNativePurchase(goods));
}

}  // namespace GoodsUtils
}  // namespace zarn
