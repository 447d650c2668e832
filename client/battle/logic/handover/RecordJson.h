#pragma once
#include "core/json/Json.h"
#include "shared/wire/records/Record.h"

// Records as JSON: an object with a member for each field that travels, and the id of the class as
// "ObjectType" or "EntityType". Enums are numbers, but names where they are the keys of a map.

namespace zarn::RecordJson {

/// Says which fields are written as null, whatever they hold.
using Omitted = std::function<bool(const HolmvikSerializable& record, std::string_view field)>;

/// A reference back to a record that is being written is null.
JSON Write(const Kind& kind, const void* value, const Omitted& isOmitted);
/// Members that the record does not have are passed over. Throws for a value of the wrong form.
void Read(const JSON& json, const Kind& kind, void* value);

template <class T>
JSON Write(const T& value, const Omitted& isOmitted = nullptr) {
    return Write(KindOf<T>, &value, isOmitted);
}
template <class T>
T Read(const JSON& json) {
    T value{};
    Read(json, KindOf<T>, &value);
    return value;
}

}  // namespace zarn::RecordJson
