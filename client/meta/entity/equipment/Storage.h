#pragma once

namespace zarn {
class Container;
}

namespace zarn::entity {

/// The items in the storage that the unit or hero could wear. Template "Entity/EquipmentTab".
void UseEquipmentStorage(Container& scene);

}  // namespace zarn::entity
