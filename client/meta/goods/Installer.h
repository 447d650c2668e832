#pragma once

namespace zarn {
class Container;
}

namespace zarn::goods {

/// The cells in which things are sold.
void UseGoods(Container& scene);

}  // namespace zarn::goods
