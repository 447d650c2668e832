#include "server/game/Sums.h"

#include "shared/protocol/rewards/Products.h"

namespace zarn::server {

Products Summed(const Products& products) {
    Products sums;
    for (const Ref<ProductItem>& item : products.ProductItems) {
        const auto same = std::ranges::find_if(sums.ProductItems, [&](const Ref<ProductItem>& sum) {
            return sum->Type == item->Type && sum->TypeId == item->TypeId;
        });
        if (same == sums.ProductItems.end()) {
            sums.ProductItems.Add(New<ProductItem>(*item));
        } else {
            (*same)->Amount += item->Amount;
        }
    }
    return sums;
}

int AmountIn(const Products& products, int currencyId) {
    int amount = 0;
    for (const Ref<ProductItem>& item : products.ProductItems) {
        if (item->Type == ProductItemTypeEnum::CURRENCY && item->TypeId == currencyId) amount += item->Amount;
    }
    return amount;
}

bool Contains(const Products& products, const ProductItem& good) {
    return std::ranges::any_of(products.ProductItems, [&](const Ref<ProductItem>& item) {
        return item->Type == good.Type && item->TypeId == good.TypeId;
    });
}

}  // namespace zarn::server
