#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::server {

/// Fills each list of a dictionary with those of the entities that fit into it.
void FillDictionary(HolmvikSerializable& dictionary, const std::vector<Ref<Entity>>& entities);

template <class T>
Map<int, Ref<T>> ById(const List<Ref<T>>& types) {
    Map<int, Ref<T>> table{Present};
    for (const Ref<T>& type : types) table.Add(type->Id, type);
    return table;
}

}  // namespace zarn::server
