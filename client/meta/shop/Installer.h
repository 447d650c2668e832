#pragma once

namespace zarn {
class Container;
}

namespace zarn::frame {
struct UIMainContext;
}

namespace zarn::shop {

/// Buying, whatever is paid with: see IBuyGoodsUIService.
void UsePurchases(Container& scene);
void UsePaymentMethodWindow(Container& scene);
/// The window of what a pack contains, in which it is bought.
void UsePackPreview(Container& scene);
/// The window in which the gold track of the battle pass is bought.
void UseGoldPassWindow(Container& scene);
/// The place that the button on the main screen leads to.
void UseShop(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::shop
