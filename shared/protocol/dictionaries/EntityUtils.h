#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct ChangeEntityNotification;

namespace EntityUtils {

/// Applies the patches in their order, whatever versions they carry.
void ChangeEntities(const ChangeEntityNotification& notification);

/// Sets the entity's properties of those names. An unknown name, or a value that does not fit, is logged and
/// passed over; a property that cannot be set throws ArgumentException.
void ChangeEntity(Entity& entity, const Map<Text, int>& valuesMap);

}  // namespace EntityUtils
}  // namespace zarn
