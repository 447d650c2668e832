#pragma once
#include <deque>
#include <map>

#include "server/content/reading/Source.h"
#include "shared/wire/records/Record.h"

namespace zarn::server {

/// Everything in the content that has a name: entities and texts. Entries may name each other in any order
/// and across files, so all files are added first and then read.
class Catalog {
 public:
    struct Entry {
        Source Written;
        Ref<Entity> Record;     // absent for a template, which is only there for others to be like it
        std::optional<int> Id;  // a template may have none
    };

    Catalog() = default;
    Catalog(const Catalog&) = delete;
    ~Catalog();

    /// A file of tables: by the name of a class, by their own names, its entities.
    void AddTables(JSON json, const std::string& file);
    /// Gives a text its id.
    void AddText(const Source& text, std::string_view name, int id);
    void ReadTables();

    const Entry* Find(std::string_view className, std::string_view name) const;
    std::optional<int> FindText(std::string_view name) const;
    /// The name of a text or an entity with that id; of several, a role's.
    std::optional<std::string> NameOf(std::string_view scope, int id) const;
    bool HasId(const RecordType& type, int id) const {
        const Ref<Entity> entity = FindById(type, id);
        return entity && entity->Id == id;
    }
    /// Also by a former id, as what was kept may still name it. Null where there is none.
    Ref<Entity> FindById(const RecordType& type, int id) const;
    /// Those with names in the order of the files, then those that are written inside others.
    const std::vector<Ref<Entity>>& Entities() const { return m_entities; }
    /// Throws ContentException, with the place where the entity is written.
    [[noreturn]] void Fail(const Entity& entity, std::string_view problem) const;

 private:
    void Declare(const RecordType& type, std::string_view name, const Source& written);
    void Enter(const Ref<Entity>& entity, const Source& written);
    int NextFreeId(const RecordType& type) const;

    std::deque<JSON> m_files;
    std::map<std::pair<std::string_view, std::string_view>, Entry> m_entries;  // by class and name
    std::vector<const Entry*> m_unread;
    std::vector<Ref<Entity>> m_entities;
    std::map<const Entity*, std::string> m_places;                   // where each is written
    std::map<std::pair<const RecordType*, int>, Ref<Entity>> m_ids;  // with the former ones
    std::map<std::string, int, std::less<>> m_texts;
};

}  // namespace zarn::server
