#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {
enum class ProductItemTypeEnum : int;
}  // namespace zarn

namespace zarn::server {

/// The class with that name, such as "UnitType"; null when there is none.
const RecordType* FindRecordClass(std::string_view name);

/// The classes of the records to which a field of that kind can refer.
const std::vector<const RecordType*>& ClassesOf(const Kind& reference);

/// The class of what players own of that kind; null when there is none.
const RecordType* ClassOfGood(ProductItemTypeEnum type);

/// The row of the member with that name; null when the class has none.
const Row* FindMember(const RecordType& type, std::string_view name);

}  // namespace zarn::server
