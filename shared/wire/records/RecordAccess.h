#pragma once
#include <cstring>

#include "shared/wire/records/Record.h"

// How code that knows a record only by its table gets at its members.

namespace zarn {

template <class T>
T& As(void* value) {
    return *static_cast<T*>(value);
}
template <class T>
const T& As(const void* value) {
    return *static_cast<const T*>(value);
}

/// Where the member of a row stands. A row that is not stored has no place of its own; see
/// Row::Use::Unstored.
inline const void* PlaceOf(const HolmvikSerializable& record, const Row& row) {
    return reinterpret_cast<const std::byte*>(&record) + row.Offset;
}
inline void* PlaceOf(HolmvikSerializable& record, const Row& row) {
    return reinterpret_cast<std::byte*>(&record) + row.Offset;
}

/// The record that a member of any Ref type refers to. Every record class begins with its
/// HolmvikSerializable, so the pointer is the same whatever the member's type.
inline HolmvikSerializable* ReferenceAt(const void* reference) {
    HolmvikSerializable* record;
    std::memcpy(&record, reference, sizeof(record));
    return record;
}
/// Makes the member refer to a record that its kind accepts.
inline void SetReference(void* reference, Ref<HolmvikSerializable> record) {
    HolmvikSerializable* const old = ReferenceAt(reference);
    HolmvikSerializable* const held = record.detach();
    std::memcpy(reference, &held, sizeof(held));
    if (old) intrusive_ptr_release(old);
}

inline bool IsReference(const Kind& kind) {
    return kind.Form == Wire::Object || kind.Form == Wire::Entity || kind.Form == Wire::Message;
}
inline bool IsContainer(const Kind& kind) { return kind.Container != nullptr; }

/// Whether a text, a container or a reference is absent.
inline bool IsAbsent(const Kind& kind, const void* value) {
    if (IsReference(kind)) return !ReferenceAt(value);
    return kind.Form == Wire::String ? !As<Text>(value)
                                     : IsContainer(kind) && !kind.Container->Look(value).IsPresent;
}

}  // namespace zarn
