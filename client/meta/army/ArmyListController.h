#pragma once

namespace zarn {
class Container;
}

namespace zarn::army {

/// What happens in the list of the army; needs an ArmyListView and an ArmyListRepository.
void UseArmyList(Container& scene);

}  // namespace zarn::army
