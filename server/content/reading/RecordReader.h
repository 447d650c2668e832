#pragma once
#include <functional>

#include "server/content/reading/Source.h"
#include "shared/wire/records/Record.h"

namespace zarn {
enum class ProductItemTypeEnum : int;
}  // namespace zarn

namespace zarn::server {

class Catalog;

/// The id that stands in an entity's own entry.
std::optional<int> WrittenId(const Source& entry);
/// Those that it had before, or that had what it stands for now: one, or a list.
std::vector<int> FormerIdsOf(const Source& entry);

/// Fills records of any class from JSON, by their tables. content/README.md says how values are written.
class RecordReader {
 public:
    using NestedEntity = std::function<void(const Ref<Entity>&, const Source&)>;

    /// `onNested` takes the entities that are written inside others; without it there may be none.
    explicit RecordReader(const Catalog& catalog, NestedEntity onNested = nullptr)
        : m_catalog(catalog), m_onNested(std::move(onNested)) {}

    /// Sets the members that the entry names and leaves the others as they are.
    void ReadInto(HolmvikSerializable& record, const Source& entry);
    void ReadMember(HolmvikSerializable& record, std::string_view name, const Source& source);

    template <class T>
    T Read(const Source& source, std::string_view scope = "") {
        T value{};
        ReadValue(KindOf<T>, &value, source, scope);
        return value;
    }

    /// Fails for the first number that was read as the id of an entity which the catalog does not have.
    void CheckIds();

 private:
    class EntryFiller;
    struct UsedId {
        const RecordType* Class;
        int Id;
        Source Written;
    };

    /// The entry, the one that it is like, and so on.
    std::vector<Source> Lineage(const RecordType& type, const Source& entry) const;
    /// What players get or pay exists, is of the kind that the entry says, and not less than nothing.
    void CheckGood(ProductItemTypeEnum kind, int id, int amount, const Source& entry);
    void ReadMembers(HolmvikSerializable& record, const Source& entry);
    void ReadShortForm(HolmvikSerializable& record, const Source& values);
    void ReadValue(const Kind& kind, void* value, const Source& source, std::string_view scope);
    void ReadContainer(const Kind& kind, void* container, const Source& source, std::string_view scope);
    void ReadMap(const Kind& kind, void* map, const Source& source);
    Ref<HolmvikSerializable> ReadRecord(const Kind& kind, const Source& source);
    Ref<HolmvikSerializable> FindEntity(const Kind& kind, const Source& name) const;

    Text ReadText(const Source& source) const;
    template <class Whole>
    Whole ReadWhole(const Source& source, std::string_view scope);
    int NumberOf(const Source& name, std::string_view scope) const;

    const Catalog& m_catalog;
    NestedEntity m_onNested;
    std::vector<UsedId> m_usedIds;
};

}  // namespace zarn::server
