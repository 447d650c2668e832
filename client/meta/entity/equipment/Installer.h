#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// What the unit or hero wears, and what it could.
void UseEquipment(Container& scene);

}  // namespace zarn::entity
