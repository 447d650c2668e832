/*
 * Keeps the registry of record classes. Each static RecordType adds itself during start-up; All()
 * later sorts a copy of that list, and the two lookups build their maps from it. These three
 * results are built once, at first use, so a class registered afterwards would not appear in them.
 */
#include "shared/wire/records/Record.h"

#include <algorithm>
#include <boost/unordered/unordered_flat_map.hpp>
#include <tuple>
#include <unordered_map>

#include "shared/wire/records/RecordText.h"

namespace zarn {
namespace {

// A static inside the function exists from the first call on, so record tables in other source
// files can register in whatever order they are initialised.
std::vector<const RecordType*>& Registered() {
    static std::vector<const RecordType*> types;
    return types;
}

// Counts only the leading rows that travel. A field placed after a TEXT or TRANSIENT row would be
// left out of Fields().
std::size_t CountFields(std::span<const Row> rows) {
    const auto travels = [](const Row& row) {
        return row.What == Row::Use::Field || row.What == Row::Use::Unstored;
    };
    return std::ranges::find_if_not(rows, travels) - rows.begin();
}

int VersionOf(std::span<const Row> rows) {
    int newest = 0;
    for (const Row& row : rows) {
        // An explicit version wins wherever it stands, even below the newest field's. Without one,
        // fields since 1 and 2 give 2, and an empty table gives 0.
        if (row.What == Row::Use::Version) return static_cast<int>(row.Number);
        newest = std::max<int>(newest, row.Since);
    }
    return newest;
}

}  // namespace

// Rows only refers to the table, which must therefore outlive the type. It is also declared before
// m_fieldCount, whose initialiser reads it.
RecordType::RecordType(std::string_view name, std::string_view package, RecordDomain domain, int id,
                       std::initializer_list<Row> rows, Wire form, Creator create)
    : Name(name),
      FullName(std::string(package) + "." + std::string(name)),
      Domain(domain),
      Id(id),
      Form(form),
      Version(VersionOf({rows.begin(), rows.size()})),
      Create(create),
      Rows(rows.begin(), rows.size()),
      m_fieldCount(CountFields(Rows)) {
    Registered().push_back(this);
}

const Row* RecordType::Find(Row::Use use) const {
    const auto found = std::ranges::find(Rows, use, &Row::What);
    return found == Rows.end() ? nullptr : &*found;
}

const std::vector<const RecordType*>& RecordType::All() {
    static const std::vector<const RecordType*> sorted = [] {
        std::vector<const RecordType*> types = Registered();
        std::ranges::sort(types, {},
                          [](const RecordType* type) { return std::tie(type->Domain, type->FullName); });
        return types;
    }();
    return sorted;
}

const RecordType* RecordType::FindById(Wire form, int id) {
    static const auto byId = [] {
        boost::unordered_flat_map<std::pair<Wire, int>, const RecordType*> types;
        for (const RecordType* type : All()) {
            // The form is part of the key because objects, entities and messages number their ids
            // separately. If two types share form and id, emplace keeps the first in the order of
            // All().
            if (type->Id != NOT_REGISTERED) types.emplace(std::pair(type->Form, type->Id), type);
        }
        return types;
    }();
    const auto found = byId.find({form, id});
    return found == byId.end() ? nullptr : found->second;
}

const RecordType* RecordType::FindByName(std::string_view fullName) {
    static const auto byName = [] {
        std::unordered_map<std::string_view, const RecordType*> types;
        // The keys are views into each type's own FullName, which stays in place because a
        // RecordType cannot be copied.
        for (const RecordType* type : All()) types.emplace(type->FullName, type);
        return types;
    }();
    const auto found = byName.find(fullName);
    return found == byName.end() ? nullptr : found->second;
}

std::string HolmvikSerializable::ToString() const { return RecordText(*this); }

}  // namespace zarn
