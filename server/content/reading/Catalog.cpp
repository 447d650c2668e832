/*
 * Keeps the entities and texts of the content and reads them in two steps. AddTables stores a
 * parsed file, creates an unfilled record for each entry that is not a template, and claims its
 * ids; ReadTables fills the records once the names are known, so it has to come after the files
 * and texts are added. Entities written inside others join through the callback that ReadTables
 * gives to the RecordReader. Lookups by name go through m_entries, those by number through m_ids,
 * where former ids stand beside present ones.
 */
#include "server/content/reading/Catalog.h"

#include "server/content/reading/ContentException.h"
#include "server/content/reading/RecordClasses.h"
#include "server/content/reading/RecordReader.h"
#include "server/content/reading/Scopes.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

/// Entities that nothing asks for by number need no id in their files. They get one above those of the
/// factions and below those of the sides.
constexpr int kFirstGivenId = 5000;

}  // namespace

// Entities may refer to each other in circles, which counted references alone would never free.
Catalog::~Catalog() {
    for (const Ref<Entity>& entity : m_entities) ClearReferences(*entity);
}

void Catalog::AddTables(JSON json, const std::string& file) {
    // A deque does not move its elements as it grows, so what points into an earlier file stays
    // valid when the next is added.
    for (const auto& [className, table] : Source(m_files.emplace_back(std::move(json)), file).Members()) {
        const RecordType* type = FindRecordClass(className);
        if (!type || type->Form != Wire::Entity) table.Fail("unknown name; expected a class of entities");
        for (const auto& [name, written] : table.Members()) Declare(*type, name, written);
    }
}

void Catalog::AddText(const Source& text, std::string_view name, int id) {
    if (!m_texts.emplace(name, id).second) text.Fail("another text has this name");
}

void Catalog::Declare(const RecordType& type, std::string_view name, const Source& written) {
    const auto [place, isNew] =
        m_entries.try_emplace({type.Name, name}, written, nullptr, WrittenId(written));
    if (!isNew) written.Fail(fmt::format("another {} has this name", type.Name));
    // A template keeps its place under its name but gets no record, claims no id and is not read
    // by itself.
    if (written.Has("Template") && written["Template"].Boolean()) return;

    Entry& entry = place->second;
    entry.Record = boost::static_pointer_cast<Entity>(type.Create());
    Enter(entry.Record, written);
    // Enter may have chosen the number, so it is copied back for lookups by name.
    entry.Id = entry.Record->Id;
    m_unread.push_back(&entry);
}

void Catalog::Enter(const Ref<Entity>& entity, const Source& written) {
    const RecordType& type = entity->recordType();
    const std::optional<int> id = WrittenId(written);
    entity->Id = id ? *id : NextFreeId(type);
    m_entities.push_back(entity);
    // This has to come before the ids are claimed, because the message about a clash looks up the
    // owner's place.
    m_places.emplace(entity.get(), written.Place());
    std::vector<int> ids = FormerIdsOf(written);
    ids.insert(ids.begin(), entity->Id);
    for (const int number : ids) {
        // Present and former ids share one map: after an entity with Id 12 and FormerId 7, another
        // of its class can claim neither 12 nor 7.
        const auto [owner, isFree] = m_ids.emplace(std::pair(&type, number), entity);
        if (!isFree)
            written.Fail(fmt::format("another {} has the id {} ({})", type.Name, number,
                                     m_places.at(owner->second.get())));
    }
}

// The map is sorted by class and then number, so the entry before the upper bound holds the
// highest id of the class, if it has one. A highest id of 40 gives 5000, and one of 5000 gives
// 5001.
int Catalog::NextFreeId(const RecordType& type) const {
    const auto behind = m_ids.upper_bound({&type, std::numeric_limits<int>::max()});
    if (behind == m_ids.begin() || std::prev(behind)->first.first != &type) return kFirstGivenId;
    return std::max(kFirstGivenId, std::prev(behind)->first.second + 1);
}

void Catalog::ReadTables() {
    RecordReader reader(*this,
                        [this](const Ref<Entity>& entity, const Source& written) { Enter(entity, written); });
    for (const Entry* entry : std::exchange(m_unread, {})) reader.ReadInto(*entry->Record, entry->Written);
    // Nested entities claim their ids during the reading, so ids can be checked only after the
    // last entry.
    reader.CheckIds();
}

const Catalog::Entry* Catalog::Find(std::string_view className, std::string_view name) const {
    const auto found = m_entries.find({className, name});
    return found == m_entries.end() ? nullptr : &found->second;
}

Ref<Entity> Catalog::FindById(const RecordType& type, int id) const {
    const auto found = m_ids.find({&type, id});
    return found == m_ids.end() ? nullptr : found->second;
}

// A named entity fails through its Source; one written inside another has no entry, so its stored
// place is used.
void Catalog::Fail(const Entity& entity, std::string_view problem) const {
    for (const auto& [name, entry] : m_entries) {
        if (entry.Record.get() == &entity) entry.Written.Fail(problem);
    }
    throw ContentException(fmt::format("{}: {}", m_places.at(&entity), problem));
}

std::optional<int> Catalog::FindText(std::string_view name) const {
    const auto found = m_texts.find(name);
    return found == m_texts.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> Catalog::NameOf(std::string_view scope, int id) const {
    std::optional<std::string> found;
    if (scope == kTextScope) {
        for (const auto& [name, textId] : m_texts) {
            if (textId == id) return name;
        }
    }
    for (auto entry = m_entries.lower_bound({scope, ""}); entry != m_entries.end(); ++entry) {
        const auto& [className, name] = entry->first;
        if (className != scope) break;
        if (entry->second.Id != id) continue;
        found = name;
        // A template with this id wins and ends the search. Without one, the last matching name in
        // the order of the map is kept.
        if (!entry->second.Record) break;
    }
    return found;
}

}  // namespace zarn::server
