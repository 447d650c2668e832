/*
 * Walks, copies, compares and frees graphs of records by their tables alone. HoldersIn finds once
 * which members of a class can hold records, and Visit turns such a member into the records it
 * refers to; collecting, taking apart and freeing circles build on these two. Copier and Comparer
 * go through the rows themselves, since they need the plain values as well. Records still to be
 * handled wait in lists and not in nested calls, so a long chain of records does not deepen the
 * stack of a walk; only containers within containers recurse. Where references are cut, the walk
 * holds the records by Ref meanwhile.
 */
#include "shared/wire/records/RecordGraph.h"

#include <boost/unordered/unordered_flat_map.hpp>
#include <boost/unordered/unordered_flat_set.hpp>

#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordText.h"

namespace zarn {
namespace {

using Records = std::vector<Ref<HolmvikSerializable>>;

// Looks through nested containers too: a map from numbers to lists of records counts, because the
// member of its value is a reference. Only the kinds are examined, so the answer does not depend
// on what a container holds at the moment.
bool HoldsRecords(const Kind& kind) {
    return IsReference(kind) || (kind.Member && HoldsRecords(*kind.Member)) ||
           (kind.Value && HoldsRecords(*kind.Value));
}

/// The members of a record class that can hold records.
const std::vector<const Row*>& HoldersIn(const RecordType& type) {
    // Built on the first call from all record classes and only read afterwards. A class gets an
    // entry only when one of its rows qualifies, which is why the lookup below falls back to an
    // empty list.
    static const auto holders = [] {
        boost::unordered_flat_map<const RecordType*, std::vector<const Row*>> all;
        for (const RecordType* each : RecordType::All()) {
            for (const Row& row : each->Rows) {
                if (row.IsMember() && HoldsRecords(*row.Type)) all[each].push_back(&row);
            }
        }
        return all;
    }();
    static const std::vector<const Row*> kNone;
    const auto found = holders.find(&type);
    return found == holders.end() ? kNone : found->second;
}

/// Shows each record that a value refers to.
void Visit(const Kind& kind, const void* value, const auto& visit) {
    if (IsReference(kind)) {
        if (HolmvikSerializable* const record = ReferenceAt(value)) visit(record);
        return;
    }
    // A map from numbers to records comes here with its number keys as well. They have no
    // Container to look into, so they must leave before the next line.
    if (!HoldsRecords(kind)) return;
    const ContainerOperations::View view = kind.Container->Look(value);
    for (int i = 0; i < view.Count; ++i) {
        const std::byte* member = view.Members + i * kind.Stride;
        // In a map the key stands at the start of the stride and the value ValuePlace bytes
        // further on; either can hold records.
        Visit(*kind.Member, member, visit);
        if (kind.Value) Visit(*kind.Value, member + kind.ValuePlace, visit);
    }
}
// Shows direct neighbours only. A record that is referred to twice is shown twice, which
// FreeCircles relies on when it counts holds.
void VisitReferred(const HolmvikSerializable& record, const auto& visit) {
    for (const Row* row : HoldersIn(record.recordType())) Visit(*row->Type, PlaceOf(record, *row), visit);
}

// The list takes its own hold on what it is given, so these records outlive the clearing of the
// one that led to them.
void AddReferred(const HolmvikSerializable& record, Records& records) {
    VisitReferred(record, [&](HolmvikSerializable* referred) { records.emplace_back(referred); });
}

/// Copies one record after the other; those that they refer to are made at once and filled in their turn.
class Copier {
 public:
    explicit Copier(const RecordFilter& belongs) : m_belongs(belongs) {}

    // Gives back the root itself when the filter leaves the root out, because CopyOf then returns
    // its argument and opens nothing.
    Ref<HolmvikSerializable> Copy(const HolmvikSerializable& root) {
        const Ref<HolmvikSerializable> copy = CopyOf(&root);
        while (!m_open.empty()) {
            const auto [from, to] = m_open.back();
            m_open.pop_back();
            if (from->recordType().Form == Wire::Entity) {
                static_cast<Entity*>(to)->Id = static_cast<const Entity*>(from)->Id;
            }
            for (const Row& row : from->recordType().Rows) {
                if (row.IsMember()) CopyValue(*row.Type, PlaceOf(*from, row), PlaceOf(*to, row));
            }
        }
        return copy;
    }

 private:
    // A record met for the first time gets a copy at once and a place in m_open. A later mention,
    // even from within a circle, finds that copy in m_copies, so what is shared in the original is
    // shared in the copy: where two records refer to a third, one new third is made and both
    // copies refer to it. Null and records that do not belong come back as they are.
    Ref<HolmvikSerializable> CopyOf(const HolmvikSerializable* record) {
        if (!record || (m_belongs && !m_belongs(*record))) return const_cast<HolmvikSerializable*>(record);
        Ref<HolmvikSerializable>& copy = m_copies[record];
        if (!copy) {
            copy = record->recordType().Create();
            m_open.emplace_back(record, copy.get());
        }
        return copy;
    }

    // `to` must already be a live value of the same kind, since SetReference reads and releases
    // what stood there.
    void CopyValue(const Kind& kind, const void* from, void* to) {
        switch (kind.Form) {
            case Wire::Boolean:
            case Wire::Byte:
            case Wire::Char:
            case Wire::Short:
            case Wire::Int:
            case Wire::Long:
            case Wire::Float:
            case Wire::Double:
            case Wire::Date:
            case Wire::Enum:
                std::memcpy(to, from, kind.Size);
                return;
            case Wire::String:
                As<Text>(to) = As<Text>(from);
                return;
            case Wire::Object:
            case Wire::Entity:
            case Wire::Message:
                SetReference(to, CopyOf(ReferenceAt(from)));
                return;
            case Wire::PrimitiveArray:
            case Wire::Array:
            case Wire::Collection:
            case Wire::Map:
                break;
        }
        const ContainerOperations::View view = kind.Container->Look(from);
        // An absent container stays absent and does not turn into an empty one.
        if (!view.IsPresent) return kind.Container->Reset(to);
        // For a sequence, Make provides the members and they are filled in place, at the same
        // stride as in the original. Kinds with Add take their members one by one through a
        // MemberCopier, and `made` is not used for them.
        const ContainerOperations::View made = kind.Container->Make(to, view.Count);
        for (int i = 0; i < view.Count; ++i) {
            const std::byte* member = view.Members + i * kind.Stride;
            if (kind.Container->Add) {
                MemberCopier parts(*this, member, member + kind.ValuePlace);
                kind.Container->Add(to, parts);
            } else {
                CopyValue(*kind.Member, member, made.Members + i * kind.Stride);
            }
        }
    }

    /// A set or a map asks for the parts of the member that it adds, one after the other.
    class MemberCopier final : public Filler {
     public:
        MemberCopier(Copier& copier, const void* key, const void* value)
            : m_copier(copier), m_parts{key, value} {}
        // Answers by the order of the calls: the first takes the key, or the member of a set, the
        // second the value of a map. There are just two parts, so one MemberCopier serves a single
        // Add.
        void Fill(const Kind& kind, void* value) override {
            m_copier.CopyValue(kind, m_parts[m_next++], value);
        }

     private:
        Copier& m_copier;
        const void* m_parts[2];
        int m_next = 0;
    };

    // Held by reference, so the filter must outlive the Copier; DeepCopy makes and uses it within
    // one expression.
    const RecordFilter& m_belongs;
    // Owns the copies while they are being filled; the bare pointers in m_open stay valid through
    // it.
    boost::unordered_flat_map<const HolmvikSerializable*, Ref<HolmvikSerializable>> m_copies;
    std::vector<std::pair<const HolmvikSerializable*, HolmvikSerializable*>> m_open;
};

/// Walks two graphs side by side, the nearer records first.
class Comparer {
 public:
    explicit Comparer(const FieldFilter& counts) : m_counts(counts) {}

    // m_met is the queue: Pair appends to it while the loop reads on by index, so records one step
    // from the root are compared before those two steps away. The loop stops between records once
    // a difference is known; the other fields of the current record are still compared, but Differ
    // keeps its first result.
    std::string FindDifference(const HolmvikSerializable* one, const HolmvikSerializable* other) {
        Pair(one, other);
        for (std::size_t next = 0; next < m_met.size() && m_difference.empty(); ++next) {
            // These refer to the records and not to the entries of m_met, which can move when Pair
            // appends.
            const HolmvikSerializable& left = *m_met[next].One;
            const HolmvikSerializable& right = *m_met[next].Other;
            for (const Row& field : left.recordType().Fields()) {
                if (field.What != Row::Use::Field || (m_counts && !m_counts(left.recordType(), field)))
                    continue;
                m_place = {next, field.Name};
                Compare(*field.Type, PlaceOf(left, field), PlaceOf(right, field));
            }
        }
        return m_difference;
    }

 private:
    /// A value in a record that was met; the root has no field.
    struct Place {
        std::size_t Record = 0;
        const char* Field = nullptr;
        std::vector<int> Indices;
    };
    struct Met {
        const HolmvikSerializable* One;
        const HolmvikSerializable* Other;
        Place Where;
    };

    // Goes from the current place back to the root and puts each step in front. For
    // "Units[3].Type" the current place has the field "Type" in some record; the Where of that
    // record has the field "Units", the index 3 and record 0, whose own Where has no field and so
    // ends the loop.
    std::string PathOfPlace() const {
        std::string path;
        for (const Place* place = &m_place; place->Field; place = &m_met[place->Record].Where) {
            std::string step = place->Field;
            for (const int index : place->Indices) step += fmt::format("[{}]", index);
            path = path.empty() ? step : step + "." + path;
        }
        return path;
    }

    // A difference at the root has an empty path, so its text begins with `member` or with the
    // colon.
    void Differ(const std::string& one, const std::string& other, std::string_view member = "") {
        if (m_difference.empty())
            m_difference = fmt::format("{}{}: {}, {}", PathOfPlace(), member, one, other);
    }

    void Pair(const HolmvikSerializable* one, const HolmvikSerializable* other) {
        const auto describe = [](const HolmvikSerializable* record) {
            return record ? std::string(record->recordType().Name) : "nothing";
        };
        // Two nulls are alike. With a null on one side, or two different classes, the walk goes no
        // deeper, because fields can only be laid side by side when both records have the same
        // table.
        if (!one || !other || &one->recordType() != &other->recordType()) {
            if (one != other) Differ(describe(one), describe(other));
            return;
        }
        // A left record that is met again is not compared again, which ends circles. It must have
        // the same partner as before: where the left graph refers twice to one record and the
        // right graph to two equal ones, that is a difference.
        const auto [known, isNew] = m_pairs.emplace(one, other);
        if (!isNew) {
            if (known->second != other) Differ("a record that is shared", "another one");
            return;
        }
        if (one->recordType().Form == Wire::Entity) {
            const int left = static_cast<const Entity*>(one)->Id;
            const int right = static_cast<const Entity*>(other)->Id;
            if (left != right) Differ(std::to_string(left), std::to_string(right), ".Id");
        }
        m_met.push_back({one, other, m_place});
    }

    void Compare(const Kind& kind, const void* one, const void* other) {
        if (IsReference(kind)) return Pair(ReferenceAt(one), ReferenceAt(other));
        if (!IsContainer(kind)) {
            // Plain values are compared by their bytes, so 0.0 and -0.0 differ, while a NaN equals
            // another with the same bits.
            const bool isSame = kind.Form == Wire::String ? As<Text>(one) == As<Text>(other)
                                                          : std::memcmp(one, other, kind.Size) == 0;
            if (!isSame) Differ(ValueText(kind, one), ValueText(kind, other));
            return;
        }
        const ContainerOperations::View left = kind.Container->Look(one);
        const ContainerOperations::View right = kind.Container->Look(other);
        const auto describe = [](const ContainerOperations::View& view) {
            return view.IsPresent ? fmt::format("{} members", view.Count) : "nothing";
        };
        // Absent and empty are different here: "nothing" against "0 members". Past this check both
        // counts are equal, so one index serves both sides.
        if (left.IsPresent != right.IsPresent || left.Count != right.Count) {
            return Differ(describe(left), describe(right));
        }
        for (int i = 0; i < left.Count; ++i) {
            const std::byte* leftMember = left.Members + i * kind.Stride;
            const std::byte* rightMember = right.Members + i * kind.Stride;
            // Lists within lists add one index per level, as in [2][0]; the key and the value of a
            // map share theirs. Pair stores a copy of the place, so taking the index off again
            // leaves the stored paths intact.
            m_place.Indices.push_back(i);
            Compare(*kind.Member, leftMember, rightMember);
            if (kind.Value) Compare(*kind.Value, leftMember + kind.ValuePlace, rightMember + kind.ValuePlace);
            m_place.Indices.pop_back();
        }
    }

    const FieldFilter& m_counts;
    boost::unordered_flat_map<const HolmvikSerializable*, const HolmvikSerializable*> m_pairs;
    // Both the queue and the way back: entries stay after they were compared, since PathOfPlace
    // follows their Where.
    std::vector<Met> m_met;
    Place m_place;
    std::string m_difference;
};

}  // namespace

// The result has one hold on each record it lists, which is what FreeCircles expects of its
// argument. A null root gives an empty list.
Records RecordsOf(Ref<HolmvikSerializable> root, const RecordFilter& belongs) {
    Records found;
    Records open{std::move(root)};
    boost::unordered_flat_set<const HolmvikSerializable*> seen;
    while (!open.empty()) {
        Ref<HolmvikSerializable> record = std::move(open.back());
        open.pop_back();
        // The filter is asked before the record is marked as seen, so it can be asked again about
        // a record that it turned down.
        if (!record || (belongs && !belongs(*record)) || !seen.insert(record.get()).second) continue;
        // Must come before the move below, which leaves `record` empty.
        AddReferred(*record, open);
        found.push_back(std::move(record));
    }
    return found;
}

// The caller must hold the record: in a circle, letting go of a neighbour can release the last
// other hold on this record while the loop still runs. A container that can hold records is reset
// as a whole, so a map from numbers to records loses its numbers too.
void ClearReferences(HolmvikSerializable& record) {
    for (const Row* row : HoldersIn(record.recordType())) {
        if (IsReference(*row->Type)) {
            SetReference(PlaceOf(record, *row), nullptr);
        } else {
            row->Type->Container->Reset(PlaceOf(record, *row));
        }
    }
}

void TakeApart(Ref<HolmvikSerializable> root, const RecordFilter& belongs) {
    Records open;
    open.push_back(std::move(root));
    while (!open.empty()) {
        const Ref<HolmvikSerializable> record = std::move(open.back());
        open.pop_back();
        if (!record || (belongs && !belongs(*record))) continue;
        // Takes hold of the neighbours first; once the references are cleared, nothing else may
        // lead to them or keep them alive.
        AddReferred(*record, open);
        ClearReferences(*record);  // so it is not walked again when another record leads here
    }
}

// Sets the holds on a record against those that the list can explain. If A and B refer to each
// other, each count is 2, less 1 for the list, less 1 for the other's reference: 0 is left and
// both are freed. If something else holds A as well, 1 is left, so A is needed, and B with it
// because A leads there.
Records FreeCircles(Records records) {
    boost::unordered_flat_map<const HolmvikSerializable*, int> foreignHolds;
    // The 1 is the hold of `records` itself. A second copy of the list kept by the caller would
    // make all its records look held from elsewhere, so the list should be moved in.
    for (const auto& record : records) foreignHolds[record.get()] = record->ReferenceCount() - 1;
    for (const auto& record : records) {
        VisitReferred(*record, [&](HolmvikSerializable* referred) {
            const auto holds = foreignHolds.find(referred);
            if (holds != foreignHolds.end()) --holds->second;
        });
    }

    Records needed;
    for (const auto& record : records) {
        if (foreignHolds[record.get()] > 0) needed.push_back(record);
    }
    while (!needed.empty()) {
        const Ref<HolmvikSerializable> record = std::move(needed.back());
        needed.pop_back();
        // Being erased marks a record as needed. This succeeds only once per record, so circles
        // end here, and it fails for records outside the list, so their references are not
        // followed.
        if (foreignHolds.erase(record.get())) AddReferred(*record, needed);
    }
    const auto isFree = [&](const auto& record) { return foreignHolds.contains(record.get()); };
    // Clears the free records while the list still holds them, so none of them is destroyed during
    // the loop; erase_if then drops these last holds.
    for (const auto& record : records) {
        if (isFree(record)) ClearReferences(*record);
    }
    std::erase_if(records, isFree);
    return records;
}

Ref<HolmvikSerializable> DeepCopy(const HolmvikSerializable& root, const RecordFilter& belongs) {
    return Copier(belongs).Copy(root);
}

std::string FindDifference(const HolmvikSerializable& one, const HolmvikSerializable& other,
                           const FieldFilter& counts) {
    return Comparer(counts).FindDifference(&one, &other);
}

}  // namespace zarn
