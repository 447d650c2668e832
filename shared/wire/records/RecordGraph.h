#pragma once
#include <functional>
#include <string>
#include <vector>

#include "shared/wire/records/Record.h"

// Records refer to each other in all directions, in circles too. These functions work on a record together
// with everything that can be reached from it, through fields that travel and those that do not.

namespace zarn {

/// Says which records are part of a graph; without one, all are.
using RecordFilter = std::function<bool(const HolmvikSerializable&)>;

/// The root and the records that can be reached from it through those that belong, each one once.
std::vector<Ref<HolmvikSerializable>> RecordsOf(Ref<HolmvikSerializable> root,
                                                const RecordFilter& belongs = nullptr);

/// Makes a record refer to nothing; its containers of records become absent.
void ClearReferences(HolmvikSerializable& record);

/// Clears the references of all records that can be reached, so that circles are freed. Records for which
/// `belongs` is false are let go of but stay whole.
void TakeApart(Ref<HolmvikSerializable> root, const RecordFilter& belongs = nullptr);

/// Frees those of the records that only hold each other, and gives back the others. What somebody else holds
/// stays whole, with all that it leads to. No record outside the list is looked into.
std::vector<Ref<HolmvikSerializable>> FreeCircles(std::vector<Ref<HolmvikSerializable>> records);

/// A copy that shares with the original only the records for which `belongs` is false.
Ref<HolmvikSerializable> DeepCopy(const HolmvikSerializable& root, const RecordFilter& belongs = nullptr);
template <class T>
Ref<T> DeepCopy(const Ref<T>& root, const RecordFilter& belongs = nullptr) {
    if (!root) return nullptr;
    return boost::static_pointer_cast<T>(DeepCopy(static_cast<const HolmvikSerializable&>(*root), belongs));
}

/// Says which fields of a class count; without one, all do.
using FieldFilter = std::function<bool(const RecordType&, const Row&)>;

/// Where the fields that travel differ first, as "Units[3].Type.Id: 5, 7"; empty when they are alike.
std::string FindDifference(const HolmvikSerializable& one, const HolmvikSerializable& other,
                           const FieldFilter& counts = nullptr);

}  // namespace zarn
