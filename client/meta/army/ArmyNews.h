#pragma once

namespace zarn {
class Container;
}

namespace zarn::army {

/// Whatever the server tells of the army, and the mark on the button that leads there.
void UseArmyNews(Container& scene);

}  // namespace zarn::army
