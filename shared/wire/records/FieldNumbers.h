#pragma once
#include <string_view>

#include "shared/wire/records/Record.h"

// Rule data names fields of records by text, as "life" or "isPremium", and treats them as numbers.

namespace zarn {

/// The row of the member with that name, whatever the case of its letters; null when there is none.
const Row* FindField(const RecordType& type, std::string_view name);

/// The value of a number, an enum, a boolean or a text that holds a number; 0 for whatever is absent. Throws
/// InvalidCastException for other kinds, FormatException for other texts and OverflowException for what an
/// int cannot hold.
int FieldNumber(const Kind& kind, const void* value);

/// Stores a number in a field of such a kind; throws OverflowException where it does not fit.
void SetFieldNumber(const Kind& kind, void* value, int number);

}  // namespace zarn
