#pragma once

namespace zarn {
class Container;
}

namespace zarn::shop {

/// Buying, whatever is paid with: see IBuyGoodsUIService.
void UsePurchases(Container& scene);
void UsePaymentMethodWindow(Container& scene);
/// The window of what a pack contains, in which it is bought.
void UsePackPreview(Container& scene);
/// The window in which the gold track of the battle pass is bought.
void UseGoldPassWindow(Container& scene);

}  // namespace zarn::shop
